#include "game/battle/control/battle_mode_chapter.h"

#include "engine/app/entity.h"
#include "engine/app/texts.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/population/battle_enemy_manager_chapter.h"
#include "game/battle/questions.h"
#include "game/battle/shown_events.h"
#include "game/core/asset_names.h"
#include "game/core/question.h"
#include "game/core/test_component.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/fighters.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/finish_data.h"
#include "game/lobby/mode_rules.h"
#include "game/save/views/role_view.h"

#include <set>

namespace game {

namespace {
int EnemiesToKill(const DRBattleBase& row)
{
    int sum = 0;
    for (const Wave& wave : ReadWaves(row, row.NaturalRefresh)) sum += wave.Normal + wave.Elite;
    return sum;
}
}

BattleModeChapter::BattleModeChapter() : BattleModeBase(BattleModeEnum::CHAPTER)
{
    m_StageConfig = The<ChapterManager>().GetCurrentStageInfo();
    m_BattleConfig = &GetDRBattleBase(m_StageConfig.BattleId);
    m_CommonInfo =
        The<SceneConfigComponent>().GetChapterModeSceneConfig(m_StageConfig.SceneConfigId).baseInfo.commonInfo;
    m_Verdict = game::Verdict(EnemiesToKill(*m_BattleConfig), m_BattleConfig->NaturalRefreshLibBoss > 0);
    auto enemies = std::make_unique<BattleEnemyManagerChapter>(*this);
    m_Enemies = enemies.get();
    m_BattleEnemyManager = std::move(enemies);
}

void BattleModeChapter::Init()
{
    BattleModeBase::Init();
    m_UI.SetTargetEnemyNumber(m_Verdict.Left());
    m_UI.UpdateLeftEnemyNumber(m_Verdict.Left());
    m_Scope.On<BattleBossShowRequestEventArgs>([this](const auto& request) { OnBossShow(request); });
}

void BattleModeChapter::InitLogic()
{
    StartPhases<BattlePhasePreload, BattlePhaseEntrance, BattlePhasePrePlot, BattlePhaseBattle, BattlePhaseFinish>();
}

// ---- Before the fight

void BattleModeChapter::CheckScene() const
{
    Texts missing;
    const auto need = [&missing](const std::string& name) {
        if (!The<engine::World>().Find(name)) missing.push_back(name);
    };
    for (const std::string& name : m_CommonInfo.playerBornPosNameList) need(name);
    need("BornPosRoot");
    need("触发器");
    if (m_CommonInfo.playerBornPosNameList.empty()) missing.push_back("playerBornPosNameList");
    if (m_BattleConfig->NaturalRefreshLibBoss > 0) {
        const Texts& groups = m_CommonInfo.bossWarInfo.bossBornPosNameList;
        need(groups.empty() ? "bossBornPosNameList" : "BornPosRoot/" + groups.front());
    }
    if (!missing.empty()) engine::Fail("当前场景中找不到{0}!", engine::Join(missing, ", "));
}

std::vector<std::shared_ptr<VONewRoleInfo>> BattleModeChapter::StartingTeam() const
{
    auto team = GetCurrentTeamRoleInfoList(GetModeRules(BattleMode()).TeamOf(m_StageConfig));
    const auto lent = m_StageConfig.GetTryRoleInfoList(team);
    team.insert(team.end(), lent.begin(), lent.end());
    return team;
}

void BattleModeChapter::Preload(LoadGate& gate)
{
    CheckScene();
    m_Scene.Init(m_CommonInfo);
    m_Scene.StageTriggerConfig();
    m_Scene.SceneModelConfig();
    m_Scene.SetStyleScenesSetting();
    m_Enemies->Init();

    PlaceTeam(gate, StartingTeam());
    PreloadMonsters(gate, Monsters());
    m_Enemies->CreateFirstGroup();
}

std::set<int> BattleModeChapter::Monsters() const
{
    std::set<int> ids;
    for (const auto* libraries : {&m_BattleConfig->NaturalRefreshLibNormal, &m_BattleConfig->NaturalRefreshLibElite,
                                  &m_BattleConfig->TriggerRefreshLib}) {
        for (const IntLists& library : *libraries) {
            for (const Ints& entry : library) ids.insert(entry.at(0));
        }
    }
    if (m_BattleConfig->NaturalRefreshLibBoss > 0) ids.insert(m_BattleConfig->NaturalRefreshLibBoss);
    return ids;
}

void BattleModeChapter::Loaded()
{
    if (const int boss = m_BattleConfig->NaturalRefreshLibBoss; boss > 0) {
        const DRMonsterBase& row = GetDRMonsterBase(boss);
        const std::string model = AssetUtility::GetEnemyAsset(row.AssetName);
        if (!The<engine::EntityClasses>().Find(row.ClassName) || !The<engine::Assets>().Has(model))
            engine::Fail("the boss {0} cannot come: {1}, {2}", boss, row.ClassName, model);
    }
    m_Enemies->ActivationEnemyAll();
}

void BattleModeChapter::StartFight()
{
    m_Enemies->StartCreateEnemyByFightTime();
    Follow(m_Verdict.FightBegins());
}

// The last of a stage are shown the way to, elites and bosses always.
void BattleModeChapter::OnTimerIntervalUpdate()
{
    if (!The<BattleManager>().GetMainRole()) return;
    const auto show = [](GuideTypeEnum type, GuidePoints points) {
        Fire(BattleShowGuidePointEventArgs{type, std::move(points)});
    };
    const bool areFew = m_Verdict.Left() <= GameConfig().BATTLE_CHAPTER_SHOW_LITTLE_MONSTER_LIMIT;
    show(GuideTypeEnum::LittleMonster,
         areFew ? m_Enemies->GetEnemyPoints({EnemyType::NORMAL, EnemyType::SPECIAL}) : GuidePoints());
    show(GuideTypeEnum::EliteMonster, m_Enemies->GetEnemyPoints({EnemyType::ELITE}));
    show(GuideTypeEnum::BossMonster, m_Enemies->GetEnemyPoints({EnemyType::BOSS}));
}

// ---- Who wins

void BattleModeChapter::CountMissing(const std::string& why)
{
    Log(engine::Level::Error, "an enemy less on stage {0}: {1}", m_StageConfig.StageId, why);
    Follow(m_Verdict.Missing());
}

void BattleModeChapter::Follow(Verdict::Next next)
{
    if (IsBattleFinish()) return;
    m_UI.UpdateLeftEnemyNumber(m_Verdict.Left());
    switch (next) {
    case Verdict::Next::GoOn: break;
    case Verdict::Next::CallBoss: CallBoss(); break;
    case Verdict::Next::Win: BattleFinish(BattleFinishResultEnum::MISSION_SUCESS); break;
    case Verdict::Next::NobodyCame: LeadBack(engine::Text("text_battle_noenemies")); break;
    }
}

void BattleModeChapter::OnFinish() { m_Enemies->StopCreateEnemy(); }

void BattleModeChapter::RecordResult()
{
    const bool isWon = BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS;
    auto& chapters = The<ChapterManager>();
    const int chapter = m_StageConfig.ChapterIndex, stage = m_StageConfig.StageId;
    if (isWon && !chapters.IsStagePassedByIndex(chapter, stage)) chapters.StagePass(stage);
    Fire(StagePassEvent{chapter, stage, 1, BattleFinishResult()});
}

// ---- The boss

void BattleModeChapter::CallBoss()
{
    m_UI.ShowBattleForm(false);
    m_UI.OpenBossWarningForm(0, m_BattleConfig->NaturalRefreshLibBoss);
    m_Scope.After(0.5f, [this] { m_Enemies->CreateBossEnemy(); });
}

void BattleModeChapter::OnBossShow(const BattleBossShowRequestEventArgs& request)
{
    if (request.ExhibitType == BossExhibitEnum::ENTER) BossEnter();
    if (request.ExhibitType == BossExhibitEnum::CHANGESTATE) OnBossChangeState();
    if (request.ExhibitType == BossExhibitEnum::ENTER_NO_TIMELINE && request.boss)
        BossEnter_NoTimeLine(*request.boss);
}

// No scene has a film of it: it is there at once.
void BattleModeChapter::BossEnter()
{
    The<BattleManager>().PlayBossWarBgMusic(true);
    if (const auto* point = AnyPoint(m_CommonInfo.bossWarInfo.transferPosNameList))
        m_BattleRoleGroup.AllRoleChangePosition(point->Position());
    m_Scene.SetBossWarStyleScenesSetting();
    m_Scene.CloseIntersection();
    m_Scene.CameraFollowMainRole();
    if (auto* boss = dynamic_cast<SkillEnemy*>(m_Enemies->GetBossEnemy())) BossEnter_NoTimeLine(*boss);
}

void BattleModeChapter::BossEnter_NoTimeLine(SkillEnemy& boss)
{
    const Vec3 way = The<BattleManager>().GetMainRolePoint() - boss.Object().Position();
    if (Length(way.Level()) > 0.1f) boss.Object().SetForward(way.Level()); // it comes for them
    boss.ShowRenderer(true);
    boss.EnemyToBeBorn();
    m_UI.ShowBattleForm(true);
    Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::ENTER});
}

void BattleModeChapter::OnBossChangeState()
{
    Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::CONTINUATIONANI});
    Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::CHANGESTATE});
    m_UI.ShowBattleForm(true);
    m_Scene.SetBossWarChangeStateStyleSceneSetting();
    m_Scene.CameraFollowMainRole();
}

}
