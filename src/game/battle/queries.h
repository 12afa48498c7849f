#pragma once
#include "game/core/enums/modes.h"
#include "game/core/query.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

// Queries with which fighters get data from the battle and other features. A query without a handler returns its
// default value.
namespace game {

class TargetableObject;
struct VONewRoleInfo;

inline const Query<int()> AliveHeroCount{"AliveHeroCount", 1};
// Living heroes, in the order of the team. Use the list at once: the next call of AllAliveRoles overwrites it.
inline const Query<std::span<TargetableObject* const>()> AllAliveRoles{"AllAliveRoles"};
inline const Query<BattleModeEnum()> CurrentBattleMode{"CurrentBattleMode", BattleModeEnum::CHAPTER};
inline const Query<TargetableObject*()> SceneMiniGun{"SceneMiniGun", nullptr}; // null: no turret in this mode
inline const Query<bool()> IsBattleFinish{"IsBattleFinish", false};
inline const Query<float()> BattlePassedTime{"BattlePassedTime", 0};  // seconds since the battle began
inline const Query<std::string()> BattleSceneName{"BattleSceneName"}; // for example "Street_01"
inline const Query<int()> ActivatedEnemyNumber{"ActivatedEnemyNumber", 0};
inline const Query<int()> TargetEnemyNumber{"TargetEnemyNumber", 0};    // enemies that must still be killed
inline const Query<int()> TrialDifficultyId{"TrialDifficultyId", 0};    // difficulty row of the tower's current layer
inline const Query<bool()> IsTimeStopActive{"IsTimeStopActive", false}; // true while a hero's skill stops time

// The game speed that the player's VIP grade unlocks. 0: no higher speed.
inline const Query<float()> VipBonus_SpeedUp{"VipBonus_SpeedUp", 0};

// True if the player has met this kind of enemy before. The first call saves that the player has met it.
inline const Query<bool(int monsterId)> IsCheckShowMonster{"IsCheckShowMonster", true};

// Returns the heroes of a team. teamIndex 0: the current team, 3: the team for difficult stages.
inline const Query<std::vector<std::shared_ptr<VONewRoleInfo>>(int teamIndex)> GetCurrentTeamRoleInfoList{
    "GetCurrentTeamRoleInfoList"};
// Returns all heroes of the player.
inline const Query<std::vector<std::shared_ptr<VONewRoleInfo>>()> GetUnlockRoleInfoList{"GetUnlockRoleInfoList"};

}
