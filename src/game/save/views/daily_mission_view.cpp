/*
 * Combines a stage's table row with the player's state for it, and takes the mode from the row of
 * the daily mission to which the stage belongs.
 */
#include "game/save/views/daily_mission_view.h"

#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/save/views/reward_rows.h"

namespace game {

// Members are initialised in the order of their declaration in the header, whatever the order
// here, so keep both the same.
VODailyMissionStageInfo::VODailyMissionStageInfo(const DRDailyMissionStage& row, int state)
    : StageId(row.Id), State(state), StageMode(GetDRDailyMissionBase(row.DailyMissionId).Type),
      DailyMissionId(row.DailyMissionId), Order(row.Order), UnlockPlayerLevel(row.UnlockPlayerLevel),
      UnlockStageStr(row.UnlockStageStr), BattleIdList(row.BattleId), SceneConfigIdList(row.SceneConfigId),
      MonsterInfo(row.MonsterInfo), StageRewards(RewardUtility::ParseRewardCells(row, row.StageRewards)),
      VIPRewards(row.VIPRewards), RecommendRole(row.RecommendRole), EndAdSwitch(row.EndAdSwitch),
      RecommendBattle(row.RecommendBattle)
{}

}
