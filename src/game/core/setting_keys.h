#pragma once

// Keys of stored settings. Players' files contain them, so even misspelt keys must not change.
namespace game::Constant::Setting {

inline constexpr const char* Settings = "Settings"; // name of the whole group in cloud saves
inline constexpr const char* MusicMuted = "Setting.MusicMuted";
inline constexpr const char* MusicVolume = "Setting.MusicVolume";
inline constexpr const char* SoundMuted = "Setting.SoundMuted";
inline constexpr const char* SoundVolume = "Setting.SoundVolume";
inline constexpr const char* Language = "Setting.Language";
inline constexpr const char* QualityLevel = "Setting.QualityLevel";
inline constexpr const char* FrameRateMode = "Setting.FrameRateMode";
inline constexpr const char* Version = "Setting.GameVerion";
inline constexpr const char* IsUpateDB = "Setting.IsUpdateDB";
inline constexpr const char* BattleSpeedMultiple = "Setting.BattleSpeedMultiple";
inline constexpr const char* IsDataInited = "Setting.IsDataInited";
inline constexpr const char* IsInFight = "Setting.IsInFight"; // this setting only exists during a battle
inline constexpr const char* IsVisitedSpider = "Setting.IsVisitedSpider";
inline constexpr const char* MergedTimes = "Setting.MergedTimes"; // how many merges the player has done, up to 3
inline constexpr const char* IsVisitedMiniGun = "Setting.IsVisitedMiniGun";
inline constexpr const char* IsTeachedMiniGun = "Setting.IsTeachedMiniGun";
inline constexpr const char* IsTeachedSpider = "Setting.IsTeachedSpider";
inline constexpr const char* IsTeachedRunaway = "Setting.IsTeachedRunaway";
inline constexpr const char* IsCameraEntranceUsedChapter = "Setting.IsCameraEntranceUsedChapter_{0}"; // {0}: stage id
inline constexpr const char* IsHurried = "Setting.IsHurried_{0}";                                     // {0}: stage id
inline constexpr const char* IsItemExplained = "Setting.IsItemExplained_{0}"; // {0}: id of the item's effect
inline constexpr const char* IsCameraEntranceUsedSpider = "Setting.IsCameraEntranceUsedSpider";
inline constexpr const char* IsCameraEntanceUseedMiniGun = "Setting.IsCameraEntanceUseedMiniGun";
inline constexpr const char* IsCameraEntanceUsedRunaway = "Setting.IsCameraEntanceUseedRunaway";
inline constexpr const char* IsPlotUsedRunaway = "Setting.IsPlotUsedRunaway";
inline constexpr const char* IsPlotUsedRoadOfTrial = "Setting.IsPlotUsedRoadOfTrial";
inline constexpr const char* DefaultUseAdsTicketTip = "Setting.DefaultUseAdsTicketTip";
// True: the game restarts to change the language, so the lobby does not repeat its offers.
inline constexpr const char* IsLobbyResumed = "Setting.IsLobbyResumed";
inline constexpr const char* IsInterstitialShow = "Setting.InterstitialFirstShow";

}
