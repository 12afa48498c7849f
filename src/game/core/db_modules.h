#pragma once

// Names of the modules of saved data. Each module is a file in the player's folder. Only include this header where
// data is saved or loaded.
namespace game::Constant::DBModule {

inline constexpr const char* Item = "Item";
inline constexpr const char* NewRole = "NewRole";
inline constexpr const char* Chapter = "Chapter";
inline constexpr const char* Recruit = "Recruit";
inline constexpr const char* Player = "Player";
inline constexpr const char* Task = "Task";
inline constexpr const char* Signin = "Signin";
inline constexpr const char* BattlePass = "BattlePass";
inline constexpr const char* DailyMission = "DailyMission";
inline constexpr const char* PermanentAdFreeGift = "PermanentAdFreeGift";
inline constexpr const char* MonsterManual = "MonsterManual";
inline constexpr const char* Mall = "Mall";
inline constexpr const char* NewGuide = "NewGuide";
inline constexpr const char* AdsReward = "AdsReward";
inline constexpr const char* GiftBagReward = "GiftBagReward";
inline constexpr const char* OffLineReward = "OffLineReward";
inline constexpr const char* SurviveWay = "SurviveWay";
inline constexpr const char* TrialLand = "TrialLand";
inline constexpr const char* Vip = "Vip";
inline constexpr const char* ChipSystem = "ChipSystem";
inline constexpr const char* Relic = "Relic";

}
