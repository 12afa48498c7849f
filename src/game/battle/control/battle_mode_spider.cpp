/*
 * Runs a hunt with a fixed number of kills and a time limit. Preload turns the battle row into an
 * enemy plan and a countdown, then places the team, the first enemies and the traps. From then on,
 * the regular timer update checks the countdown and refreshes the guide points for enemies,
 * cocoons and air drops.
 */
#include "game/battle/control/battle_mode_spider.h"

#include "engine/app/entity.h"
#include "engine/base/random.h"
#include "engine/world/world.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/control/trap.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/hud_events.h"
#include "game/battle/queries.h"
#include "game/core/setting_keys.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/battles.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/data/tables.h"
#include "game/lobby/mode_rules.h"

namespace game {

BattleModeSpider::BattleModeSpider()
    : BattleModeDaily(BattleModeEnum::SPIDER), m_Row(GetDRBattleBaseSpider(m_StageConfig.BattleId))
{
    const auto& scene = The<SceneConfigComponent>().GetSpiderModeSceneConfig(m_StageConfig.SceneConfigId).baseInfo;
    m_CommonInfo = scene.commonInfo;
    m_TrapPoints = scene.poisonTrapPointNameList;
}

void BattleModeSpider::InitLogic()
{
    StartPhases<BattlePhasePreload, BattlePhaseEntrance, BattlePhaseTeach, BattlePhaseReady, BattlePhaseBattle,
                BattlePhaseFinish>();
}

void BattleModeSpider::Preload(LoadGate& gate)
{
    EnemyPlan plan(m_Row);
    // The battle asks for a number of kills, not for the end of certain waves.
    plan.Rule = EnemyPlan::KillRule::RequiredNumber;
    plan.RequiredKills = m_Row.TargetKillNumber;
    plan.MaxActive = GameConfig().BATTLE_ENEMY_MAX_LIMIT_SPIDER;
    m_Timer.SetStageTime(float(m_Row.StageTime));
    BeginPart(m_CommonInfo, plan);
    m_Cocoons.Init(m_PartScope);
    m_BattleItems.Init(m_Row.DropBattlItemLib, m_Row.DropBattleItemRate);
    m_BattleItems.Preload(gate);
    PlaceTeam(gate, GetCurrentTeamRoleInfoList(GetModeRules(BattleMode()).TeamOf(m_StageConfig)));
    auto monsters = plan.Monsters();
    monsters.insert(m_Stage.MonsterInfo.begin(), m_Stage.MonsterInfo.end()); // monsters into which others transform
    PreloadMonsters(gate, monsters);
    // Comes after PreloadMonsters, so that the models of the group have already been requested.
    m_BattleEnemyManager->CreateFirstGroup();
    PlaceTraps(gate);
}

void BattleModeSpider::PlaceTraps(LoadGate& gate)
{
    constexpr int ModelCount = 6;
    if (m_Row.TrapNumber < 1) return;
    const engine::SceneObject* root = The<engine::World>().Find("毒物陷阱位置");
    if (!root) engine::Fail("场景中找不到【毒物陷阱位置】节点！");
    auto& random = The<engine::Random>();
    // Works on a copy, from which each drawn name is removed. No entry is used twice, and
    // m_TrapPoints stays complete. Five traps with three points give at most three traps.
    Texts points = m_TrapPoints;
    for (int i = 0; i < m_Row.TrapNumber && !points.empty(); ++i) {
        const auto point = points.begin() + random.Int(0, int(points.size()));
        const engine::SceneObject* marker = root->Find(*point);
        // The marker is looked up first, because erasing makes the iterator invalid. A name
        // without a marker still uses up one of the wanted traps, so fewer may appear.
        points.erase(point);
        if (!marker) continue;
        // The upper bound of Int is exclusive, so the models are numbered 1 to 6.
        auto trap = engine::MakePooled<TrapData>(
            m_Row.TrapResidue, Format("SpiderMode/Trap/PoisonousTrap{0}", random.Int(1, ModelCount + 1)));
        trap->Position = marker->Position();
        gate.Await("a trap", The<engine::Entities>().Show<Trap>(trap));
    }
}

void BattleModeSpider::OnCountdownOver()
{
    if (ClaimFirstTime(Constant::Setting::IsVisitedSpider)) TipManger::EnterSpider();
}

void BattleModeSpider::OnTimerIntervalUpdate()
{
    // Checked before the leader, so the time also runs out while there is none.
    if (m_Timer.GetCountDownTime() <= 0) return void(BattleFinish(BattleFinishResultEnum::TIME_OVER));
    if (!The<BattleManager>().GetMainRole()) return;
    // The limit itself is not included: with 5, the arrows appear from four remaining enemies on.
    const bool areFew = m_Verdict.RemainingEnemies() < GameConfig().BATTLE_SPIDER_LEFT_ENEMY_SHOW_POINT;
    ShowEnemyArrows(areFew, areFew);
    Fire(BattleShowGuidePointEventArgs{GuideTypeEnum::SpiderCocoon, m_Cocoons.GetSpiderCocoonPositions()});
    Fire(BattleShowGuidePointEventArgs{GuideTypeEnum::AirBox, m_AirDrops.GetCurrentAirDropPosAndTypeDic()});
}

}
