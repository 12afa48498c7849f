#pragma once
#include "engine/app/texts.h"
#include "game/core/engine_names.h"
#include "game/core/feature.h"

#include <string>

namespace game {

// The player's settings on this device: language, sound, frame rate, quality, battle speed. Available from program
// start.
class SettingManager : public Feature {
public:
    void Begin();         // applies all stored settings
    void Init() override; // lets Tick reset the setting for advert tickets at each daily refresh
    void Tick() override;

    // The languages that players can choose. Every text must exist in them.
    static constexpr engine::Language Languages[] = {engine::Language::English, engine::Language::ChineseSimplified,
                                                     engine::Language::ChineseTraditional};
    engine::Language GetLanguage() const; // the stored language; Unspecified: not stored
    // Other languages are replaced by traditional Chinese. The caller must restart the game.
    void SetLanguage(engine::Language language);

    bool IsMusicActive() const;
    void SetMusicActive(bool isActive);
    void SetMusicVolume(float volume);
    bool IsSoundActive() const;
    void SetSoundActive(bool isActive);
    void SetSoundVolume(float volume);
    // False: mutes all sounds except those of the interface. Does nothing if sound is switched off. Not stored.
    void SetGameSoundActive(bool isActive);

    enum FrameRateMode { HighInLobby = 1, AlwaysHigh }; // high: 60 frames per second, otherwise 30
    int GetFrameRateMode() const;
    void SetFrameRateMode(int mode);
    void MenuUseHeightRate_60();
    void BattleUseSetRate();

    enum QualityLevel { LessInBattle = 1, FullQuality }; // level of detail of the graphics
    int GetQualityLevel() const;
    void SetQualityLevel(int level);
    void MenuUseHeightQuality();
    void BattleUseSetQuality();

    static constexpr float BattleSpeeds[] = {1, 1.5f, 2};
    float GetBattleSpeedMultiple() const; // the player's battle speed, one of BattleSpeeds
    void SetBattleSpeedMultiple(float multiple);

    bool GetAdsTicketSetting() const; // true: use advert tickets without asking, until the next daily refresh
    void SetAdsTicketSetting(bool isDefault);

    std::string GetGameVersion() const;

private:
    void InitLanguageSettings();
    int InitQualityLevel() const;
    void LoadRefreshTime();
    void SaveRefreshTime();

    bool m_allowUpdate = false;
    DateTime m_refreshTime;
};

}
