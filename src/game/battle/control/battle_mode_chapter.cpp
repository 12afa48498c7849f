/*
 * Runs a chapter stage from loading to the saved result. The constructor fixes the stage, its
 * enemy plan and its scene settings, and the later steps read them: loading checks the scene
 * against them before heroes and enemies are placed. During the fight a periodic update refreshes
 * the guide arrows, and calling the boss clears the field before the boss is created. Requests to
 * show the boss then either play a cutscene, whose callbacks rearrange the scene, or take a
 * shorter path without one. Cutscene callbacks can run after the battle is over, so they check for
 * that before they give control back.
 */
#include "game/battle/control/battle_mode_chapter.h"

#include "engine/app/entity.h"
#include "engine/app/texts.h"
#include "engine/world/navigation.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/battle/combat/damage_control.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/finish/finish_data.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/battle_enemy_manager_chapter.h"
#include "game/battle/population/role_events.h"
#include "game/battle/queries.h"
#include "game/core/asset_names.h"
#include "game/core/enums/states.h"
#include "game/core/guide_events.h"
#include "game/core/input_manager.h"
#include "game/core/queries.h"
#include "game/core/setting_keys.h"
#include "game/core/test_component.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/fighters.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/mode_rules.h"
#include "game/save/views/role_view.h"
#include "game/scene/clips.h"

namespace game {

namespace {
// The triggers, the boss and the cap on active enemies are set on top of what EnemyPlan takes from
// the row. A Boss of 0 means that the stage has no boss; loading, the tip about the boss and the
// defeat text depend on this.
EnemyPlan ReadPlan(const DRBattleBase& row)
{
    EnemyPlan plan(row);
    plan.Triggers = row.TriggerRefresh;
    plan.TriggerLibraries = row.TriggerRefreshLib;
    plan.Boss = row.NaturalRefreshLibBoss;
    plan.MaxActive = GameConfig().BATTLE_ENEMY_MAX_LIMIT;
    return plan;
}
}

BattleModeChapter::BattleModeChapter() : BattleModeBase(BattleModeEnum::CHAPTER)
{
    m_StageConfig = The<ChapterManager>().GetCurrentStageInfo();
    m_Plan = ReadPlan(GetDRBattleBase(m_StageConfig.BattleId));
    m_CommonInfo =
        The<SceneConfigComponent>().GetChapterModeSceneConfig(m_StageConfig.SceneConfigId).baseInfo.commonInfo;
    // The typed pointer is taken before the move, because `enemies` is null afterwards. The base
    // class's member owns the manager; m_Enemies only gives access to its chapter-specific methods
    // and must not be deleted.
    auto enemies = std::make_unique<BattleEnemyManagerChapter>(*this);
    m_Enemies = enemies.get();
    m_BattleEnemyManager = std::move(enemies);
}

void BattleModeChapter::InitLogic()
{
    StartPhases<BattlePhasePreload, BattlePhaseEntrance, BattlePhasePrePlot, BattlePhaseTeach, BattlePhaseGuide,
                BattlePhaseBattle, BattlePhaseFinish>();
}

// ---- Before the fight

void BattleModeChapter::CheckScene() const
{
    // Names are collected instead of failing at the first one, so a single error lists all that
    // has to be added to the scene.
    Texts missing;
    const auto requireObject = [&missing](const std::string& name) {
        if (!The<engine::World>().Find(name)) missing.push_back(name);
    };
    for (const std::string& name : m_CommonInfo.playerBornPosNameList) requireObject(name);
    requireObject("BornPosRoot");
    requireObject("触发器");
    // An empty list would pass the loop above without a single check, so the setting itself is
    // reported.
    if (m_CommonInfo.playerBornPosNameList.empty()) missing.push_back("playerBornPosNameList");
    if (m_Plan.Boss > 0) {
        const Texts& groups = m_CommonInfo.bossWarInfo.bossBornPosNameList;
        // Only the first group is checked: a group "A" is looked up as "BornPosRoot/A". Without
        // groups the name of the setting is looked up instead, so that the error points to the
        // setting.
        requireObject(groups.empty() ? "bossBornPosNameList" : "BornPosRoot/" + groups.front());
    }
    if (!missing.empty()) engine::Fail("当前场景中找不到{0}!", engine::Join(missing, ", "));
}

std::vector<std::shared_ptr<VONewRoleInfo>> BattleModeChapter::StartingTeam() const
{
    // The trial heroes are chosen with the player's own team as input and appended after it, so
    // the player's heroes keep the first places.
    auto team = GetCurrentTeamRoleInfoList(GetModeRules(BattleMode()).TeamOf(m_StageConfig));
    const auto trialHeroes = m_StageConfig.GetTryRoleInfoList(team);
    team.insert(team.end(), trialHeroes.begin(), trialHeroes.end());
    return team;
}

void BattleModeChapter::Preload(LoadGate& gate)
{
    // Comes first so that an unsuitable scene stops loading with a list of names before any hero
    // or enemy is requested.
    CheckScene();
    BeginPart(m_CommonInfo, m_Plan);
    PlaceTeam(gate, StartingTeam());
    PreloadMonsters(gate, m_Plan.Monsters());
    m_Enemies->CreateFirstGroup();
}

void BattleModeChapter::OnLoaded()
{
    // The boss is created only late in the fight, by CallBoss. Checking its class and model here
    // makes a wrong table row fail during loading and not after the player has beaten all the
    // other enemies.
    if (const int boss = m_Plan.Boss; boss > 0) {
        const DRMonsterBase& row = GetDRMonsterBase(boss);
        const std::string model = AssetUtility::GetEnemyAsset(row.AssetName);
        if (!The<engine::EntityClasses>().Find(row.ClassName) || !The<engine::Assets>().Has(model))
            engine::Fail("boss {0} cannot spawn: class {1} or model {2} not found", boss, row.ClassName, model);
    }
    BattleModeBase::OnLoaded();
}

EntranceCutscene BattleModeChapter::Entrance() const
{
    const Ints& stages = GameConfig().BATTLE_CHAPTER_CAMERA_ENTRANCE_STAGE_ID_LIST;
    const int stage = m_StageConfig.StageId;
    if (!Contains(stages, stage)) return {};
    // The key contains the stage id, so the use of the camera entrance is remembered for each
    // listed stage separately.
    return {.Key = Format(Constant::Setting::IsCameraEntranceUsedChapter, stage), .IsAroundTeam = true};
}

// Returns the instructions for new players: in stage 1-1 how heroes merge, in stage 1-3 what the heroes' skills do.
Teaching BattleModeChapter::GetTeaching() const
{
    if (!IsGuideOn()) return {};
    if (!IsGuideComplete(NewGuideId::PASS_1_1)) return {1};
    // Gives 2 only between the completion of PASS_1_2 and that of PASS_1_3. A player who has
    // completed PASS_1_1 but not PASS_1_2 gets 0, as does one who has completed all three.
    return {IsGuideComplete(NewGuideId::PASS_1_2) && !IsGuideComplete(NewGuideId::PASS_1_3) ? 2 : 0};
}

// Shows arrows to the last ordinary enemies of the stage, and always to elites, bosses, air drops and recruits.
void BattleModeChapter::OnTimerIntervalUpdate()
{
    if (!The<BattleManager>().GetMainRole()) return;
    ShowEnemyArrows(m_Verdict.RemainingEnemies() <= GameConfig().BATTLE_CHAPTER_SHOW_LITTLE_MONSTER_LIMIT);
    GuidePoints airDrops = m_AirDrops.GetCurrentAirDropPositionDict(),
                recruits = m_RoleCompose.GetAllRoleComposeEntityPos();
    // With this many enemies left, a tip tells the player to fetch air drops and recruits before the boss spawns,
    // because they vanish then.
    constexpr int TipLimit = 50;
    // With 51 enemies left this is still false, with 50 it is true. It turns false again once the
    // boss has been called, as there is nothing left to hurry for.
    const bool isBossNear = m_Plan.Boss > 0 && !m_Verdict.IsBossCalled() && m_Verdict.RemainingEnemies() <= TipLimit;
    // ClaimFirstTime stands last so that the stage's one tip is not used up while there is nothing
    // to fetch or the boss is still far off.
    if (isBossNear && !(airDrops.empty() && recruits.empty()) &&
        ClaimFirstTime(Format(Constant::Setting::IsHurried, m_StageConfig.StageId)))
        TipManger::ShowHurry();
    // The position lists are moved away here, so the test for the tip has to come before. Both
    // events are sent even with empty lists, which tells the receiver that nothing is left to
    // point at.
    Fire(BattleShowGuidePointEventArgs{GuideTypeEnum::AirBox, std::move(airDrops)});
    Fire(BattleShowGuidePointEventArgs{GuideTypeEnum::RoleCompose, std::move(recruits)});
}

// ---- End of the battle

FinishCamera BattleModeChapter::GetFinishCamera() const
{
    Enemy* boss = m_Enemies->GetBossEnemy();
    // The boss is passed on only if it is dead. After a defeat by a living boss the pointer is
    // null, as it is in a stage without a boss.
    return {.SlowSeconds = 2,
            .NormalSeconds = m_StageConfig.StageType == StageType::Boss ? 4.f : 2.f,
            .Boss = boss && boss->IsDead() ? &boss->Object() : nullptr};
}

void BattleModeChapter::OnDecided()
{
    if (m_Cutscene) m_Cutscene->Stop(); // heroes can die of fire or poison during a cutscene: show the defeat
}

void BattleModeChapter::RecordResult()
{
    auto& chapters = The<ChapterManager>();
    const int chapter = m_StageConfig.ChapterIndex, stage = m_StageConfig.StageId;
    // Progress is saved only for the first victory in a stage. The event below is sent for every
    // result, including defeats and repeated victories.
    if (IsWon() && !chapters.IsStagePassedByIndex(chapter, stage)) chapters.StagePass(stage);
    Fire(StagePassEvent{chapter, stage, StagePassEvent::Chapter, BattleFinishResult()});
}

std::string BattleModeChapter::HowClose() const
{
    // There are three cases: no boss in the stage, boss not called yet, and boss called. With 30
    // enemies remaining and 70 killed, the second case passes 30 and a total of 100 to the text.
    if (m_Plan.Boss == 0) return BattleModeBase::HowClose();
    const int remaining = m_Verdict.RemainingEnemies();
    if (!m_Verdict.IsBossCalled())
        return engine::Text("text_defeat_leftboss", remaining, remaining + m_Verdict.KillCount());
    const Enemy* boss = m_Enemies->GetBossEnemy();
    const float health = boss ? boss->HpRatio() : 1; // 1 while the boss has not spawned
    // The percentage is rounded down but never below 1: a health of 0.376 gives 37, and 0.004
    // gives 1 and not 0, since a boss that has won cannot be shown with no health.
    return engine::Text("text_defeat_boss", engine::Text(Format("text_name_monster_{0}", m_Plan.Boss)),
                        std::max(int(100 * health), 1));
}

// ---- The boss

void BattleModeChapter::CallBoss()
{
    // This is a routine because it may have to wait for several steps; CallBoss itself returns
    // without waiting for the boss.
    m_FightScope.Run([this]() -> Routine {
        // If the last hero has just died, a revived hero must land before the arena closes.
        while (m_BattleRoleGroup.GetAllAliveRoles().empty()) co_await NextStep{};
        m_TimeStop.End(); // otherwise the warning would be grey
        // Air drops and recruits are removed before the boss comes. The tip in
        // OnTimerIntervalUpdate warns the player of this loss.
        m_AirDrops.ClearAllShowEntity();
        m_RoleCompose.ClearAllEntity();
        m_UI.ShowBattleForm(false);
        m_UI.OpenBossWarningForm(BossWarning::Boss, m_Plan.Boss);
        // The boss follows half a second after its warning. The delay belongs to the fight's
        // scope, like the routine itself.
        m_FightScope.After(0.5f, [this] { m_Enemies->CreateBossEnemy(); });
    });
}

void BattleModeChapter::OnBossShow(const BattleBossShowRequestEventArgs& request)
{
    if (request.ExhibitType == BossExhibitEnum::ENTER) {
        BossEnter();
    } else if (request.ExhibitType == BossExhibitEnum::CHANGESTATE) {
        OnBossChangeState(request);
    } else {
        BattleModeBase::OnBossShow(request);
        m_UI.ShowBattleForm(true);
    }
}

// Plays the scene's cutscene of type `Clip`, without player input. `setBoss` sets the boss's model in it; `onEnd` is
// called at its end unless the battle is over. Returns null if the scene has no such cutscene.
template <class Clip>
Clip* BattleModeChapter::StartCutscene(void (ArtsTimelineBossSkinController::*setBoss)(int),
                                       std::function<void()> onEnd)
{
    // The clip's object is switched on only when it plays, so the search has to include inactive
    // objects.
    const engine::SceneObject* cutscenes = The<engine::World>().Find("TimeLine");
    Clip* clip = cutscenes ? cutscenes->FindInChildren<Clip>(engine::Inactive::Include) : nullptr;
    // Nothing has been changed up to here, so a caller that gets null can go on as if no cutscene
    // had been asked for.
    if (!clip || The<Test::TestComponent>().IsNotShowBossTimeLine) return nullptr;
    // Without this component the cutscene still plays, only without the boss's model being set.
    // The word `template` is required because the type of `clip` depends on the template
    // parameter.
    if (auto* skins =
            clip->Object().template FindInChildren<ArtsTimelineBossSkinController>(engine::Inactive::Include))
        (skins->*setBoss)(m_Plan.Boss);
    else
        Log(engine::Level::Error, "timeline下没有找到组件ArtsTimelineBossSkinController");
    m_TimeStop.End(); // otherwise the cutscene would be grey, and the boss could not move in it
    m_TimeStop.SetAllowed(false);
    m_UI.ShowBattleForm(false);
    m_BattleRoleGroup.AllRoleShowHp(false);
    The<InputManager>().DisableInput();
    // Undoes the changes made above. If the battle has ended meanwhile, only the clip is hidden:
    // input, health bars and the battle form stay off, and `onEnd` is not called. `onEnd` runs
    // last, when the player is already in control again.
    clip->SetPlayEndCallBack([this, clip, played = std::move(onEnd)] {
        clip->Object().SetActive(false);
        if (IsBattleFinish()) return;
        m_TimeStop.SetAllowed(true);
        m_BattleRoleGroup.AllRoleShowHp(true);
        The<InputManager>().EnableInput();
        m_UI.ShowBattleForm(true);
        played();
    });
    // The scene may have destroyed the clip by then, hence the Ref and its test. The callback is
    // cleared before the object is switched off, so that switching off cannot reach it.
    m_PartScope.AtEnd([cutscene = Ref<Clip>(clip)] { // leaving the battle ends the cutscene without its callback
        if (cutscene) {
            cutscene->SetPlayEndCallBack({});
            cutscene->Object().SetActive(false);
        }
    });
    // OnDecided uses this to stop the cutscene when the battle is decided while it plays.
    m_Cutscene = clip;
    clip->Object().SetActive(true);
    clip->PlayBegin();
    // The clip is already playing when it is returned, so callers attach their further callbacks
    // immediately.
    return clip;
}

void BattleModeChapter::BossEnter()
{
    The<BattleManager>().PlayBossWarBgMusic(true);
    // The boss exists already but stays hidden while the scene is rearranged; `begin` later hands
    // it to BossEnter_NoTimeLine.
    if (auto* boss = dynamic_cast<SkillEnemy*>(m_Enemies->GetBossEnemy())) {
        boss->ShowRenderer(false);
        // The arrow on the ground points to the boss.
        Fire(UIRoleMoveDirArgs{BattleRoleForwardTipsEnum::SET_DIR, nullptr, &boss->Object()});
    }
    Fire(ObstacleUIHp{});
    // Moves the heroes into the arena and then closes it; in the opposite order they could be shut
    // out. If no transfer point is found, the heroes stay where they are.
    const auto prepare = [this] {
        if (const auto* point = FindRandomPoint(m_CommonInfo.bossWarInfo.transferPosNameList))
            m_BattleRoleGroup.AllRoleChangePosition(point->Position());
        m_Scene.SetBossWarStyleScenesSetting();
        m_Scene.CloseIntersection();
        // passages are closed from the next step on
        m_PartScope.After(0.1f, [this] { m_AirDrops.ClearUnreachable(); });
        m_Scene.CameraFollowMainRole();
    };
    // The boss is looked up again and not captured, because a whole cutscene may lie between.
    const auto begin = [this] {
        if (auto* boss = dynamic_cast<SkillEnemy*>(m_Enemies->GetBossEnemy())) BossEnter_NoTimeLine(*boss);
    };
    if (auto* cutscene = StartCutscene<TimeLineClipPlay>(&ArtsTimelineBossSkinController::SetBossEnemyId, begin)) {
        cutscene->SetDealOther(prepare); // called while the picture of the boss covers the scene
        return;
    }
    // Without a cutscene both steps run at once, and the battle form, which CallBoss has hidden,
    // must be shown here because no end callback does it.
    prepare();
    begin();
    m_UI.ShowBattleForm(true);
}

void BattleModeChapter::OnBossChangeState(const BattleBossShowRequestEventArgs& request)
{
    // Refers to a member of this mode and not to a local copy, so the callback below can still use
    // it after this function has returned.
    const auto& info = m_CommonInfo.bossWarInfo.bossChangeStateInfo;
    const auto onEnd = [this] {
        Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::CHANGESTATE, BattleMode()});
        m_Scene.SetBossWarChangeStateStyleSceneSetting();
        m_Scene.CameraFollowMainRole();
    };
    const auto cutscene =
        StartCutscene<ClipPlay_BossChangeState>(&ArtsTimelineBossSkinController::SetBossChangeStateEnemyId, onEnd);
    // The heroes and the boss keep their places in this case; only the scene's style and the
    // camera change.
    if (!cutscene) {
        BattleModeBase::OnBossShow(request);
        m_UI.ShowBattleForm(true);
        m_Scene.SetBossWarChangeStateStyleSceneSetting();
        return m_Scene.CameraFollowMainRole();
    }
    cutscene->SetChangeCamera([this] { m_Scene.PlayBossWarChangeStateSceneEffect(); });
    // Heroes and boss move to their second positions during the cutscene. The boss turns only
    // after both moves, so that it faces the heroes' new place, and the camera stays on it until
    // `onEnd` returns it to the main role.
    cutscene->SetDealOther([this, &info] {
        if (const auto* point = FindRandomPoint(info.playerSecondPosNameList))
            m_BattleRoleGroup.AllRoleChangePosition(point->Position());
        Enemy* boss = m_Enemies->GetBossEnemy();
        if (const auto* point = FindRandomPoint(info.bossSecondPosNameList); point && boss)
            boss->Agent().Warp(point->Position());
        if (!boss) return;
        TurnToHeroes(boss->Object());
        m_Scene.CameraFollow(&boss->Object());
    });
}

}
