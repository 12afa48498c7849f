#pragma once
#include "engine/app/texts.h"
#include "game/core/engine_names.h"
#include "game/core/feature.h"

#include <string>

namespace game {

// What the player set on this device: language, sound, frame rate, quality, battle speed. Begun at launch.
class SettingManager : public Feature {
public:
    void Begin();         // applies everything that is stored
    void Init() override; // from now on the choice of ad tickets ends with its day
    void Tick() override;

    engine::Language GetLanguage() const; // Unspecified when none is stored
    // Languages without texts become traditional Chinese. The caller restarts the game.
    void SetLanguage(engine::Language language);

    bool IsMusicActive() const;
    void SetMusicActive(bool isActive);
    void SetMusicVolume(float volume);
    bool IsSoundActive() const;
    void SetSoundActive(bool isActive);
    void SetSoundVolume(float volume);
    void SetGameSoundActive(bool isActive); // without the interface's, and only if sound is on at all; not stored

    enum FrameRateMode { HighInLobby = 1, AlwaysHigh }; // 60 pictures per second, else 30
    int GetFrameRateMode() const;
    void SetFrameRateMode(int mode);
    void MenuUseHeightRate_60();
    void BattleUseSetRate();

    enum QualityLevel { LessInBattle = 1, FullQuality }; // detail
    int GetQualityLevel() const;
    void SetQualityLevel(int level);
    void MenuUseHeightQuality();
    void BattleUseSetQuality();

    static constexpr float BattleSpeeds[] = {1, 1.5f, 2};
    float GetBattleSpeedMultiple() const; // one of these
    void SetBattleSpeedMultiple(float multiple);

    bool GetAdsTicketSetting() const; // use an ad ticket without asking; until the next daily refresh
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
