/*
 * Takes the heroes up a tower whose layers are fought within one battle. The tower manager holds
 * the progress, and m_Row points at the row of the layer being played. For each layer, ChooseGroup
 * stores the chosen enemies, area and gold, and EnterLayer builds the scene and the enemy plan
 * from them. Clearing a lower layer sets only m_IsCleared, so PhaseAfter leads back to the choice;
 * clearing the top layer decides the battle. OnDecided then replaces the stage's reward with the
 * collected gold.
 */
#include "game/battle/control/battle_mode_road_of_trial.h"

#include "engine/app/forms.h"
#include "engine/base/clock.h"
#include "engine/world/object.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/control/road_of_trial_phases.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/queries.h"
#include "game/core/form_ids.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/trial.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/data/tables.h"
#include "game/lobby/mode_rules.h"
#include "game/meta/activities/role_talent_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/save/views/role_view.h"

namespace game {

namespace {
TrialLandManager& Tower() { return The<TrialLandManager>(); }

// Accepts just the four spellings below. An empty text or a number such as "1" is reported as an
// error instead of being read as false.
bool ParseBool(const std::string& text)
{
    const bool isYes = text == "true" || text == "True";
    if (!isYes && text != "false" && text != "False") engine::Fail("\"{0}\" is neither true nor false", text);
    return isYes;
}
}

BattleModeRoadOfTrial::BattleModeRoadOfTrial() : BattleModeDaily(BattleModeEnum::ROADOFTRIAL)
{
    // Read through the stage configuration, because m_Row is still null until LoadScenes runs.
    m_CommonInfo =
        The<SceneConfigComponent>().GetRoadOfTrialModeSceneConfig(m_StageConfig.SceneConfigId).baseInfo.commonInfo;
}

void BattleModeRoadOfTrial::InitLogic()
{
    m_Scope.AtEnd([] { The<RoleTalentManager>().ClearTalent(); }); // the talents end with the battle
    Tower().ReSetLayer();
    Tower().Save();
    StartPhases<BattlePhaseRoadOfTrialDataPreload, BattlePhasePreload, BattlePhaseEntrance,
                BattlePhaseRoadOfTrialBattleChance, BattlePhaseRoadOfTrialReady, BattlePhaseBattle,
                BattlePhaseFinish>();
}

// A decided battle goes to the finish, so the result is tested before the phase. Without a result,
// the end of a fight means a cleared layer and leads back to the choice. typeid(void) keeps the
// order given in InitLogic.
std::type_index BattleModeRoadOfTrial::PhaseAfter(std::type_index phase) const
{
    if (IsBattleFinish()) return typeid(BattlePhaseFinish);
    return phase == typeid(BattlePhaseBattle) ? typeid(BattlePhaseRoadOfTrialBattleChance) : typeid(void);
}

// ---- Loading

void BattleModeRoadOfTrial::LoadScenes(LoadGate& gate)
{
    m_Row = Tower().GetCurrentTrialInfo();
    if (!m_Row) engine::Fail("the tower has no layer {0}", Tower().GetCurrentLayer());
    // The configurations for the layers of this difficulty are loaded in advance, because
    // LayerScene looks them up directly and has no gate to wait on.
    for (const DRBattleBaseRoadOfTrial* layer : GetTrialLandLibByDiff(m_Row->PushTowerdifficulty)) {
        const int id = layer->SceneConfigId;
        if (!The<SceneConfigComponent>().HasRoadOfTrialSceneConfigInfo(id))
            gate.Await(Format("the scene configuration {0}", id),
                       The<SceneConfigComponent>().LoadSceneConfig(id, BattleMode()));
    }
}

void BattleModeRoadOfTrial::Preload(LoadGate& gate)
{
    // The enemy plan stays empty here, because the player has not chosen a group yet. EnterLayer
    // starts a new part with the real plan.
    BeginPart(LayerScene(), {});
    PlaceTeam(gate, GetCurrentTeamRoleInfoList(GetModeRules(BattleMode()).TeamOf(m_StageConfig)));
}

// Restores talents and health when the player continues an interrupted run. Heroes who had died start with full
// health.
void BattleModeRoadOfTrial::OnLoaded()
{
    if (!Tower().IsReConnectBattle()) return;
    // Passes a copy, so the list being worked through stays the same even if the tower's own list
    // changes meanwhile.
    The<RoleTalentManager>().DealReconnectTalent(std::vector(Tower().GetTalentInfos()));
    for (const DBBattleRoleInfo& saved : Tower().GeBattleRoleInfos()) {
        // A saved hero who is not in the present team is skipped.
        if (m_BattleRoleGroup.HasRole(saved.RoleId))
            m_BattleRoleGroup.GetRoleById(saved.RoleId)->RecoverRememberHp(saved.RoleHp, saved.RoleMaxHp);
    }
}

// ---- Change of layer

void BattleModeRoadOfTrial::OpenLayer()
{
    // The row is fetched again because the tower may stand on another layer than before. Clearing
    // the flag makes IsFightOver false again for the new fight.
    m_Row = Tower().GetCurrentTrialInfo();
    m_IsCleared = false;
    Tower().UpdateTalentAndRoleInfo();
    Tower().Save();
}

bool BattleModeRoadOfTrial::HasTalents() const { return m_Row->PushTowertalent > 0; }

void BattleModeRoadOfTrial::ChooseGroup(const VOTrialLandMonsterSelectInfo& group)
{
    // The difficulty is an index into the layer's strategies: the value 2 takes the third entry.
    // An index outside the list throws.
    const int strategy = m_Row->PushTowermonstergroup.at(size_t(group.MonsterDifficulty));
    // LayerScene reads this flag, so a group must be chosen before EnterLayer is called.
    m_IsSpecialBattleArea =
        GetRoadOfTrialStrategy(strategy).Monsterdifficulty == DRRoadOfTrialStrategy::InSpecialArea;
    m_EnemyLibId = group.MonsterId;
    m_CurLayerRewardNum = group.Reward.Num;
}

SaveBaseConfigInfo BattleModeRoadOfTrial::LayerScene() const
{
    const auto& scene = The<SceneConfigComponent>().GetRoadOfTrialModeSceneConfig(m_Row->SceneConfigId).baseInfo;
    SaveBaseConfigInfo info = scene.commonInfo;
    // The special area has its own starting points and enemy positions; the rest of the common
    // settings still applies.
    if (m_IsSpecialBattleArea) {
        info.playerBornPosNameList = scene.playerBornPosNameList;
        info.bornInfoList = scene.bornInfoList;
    }
    // Five texts in fixed order: camera side, weather on, thunder on, index of the style, index of
    // the weather. For example, STRAIGHT_LEFT, true, false, 1, 0 gives a camera on the left,
    // weather without thunder, the second style and the first weather.
    const Texts& settings = m_Row->SceneConfig;
    const auto camera = FromName<CameraPosType>(settings.at(0));
    if (!camera) engine::Fail("unknown camera position {0}", settings[0]);
    info.cameraPosType = *camera;
    info.weatherInfo.openWeather = ParseBool(settings.at(1));
    info.weatherInfo.isOpenThunder = ParseBool(settings.at(2));
    info.weatherInfo.styleScene = scene.styleScenes.at(size_t(ToInt(settings.at(3))));
    info.weatherInfo.iWeather = scene.weathers.at(size_t(ToInt(settings.at(4))));
    return info;
}

void BattleModeRoadOfTrial::EnterLayer(LoadGate& gate)
{
    EnemyPlan plan(GetRoadOfTrialEnemyLib(m_EnemyLibId));
    plan.Rule = EnemyPlan::KillRule::WaveEnemies;
    plan.MaxActive = GameConfig().BATTLE_ENEMY_MAX_LIMIT;
    BeginPart(LayerScene(), plan);
    PreloadMonsters(gate, plan.Monsters());
    // One point is drawn and used for both camera and heroes, so they end up at the same place. If
    // none is found, the heroes stay where they are.
    if (const engine::SceneObject* start = FindRandomPoint(m_CommonInfo.playerBornPosNameList)) {
        m_Scene.SetLookAtPoint(start->Position());
        m_BattleRoleGroup.AllRoleChangePosition(start->Position());
    }
    m_Scene.SetCameraProperty();
    m_Scene.CameraFollowMainRole();
}

// The first group starts here and not in EnterLayer, whose gate may still be loading the monsters.
void BattleModeRoadOfTrial::LayerLoaded() { m_BattleEnemyManager->StartFirstGroup(); }

void BattleModeRoadOfTrial::StartFight()
{
    BattleModeBase::StartFight(); // not BattleModeDaily::StartFight, which activates all enemies at once
    TipManger::RoadOfTrialShowLayerTip(m_Row->PushTowerlayers);
}

void BattleModeRoadOfTrial::OnTimerIntervalUpdate()
{
    // With a limit of 5, the arrows appear when five enemies remain, but not at six.
    ShowEnemyArrows(m_Verdict.RemainingEnemies() <= GameConfig().BATTLE_CHAPTER_SHOW_LITTLE_MONSTER_LIMIT);
}

void BattleModeRoadOfTrial::EndFight() { The<engine::Forms>().Close(UIFormId::BattleForm); }

void BattleModeRoadOfTrial::OnAllEnemiesDead()
{
    if (Tower().IsTopLayer()) {
        Tower().UpdateDbData(0, m_CurLayerRewardNum); // store the gold before OnDecided reads it
        BattleModeDaily::OnAllEnemiesDead();
        return Tower().SetPass();
    }
    // Ends the fight through IsFightOver without giving the battle a result, so the run goes on.
    m_IsCleared = true;
    m_BattleEnemyManager->StopAcceptingEnemies(); // dying spiders would split
    m_BattleEnemyManager->ClearAllActiveEnemy();
    m_BattleEnemyManager->NotifyKillEnemyCount();
    Tower().UpdateTalentAndRoleInfo();
    Tower().UpdateDbData(1, m_CurLayerRewardNum);
    // Saved last, so that the talents, heroes and gold updated above are included.
    Tower().Save();
}

// ---- End of the run

FinishCamera BattleModeRoadOfTrial::GetFinishCamera() const
{
    return {.DoesMove = !IsWon(), .SlowSeconds = 2, .NormalSeconds = 2};
}

UIFormId BattleModeRoadOfTrial::PauseFormId() const { return UIFormId::TrialLandPauseForm; }

// However the run ends, it counts as played, and the finish form pays the collected gold.
void BattleModeRoadOfTrial::OnDecided()
{
    // Both changes are saved later, together with the rewards.
    Tower().UpdateCheckReConnect(false);
    Tower().UpdateChalleng();
    The<RoleTalentManager>().ClearTalent();
    const auto gold = Tower().GetRewardInfo();
    // Without collected gold the list becomes empty, so the reward from the stage configuration is
    // not paid instead.
    m_StageConfig.ChangeReward(gold ? std::vector{*gold} : std::vector<VOUIItemInfo>());
}

}
