/*
 * Implements the course that the battle modes share. Init subscribes to events, BeginPart sets up
 * the scene and the enemies of one part, PlaceTeam and PreloadMonsters hand their loads to a gate,
 * and StartFight lets enemies spawn. Kills, added enemies and missing enemies go to m_Verdict,
 * whose answer ApplyVerdict turns into the next step: go on, call the boss, win or abort. Handlers
 * live in three nested scopes for the battle, the part and the fight; ending an outer scope also
 * ends the inner ones.
 */
#include "game/battle/control/battle_mode_base.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/random.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/anim_gpu_component.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/enemies/spawned_by.h"
#include "game/battle/finish/finish_rewards.h"
#include "game/battle/hud/pause_form.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/role_events.h"
#include "game/core/asset_names.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/core/test_component.h"
#include "game/data/rows/fighters.h"
#include "game/save/views/role_view.h"

namespace game {

namespace {
// m_Rules is a reference, so the rules must outlive all battles; an object at namespace scope
// does.
constexpr BattleRules EmptyRules;
}

// The enemy manager receives *this before m_Rules is set, because members are initialised in the
// order of their declaration. Its constructor must therefore not read the battle's rules.
BattleModeBase::BattleModeBase()
    : m_BattleEnemyManager(std::make_unique<BattleEnemyManagerBase>(*this)), m_Rules(EmptyRules)
{}

BattleModeBase::BattleModeBase(BattleModeEnum battleMode)
    : m_BattleEnemyManager(std::make_unique<BattleEnemyManagerBase>(*this)), m_Rules(BattleRules::Of(battleMode))
{}

void BattleModeBase::Init()
{
    // The flag starts as true, so a battle counts as finished until Init runs.
    m_IsEnded = false;
    m_UI.Init(m_Scope);
    m_TimeStop.Init(m_Scope);
    m_Scope.On<BattleStopTimeCountRequestEventArgs>(
        [this](const auto& event) { m_Timer.StopTimeCount(event.StopDuration); });
    if (Extras().HasDamageBanners) m_Report.Init(m_Scope);
    m_Scope.On<BattleRoleAllDeadResponseEventArgs>([this] { OnRoleAllDead(); });
    m_Scope.On<BattleRoleChangeMainResponseEventArgs>([this] {
        The<BattleManager>().SetMainRoleBTreeValue();
        m_Scene.CameraFollowMainRole();
    });
    m_Scope.On<BattleRoleDeadResponseEventArgs>([this](const auto& dead) {
        ++m_DeadHeroes;
        // Adds 1 or 0. WhyLost later compares this number with m_DeadHeroes.
        m_DeadInDanger += dead.DiedInWarningArea;
        if (Extras().Recruits == ModeExtras::Spawns::No) return;
        // Shows the player which hero died, because this can happen off screen.
        if (!m_BattleRoleGroup.GetAllAliveRoles().empty()) TipManger::RoleDown(dead.RoleId);
    });
    m_Scope.On<CameraFollowBossEventArgs>([this](const auto& event) {
        if (event.Boss) m_Scene.CameraFollow(event.Boss.Get());
    });
}

void BattleModeBase::InitLogic()
{
    // Starts without heroes and enemies, which is enough for tests that add their own fighters.
    // PlaceTeam and BeginPart later initialise both again with real data.
    m_BattleRoleGroup.Init({});
    m_BattleEnemyManager->Init();
}

void BattleModeBase::MakePhases()
{
    m_Phases.emplace(*this, m_Scope);
    // An error that reaches the phases ends in the same event that AbortToLobby fires.
    m_Phases->SetRecovery([](const std::string& message) { Fire(BattleAborted{message}); });
}

void BattleModeBase::EndPart()
{
    // Ends m_FightScope too, so the handlers of this part are gone before its enemies are cleared
    // and ClearBattleEvent is fired.
    m_PartScope.End();
    m_BattleEnemyManager->NotifyKillEnemyCount();
    m_BattleEnemyManager->Clear();
    Fire(ClearBattleEvent{});
}

void BattleModeBase::BeginPart(const SaveBaseConfigInfo& commonInfo, EnemyPlan enemies)
{
    // Also runs before the first part, when there is nothing to end yet.
    EndPart();
    m_PartScope.Begin();
    // Must follow m_PartScope, in which it is nested.
    m_FightScope.Begin();
    m_CommonInfo = commonInfo;
    m_Scene.Init(m_CommonInfo);
    m_Scene.StageTriggerConfig();
    m_Scene.SceneModelConfig();
    m_Scene.SetStyleScenesSetting();
    // The numbers are read from `enemies` here because std::move below gives the plan away. The
    // display comes after this line, since it shows what the verdict has just counted.
    m_Verdict.Begin(enemies.TargetEnemyNumber(), enemies.Boss > 0);
    m_UI.SetTargetEnemyNumber(m_Verdict.RemainingEnemies());
    m_UI.UpdateLeftEnemyNumber(m_Verdict.RemainingEnemies());
    m_BattleEnemyManager->Init(std::move(enemies));
    // Air drops and recruits use m_FightScope, so they stop with the result and not only at the
    // end of the part.
    if (Extras().AirDrops != ModeExtras::Spawns::No) m_AirDrops.Init(m_FightScope, m_CommonInfo.airDropPointNameList);
    if (Extras().Recruits != ModeExtras::Spawns::No)
        m_RoleCompose.Init(m_FightScope, m_CommonInfo.airDropPointNameList);
    m_FightScope.On<BattleBossShowRequestEventArgs>([this](const auto& request) { OnBossShow(request); });
}

const engine::SceneObject* BattleModeBase::FindRandomPoint(const Texts& names)
{
    return names.empty() ? nullptr : The<engine::World>().Find(The<engine::Random>().OneOf(names));
}

Vec3 BattleModeBase::ChooseStart()
{
    const engine::SceneObject* start = FindRandomPoint(m_CommonInfo.playerBornPosNameList);
    // The code below dereferences `start`, so it relies on Fail not returning.
    if (!start) engine::Fail("当前场景中找不到{0}!", "playerBornPosNameList");
    m_Scene.SetLookAtPoint(start->Position());
    return start->Position();
}

void BattleModeBase::PlaceTeam(LoadGate& gate, BattleRoleGroupBase::RoleInfos team)
{
    const Vec3 position = ChooseStart();
    std::vector<Vec3> positions = BattleRoleGroupBase::GetInitRoleResetPointOffsetList(int(team.size()));
    // The list holds offsets from the start point; adding the start makes them positions in the
    // world.
    for (Vec3& heroPosition : positions) heroPosition += position;
    PlaceTeam(gate, std::move(team), positions, RoleCreateType::Normal);
}

void BattleModeBase::PlaceTeam(LoadGate& gate, BattleRoleGroupBase::RoleInfos team,
                               const std::vector<Vec3>& positions, int createType)
{
    if (Extras().Recruits != ModeExtras::Spawns::No) {
        // Must come before the team is moved into m_BattleRoleGroup below.
        m_RoleCompose.InitRoleComposeInfos(team);
        m_RoleCompose.Preload(gate);
    }
    // Reads the plan that BeginPart gave to the enemy manager, so BeginPart must run before
    // PlaceTeam.
    for (const Wave& wave : m_BattleEnemyManager->Plan().Waves) {
        if (wave.AirDropStrategy > 0 && Extras().AirDrops != ModeExtras::Spawns::No)
            m_AirDrops.Preload(gate, wave.AirDropStrategy);
    }
    m_BattleRoleGroup.Init(std::move(team), m_Rules.Team);
    const auto& heroes = m_BattleRoleGroup.InitRoleList();
    // The shorter list sets the limit: with four heroes and three positions, the fourth hero is
    // not created.
    for (size_t i = 0; i < std::min(heroes.size(), positions.size()); ++i) {
        gate.Await(Format("hero {0}", heroes[i]->RoleId),
                   m_BattleRoleGroup.CreateRole(heroes[i], positions[i], createType, 0));
    }
}

void BattleModeBase::PreloadMonsters(LoadGate& gate, const std::set<int>& monsterIds)
{
    std::set<std::string> models;
    std::vector<int> all(monsterIds.begin(), monsterIds.end());
    for (size_t i = 0; i < all.size(); ++i) { // `all` grows by monsters that these monsters spawn
        // A copy and an index are used because push_back can move the elements of `all`. The loop
        // ends only if no monster spawns itself, directly or through others, since ids are
        // appended without a check for duplicates.
        const int id = all[i];
        for (const int other : SpawnedBy(id)) all.push_back(other);
        const DRMonsterBase* row = engine::Rows<DRMonsterBase>().Find(id);
        // A missing table row is not reported here, but when the monster's wave spawns.
        if (!row || !models.insert(row->AssetName).second) continue;
        // Monsters that share an asset name reach this line once, because `models` rejects the
        // repeated name.
        m_Models.push_back(The<engine::Assets>().Load<engine::Template>(AssetUtility::GetEnemyAsset(row->AssetName)));
        gate.Await(row->AssetName, m_Models.back());
        if (row->MonsterType == EnemyType::NORMAL || row->MonsterType == EnemyType::SPECIAL)
            gate.Await(row->AssetName + "'s clips", The<AnimGPUComponent>().LoadAnimData(row->AssetName));
    }
}

// ---- Enemies

void BattleModeBase::OnLoaded() { m_BattleEnemyManager->ActivationEnemyAll(); }

// A plan with neither target enemies nor a boss skips BeginFight, so kills do not decide such a
// battle.
void BattleModeBase::StartFight()
{
    m_BattleEnemyManager->StartCreateEnemyByFightTime();
    const EnemyPlan& enemies = m_BattleEnemyManager->Plan();
    // From now on, deaths can decide the battle.
    if (enemies.TargetEnemyNumber() > 0 || enemies.Boss > 0) ApplyVerdict(m_Verdict.BeginFight());
}

void BattleModeBase::OnWave(const Wave& wave)
{
    if (wave.BornPoints > 0 && Extras().HasRushWarning) m_UI.CorpesWaveAnimation();
    if (wave.AirDropStrategy > 0 && Extras().AirDrops != ModeExtras::Spawns::No)
        m_AirDrops.StartCreateAirDrop(wave.AirDropStrategy);
    // Only the mode ByWaves starts recruits here; with other values the wave's number is ignored.
    if (wave.ComposeStrategy > 0 && Extras().Recruits == ModeExtras::Spawns::ByWaves)
        m_RoleCompose.StartCreateRoleCompose(wave.ComposeStrategy);
}

void BattleModeBase::CountMissingEnemy(const std::string& reason)
{
    Log(engine::Level::Error, "stage {0}: an enemy cannot spawn and is not counted: {1}", m_StageConfig.StageId,
        reason);
    // The missing enemy may have been the last one the battle waited for, so the verdict's answer
    // must be applied as after a kill.
    ApplyVerdict(m_Verdict.CountMissingEnemy());
}

// Continues the battle if it waits for the death of enemies that do not exist and will never spawn.
void BattleModeBase::SkipMissingEnemies(float elapsed)
{
    constexpr float MaxWait = 2; // seconds to wait for enemies; a boss spawns 0.5 seconds after its warning
    // A team without living heroes that is not lost is waiting for a revival; the time is not
    // counted meanwhile.
    const bool isReviving = m_BattleRoleGroup.GetAllAliveRoles().empty() && !m_BattleRoleGroup.IsLost();
    const bool hasNoEnemies = m_Verdict.IsWaiting() && !m_BattleEnemyManager->HasEnemiesLeft() && !isReviving;
    // The wait must be unbroken: if an enemy appears after 1.5 seconds, the count returns to 0 and
    // the full 2 seconds start again.
    m_TimeWithoutEnemies = hasNoEnemies ? m_TimeWithoutEnemies + elapsed : 0;
    if (m_TimeWithoutEnemies < MaxWait) return;
    // Gives the wave that starts below its own 2 seconds.
    m_TimeWithoutEnemies = 0;
    Log(engine::Level::Error, "stage {0}: {1} enemies missing, continuing without them", m_StageConfig.StageId,
        m_Verdict.RemainingEnemies());
    // When no further wave can start, the verdict decides how the battle goes on.
    if (!m_BattleEnemyManager->StartNextWave()) ApplyVerdict(m_Verdict.OnNoEnemiesLeft());
}

void BattleModeBase::ApplyVerdict(Verdict::Next next)
{
    // Kills that are counted after the result change neither the display nor the result.
    if (IsBattleFinish()) return;
    m_UI.UpdateLeftEnemyNumber(m_Verdict.RemainingEnemies());
    switch (next) {
    case Verdict::Next::GoOn: break;
    case Verdict::Next::CallBoss: CallBoss(); break;
    case Verdict::Next::Win: OnAllEnemiesDead(); break;
    case Verdict::Next::NoEnemies: AbortToLobby(engine::Text("text_battle_noenemies")); break;
    }
}

void BattleModeBase::DropReward(const BattleEnemyDeadResponseEventArgs& event)
{
    const bool hasChests = Extras().Rewards == ModeExtras::Loot::WithChests;
    // Only the mode WithChests passes on the real type of death; FromEnemies replaces it with
    // LeavesItems.
    if (hasChests || Extras().Rewards == ModeExtras::Loot::FromEnemies)
        m_Rewards.OnBattleRewardDropRequest(event.MonsterId, event.Position,
                                            hasChests ? event.Type : DeathType::LeavesItems);
    // Modes with items AtPoints get none from enemies, and after the result no enemy drops one.
    if (Extras().BattleItems != ModeExtras::Items::AtPoints && !IsBattleFinish())
        m_BattleItems.OnDropBattleItemRequest(event.MonsterId, event.Position);
}

void BattleModeBase::ShowEnemyArrows(bool areOrdinaryShown, bool areElitesShown)
{
    const auto show = [this](GuideTypeEnum type, bool isShown, std::initializer_list<EnemyType> enemies) {
        // A hidden group still fires its event, with an empty list, so that the display learns
        // that it has no arrows.
        Fire(BattleShowGuidePointEventArgs{type,
                                           isShown ? m_BattleEnemyManager->GetEnemyPoints(enemies) : GuidePoints()});
    };
    show(GuideTypeEnum::LittleMonster, areOrdinaryShown, {EnemyType::NORMAL, EnemyType::SPECIAL});
    // Mirrors (OTHER) never walk to the heroes, so arrows point at them too.
    show(GuideTypeEnum::EliteMonster, areElitesShown, {EnemyType::ELITE, EnemyType::OTHER});
    show(GuideTypeEnum::BossMonster, true, {EnemyType::BOSS});
}

// Shows the boss at once, without a cutscene.
void BattleModeBase::OnBossShow(const BattleBossShowRequestEventArgs& request)
{
    // A change of state needs both events, CONTINUATIONANI first. A request of another type
    // without a boss does nothing.
    if (request.ExhibitType == BossExhibitEnum::CHANGESTATE) {
        Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::CONTINUATIONANI, BattleMode()});
        Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::CHANGESTATE, BattleMode()});
    } else if (request.boss) {
        BossEnter_NoTimeLine(*request.boss);
    }
}

void BattleModeBase::TurnToHeroes(engine::SceneObject& boss) const
{
    // Height is removed so that the boss does not tilt. Within 0.1 of the team the offset gives no
    // useful direction, and the boss keeps the one it has.
    const Vec3 offset = (The<BattleManager>().TeamPosition() - boss.Position()).Horizontal();
    if (Length(offset) > 0.1f) boss.SetForward(offset);
}

void BattleModeBase::BossEnter_NoTimeLine(SkillEnemy& boss)
{
    // The boss turns before it becomes visible, so the player does not see it jump round.
    TurnToHeroes(boss.Object());
    boss.ShowRenderer(true);
    boss.EnemyToBeBorn();
    Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::ENTER, BattleMode()});
}

// ---- End of the battle

UIFormId BattleModeBase::PauseFormId() const { return UIFormId::PauseForm; }

void BattleModeBase::End()
{
    // Set first, so that code running during the shutdown sees a finished battle and AbortToLobby
    // does nothing.
    m_IsEnded = true;
    m_Scope.End();
    TipManger::EndTips();
    m_BattleEnemyManager->NotifyKillEnemyCount(); // reports the kills if the player leaves before the result
}

bool BattleModeBase::BattleFinish(BattleFinishResultEnum finishResult)
{
    // On the test stage neither a victory nor a defeat ends the battle, only giving up.
    const bool isEndless = m_Rules.HasTestStage && m_StageConfig.StageId == The<Test::TestComponent>().TEST_STAGE_ID;
    if (isEndless && finishResult != BattleFinishResultEnum::GIVE_UP) return false;
    // The verdict accepts the result before anything is shut down; if it refuses, the battle stays
    // untouched.
    if (!m_Verdict.Finish(finishResult)) return false;
    m_FightScope.End();
    m_BattleEnemyManager->NotifyKillEnemyCount();
    m_BattleEnemyManager->StopAcceptingEnemies();
    // A revival that is still pending must not bring a hero back after the result.
    m_BattleRoleGroup.EndRevivals();
    if (IsWon()) {
        m_BattleEnemyManager->ClearAllActiveEnemy();
        m_RoleCompose.ClearAllEntity(); // waiting recruits would duplicate heroes in the last picture
    }
    TipManger::EndTips();
    // Runs after the cleanup, so overrides find the fight's handlers ended and, after a victory,
    // the field cleared.
    OnDecided();
    if (finishResult != BattleFinishResultEnum::GIVE_UP) PauseForm::CloseIfOpen();
    return true;
}

void BattleModeBase::CheckDefeat()
{
    if (m_BattleRoleGroup.IsLost()) OnRoleAllDead();
}

std::string BattleModeBase::WhyLost() const
{
    if (BattleFinishResult() == BattleFinishResultEnum::TIME_OVER) return engine::Text("text_defeat_time");
    // Danger areas must have killed more than half of the dead: 3 of 4 gives 6 > 4, but 2 of 4
    // gives 4 > 4, which is false. Without deaths 0 > 0 is false too.
    const bool isByDanger = 2 * m_DeadInDanger > m_DeadHeroes, hasWalked = m_WalkingShare > 0.25f;
    // Danger areas take precedence over walking, so a team that did both wrong is told about the
    // areas.
    return engine::Text(isByDanger ? "text_defeat_red" : hasWalked ? m_Rules.WalkingDefeatKey : "text_defeat_still");
}

void BattleModeBase::UpdateWalkingShare()
{
    // A running average without a stored history: each step moves the share by 1/300 of its
    // distance to 1 or 0. A leader who walks from the start passes the limit of 0.25 in WhyLost
    // after 87 steps. Without a leader the share stays unchanged.
    constexpr float AveragingSteps = 5 * 60; // steps
    if (const RoleBase* leader = m_BattleRoleGroup.GetMainRole())
        m_WalkingShare += (float(leader->IsMoving()) - m_WalkingShare) / AveragingSteps;
}

std::string BattleModeBase::HowClose() const
{
    const int remaining = m_Verdict.RemainingEnemies();
    // With 3 enemies remaining and 17 killed, the text receives 3 and 20.
    return remaining > 0 ? engine::Text("text_defeat_left", remaining, remaining + m_Verdict.KillCount()) : "";
}

std::shared_ptr<FinishedBattle> BattleModeBase::PayRewards()
{
    // The stored result keeps a second call from paying again. The battle must be decided before
    // the first call, because its result is fixed here.
    if (!m_PaidBattle)
        m_PaidBattle = std::make_shared<FinishedBattle>(SettleBattle(BattleFinishResult(), m_StageConfig));
    return m_PaidBattle;
}

void BattleModeBase::AbortToLobby(const std::string& reason)
{
    // A battle that is already decided keeps its result and does not return to the lobby this way.
    if (m_IsEnded || m_Verdict.IsOver()) return;
    // Goes to the verdict directly, not through BattleFinish: the exception for the test stage
    // does not apply, and OnDecided is not called.
    m_Verdict.Finish(BattleFinishResultEnum::MISSION_FAILURE);
    Log(engine::Level::Warning, "battle aborted, returning to the lobby: {0}", reason);
    Fire(BattleAborted{reason});
}

}
