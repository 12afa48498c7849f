/*
 * Connects the stored settings with the engine's sound, language, frame rate and graphics. Begin
 * passes the stored or default values through the setters, which apply them. The Menu and Battle
 * methods switch only the engine between lobby and battle and leave the stored choice alone.
 * Separately, Tick clears the advert ticket setting when m_refreshTime has passed, and sets the
 * next time.
 */
#include "game/core/setting_manager.h"

#include "engine/app/app.h"
#include "engine/app/settings.h"
#include "engine/base/calendar.h"
#include "engine/draw/context.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics_memory.h"
#include "engine/draw/material.h"
#include "game/core/constants.h"
#include "game/core/date_time.h"
#include "game/core/setting_keys.h"
#include "game/core/sounds.h"
#include "game/core/version.h"

#include <unistd.h>

namespace game {

namespace Setting = Constant::Setting;
using engine::Language;

namespace {
constexpr int LessDetail = 201, FullDetail = 301;
constexpr const char* AdsTicketRefresh = "AdsTicketRefresh";

engine::Settings& Stored() { return The<engine::Settings>(); }

template <class T>
void Store(const char* key, const T& value)
{
    // Saves right after each change, so that it does not have to wait for a later save.
    Stored().Set(key, value);
    Stored().Save();
}

long MemoryMegabytes() // memory of the device; 0: unknown
{
    const long pages = sysconf(_SC_PHYS_PAGES), size = sysconf(_SC_PAGE_SIZE);
    // Dividing by 1024 in two steps keeps the product small. For 1048576 pages of 4096 bytes: 1024
    // * 4096 / 1024 = 4096 megabytes. A failed sysconf returns -1 and ends up as 0.
    return pages > 0 && size > 0 ? pages / 1024 * size / 1024 : 0;
}
}

// True without a graphics card: the scene then has a lower resolution. Pictures made by tests keep the full one.
static bool IsSlowMachine()
{
    const auto& app = engine::TheApp();
    return app.HasWindow() && !app.Options().DrawsOnlySavedPictures && !engine::HasGraphicsCard();
}

void SettingManager::Begin()
{
    InitLanguageSettings();
    SetMusicVolume(1);
    SetMusicActive(IsMusicActive());
    SetSoundVolume(1);
    SetSoundActive(IsSoundActive());
    SetFrameRateMode(GetFrameRateMode());
    // This also stores the level chosen for the device. Later calls of GetQualityLevel then find
    // it and do not fall back to FullQuality.
    SetQualityLevel(InitQualityLevel());
    The<engine::Drawing>().SetResolutionScale(IsSlowMachine() ? 0.4f : 0.8f);
    if (IsSlowMachine()) The<engine::Drawing>().SetSampleCount(0);
    LoadRefreshTime();
}

void SettingManager::InitLanguageSettings()
{
    const Language stored = GetLanguage();
    // Without a stored language, the machine's language is tried. SetLanguage stores the result,
    // so the next start uses that one.
    SetLanguage(stored == Language::Unspecified ? engine::MachineLanguage() : stored);
}

Language SettingManager::GetLanguage() const
{
    // A stored name that LanguageByName does not recognise counts as not stored.
    return engine::LanguageByName(Stored().Get(Setting::Language, "")).value_or(Language::Unspecified);
}

void SettingManager::SetLanguage(Language language)
{
    if (!Contains(Languages, language)) language = Language::ChineseTraditional;
    Store(Setting::Language, engine::LanguageName(language));
    The<engine::Texts>().SetLanguage(language);
}

// The stored flag means muted, so music is on when nothing is stored.
bool SettingManager::IsMusicActive() const { return !Stored().Get(Setting::MusicMuted, false); }
void SettingManager::SetMusicActive(bool isActive)
{
    Mute("Music", !isActive);
    Store(Setting::MusicMuted, !isActive);
}
void SettingManager::SetMusicVolume(float volume) { SetVolume("Music", volume); }

bool SettingManager::IsSoundActive() const { return !Stored().Get(Setting::SoundMuted, false); }
void SettingManager::SetSoundActive(bool isActive)
{
    for (const char* group : {"Sound", "EnvSound", "UISound", "ZombieSound"}) Mute(group, !isActive);
    Store(Setting::SoundMuted, !isActive);
}
void SettingManager::SetSoundVolume(float volume)
{
    for (const char* group : {"Sound", "EnvSound", "UISound"}) SetVolume(group, volume);
}
void SettingManager::SetGameSoundActive(bool isActive)
{
    // ChangeScene calls this with true at every scene change. Without this test, that would unmute
    // the groups of a player who has switched sound off.
    if (!IsSoundActive()) return;
    for (const char* group : {"Sound", "EnvSound", "ZombieSound"}) Mute(group, !isActive);
}

int SettingManager::GetFrameRateMode() const { return Stored().Get(Setting::FrameRateMode, int(HighInLobby)); }
void SettingManager::SetFrameRateMode(int mode)
{
    // HighInLobby starts at 30 here; MenuUseHeightRate_60 raises it to 60 and BattleUseSetRate
    // lowers it again. Both skip AlwaysHigh, which stays at 60.
    if (mode == HighInLobby || mode == AlwaysHigh) engine::TheApp().SetFrameRate(mode == AlwaysHigh ? 60 : 30);
    Store(Setting::FrameRateMode, mode);
}
void SettingManager::MenuUseHeightRate_60()
{
    if (GetFrameRateMode() == HighInLobby) engine::TheApp().SetFrameRate(60);
}
void SettingManager::BattleUseSetRate()
{
    if (GetFrameRateMode() == HighInLobby) engine::TheApp().SetFrameRate(30);
}

int SettingManager::InitQualityLevel() const
{
    const long memory = MemoryMegabytes(), graphics = engine::GraphicsMemoryMegabytes(); // 0: memory size unknown
    // An unknown size of 0 does not count as small. A device with 3800 megabytes of memory and
    // unknown graphics memory is small; one with 4096 and 2048 is not.
    const bool isSmall = (memory > 0 && memory < 3901) || (graphics > 0 && graphics < 1701);
    // The device only decides the default; a level that is already stored wins.
    return Stored().Get(Setting::QualityLevel, int(IsSlowMachine() || isSmall ? LessInBattle : FullQuality));
}
int SettingManager::GetQualityLevel() const { return Stored().Get(Setting::QualityLevel, int(FullQuality)); }
void SettingManager::SetQualityLevel(int level)
{
    if (level == LessInBattle || level == FullQuality)
        The<engine::Shaders>().SetDetail(level == FullQuality ? FullDetail : LessDetail);
    Store(Setting::QualityLevel, level);
}
void SettingManager::MenuUseHeightQuality()
{
    // FullQuality needs no switch, because SetQualityLevel has already set full detail for it.
    if (GetQualityLevel() == LessInBattle) The<engine::Shaders>().SetDetail(FullDetail);
}
void SettingManager::BattleUseSetQuality()
{
    if (GetQualityLevel() == LessInBattle) The<engine::Shaders>().SetDetail(LessDetail);
}

float SettingManager::GetBattleSpeedMultiple() const
{
    const float stored = Stored().Get(Setting::BattleSpeedMultiple, 1.f);
    // Compares floats exactly. This suits 1, 1.5 and 2, which a float holds without rounding; a
    // stored 3 gives 1.
    const bool isValid = Contains(BattleSpeeds, stored);
    return isValid ? stored : 1; // a stored value of 0 would stop all battles
}
void SettingManager::SetBattleSpeedMultiple(float multiple) { Store(Setting::BattleSpeedMultiple, multiple); }

bool SettingManager::GetAdsTicketSetting() const { return Stored().Get(Setting::DefaultUseAdsTicketTip, false); }
void SettingManager::SetAdsTicketSetting(bool isDefault) { Stored().Set(Setting::DefaultUseAdsTicketTip, isDefault); }

void SettingManager::LoadRefreshTime()
{
    try {
        if (Stored().Has(AdsTicketRefresh)) {
            m_refreshTime = DateTime::Parse(Stored().Get(AdsTicketRefresh, ""));
            CorrectSavedTime(m_refreshTime, TimeSpan::Days(1));
            return;
        }
    } catch (const std::exception&) { // treat an invalid stored time as missing
    }
    // With the current time as the limit, Tick finds it past soon after Init, clears the ticket
    // setting and moves on to the next refresh.
    m_refreshTime = The<engine::Calendar>().Now();
    SaveRefreshTime();
}

void SettingManager::SaveRefreshTime() { Stored().Set(AdsTicketRefresh, m_refreshTime.Text()); }

// Until this runs, Tick does nothing, even if Begin has already loaded a refresh time.
void SettingManager::Init() { m_allowUpdate = true; }

void SettingManager::Tick()
{
    const auto& calendar = The<engine::Calendar>();
    if (!m_allowUpdate || !Stored().Has(AdsTicketRefresh) || !calendar.IsPast(m_refreshTime)) return;
    // The new time comes from the calendar and not from the old time plus a day, so several missed
    // days lead to one reset.
    m_refreshTime = calendar.NextRefresh();
    SetAdsTicketSetting(false);
    SaveRefreshTime();
}

std::string SettingManager::GetGameVersion() const { return std::string(GameVersion); }

}
