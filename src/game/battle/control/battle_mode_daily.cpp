/*
 * Provides what daily mission battles share: the chosen stage is fixed at construction, enemies
 * wait for the start of the fight, and the result is recorded under the mission.
 */
#include "game/battle/control/battle_mode_daily.h"

#include "game/battle/finish/finish_data.h"
#include "game/meta/activities/daily_mission_manager.h"

namespace game {

BattleModeDaily::BattleModeDaily(BattleModeEnum battleMode) : BattleModeBase(battleMode)
{
    const auto chosen = The<DailyMissionManager>().CurDailyMissionStageInfo();
    if (!chosen) engine::Fail("no stage of a daily mission was chosen");
    m_Stage = *chosen;
    m_StageConfig = VOStageInfo(m_Stage);
}

void BattleModeDaily::StartFight()
{
    m_BattleEnemyManager->ActivationEnemyAll();
    BattleModeBase::StartFight();
}

void BattleModeDaily::RecordResult()
{
    const int mission = m_Stage.DailyMissionId, stage = m_Stage.StageId;
    // Unlike in a chapter, repeated victories are passed on too; the event below also reports
    // defeats.
    if (IsWon()) The<DailyMissionManager>().StagePass(mission, stage);
    Fire(StagePassEvent{mission, stage, StagePassEvent::DailyMission, BattleFinishResult()});
}

}
