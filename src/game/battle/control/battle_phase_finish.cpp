#include "engine/app/entity.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/draw/renderer.h"
#include "engine/motion/tween.h"
#include "engine/trees/tree.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/control/victory_positions.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/parachute.h"
#include "game/core/enums/buffs.h"
#include "game/core/input_manager.h"
#include "game/core/sounds.h"
#include "game/scene/vcam.h"

#include <algorithm>

// The last picture of a battle, which stays visible behind the finish form: winners face the camera, dead heroes lie
// among the zombies.
namespace game {

void BattlePhaseFinish::OnEnter()
{
    Owner().PayRewards();
    The<BattleManager>().PlayBgMusic(false);
    Owner().BattleEnemyManager().StopAcceptingEnemies();
    Owner().UI().ShowBattleForm(false);
    HideRings();
    // The finish form pauses the game, so signs above taunted enemies would never disappear.
    for (Enemy* enemy : Owner().BattleEnemyManager().GetAllEnemy()) enemy->Buffs().RemoveBuff(BuffType::TAUNT);
    if (Owner().BattleFinishResult() == BattleFinishResultEnum::GIVE_UP) return OpenFinishForm();
    if (Owner().Rules().MutesAfterResult) {
        StartSolo("UISound", 0);
        m_Scope.AtEnd([] { StopSolo("UISound", 1); }); // restores all sounds even if the player leaves early
    }
    if (!Owner().GetFinishCamera().DoesMove) return Finish();
    m_Scope.Run([this] { return ZoomCamera(); });
}

static void GlideTo(engine::SceneObject& target)
{
    if (auto* lookAtPoint = The<engine::World>().First<LookatPoint>()) lookAtPoint->GlideTo(target);
}

static void GlideToLeader()
{
    if (const RoleBase* leader = The<BattleManager>().GetMainRole()) GlideTo(leader->Object());
}

Routine BattlePhaseFinish::GatherWinners()
{
    constexpr float Time = 0.4f, Slowest = 3;          // seconds of a hero's run; minimum metres per second
    constexpr double EarliestPose = 1, LatestPose = 2; // heroes pose this many real seconds after they start to run
    while (Owner().BattleRoleGroup().HasPendingRoles()) co_await NextStep{}; // merged heroes, for example
    Roles heroes = Owner().BattleRoleGroup().GetAllAliveRoles();
    for (RoleBase* hero : heroes) hero->EnableNavMeshAgent(true); // a revived hero has just landed
    std::erase_if(heroes, [](RoleBase* hero) {
        if (hero->NavMeshAgent().IsOnMesh()) return false;
        hero->SetActivate(false); // heroes beside the gun cannot walk: they stay where they are
        hero->PlayIdle();
        return true;
    });
    std::stable_partition(heroes.begin(), heroes.end(), [](const RoleBase* hero) { return hero->IsMainRole; });
    const std::vector<Vec3> positions = FindVictoryPositions(heroes);
    std::vector<std::pair<Ref<RoleBase>, Vec3>> running;
    for (size_t i = 0; i < heroes.size(); ++i) {
        const float distance = Distance(heroes[i]->Object().Position(), positions[i]);
        heroes[i]->MoveToDestination(positions[i], std::max(distance / Time, Slowest));
        running.emplace_back(heroes[i], positions[i]);
    }
    const auto& clock = The<engine::Clock>();
    const double start = clock.RealTime();
    const auto hasPassed = [&](double seconds) { return clock.RealTime() - start >= seconds; };
    while (!hasPassed(EarliestPose) || (!running.empty() && !hasPassed(LatestPose))) {
        std::erase_if(running, [](const auto& item) {
            constexpr float Near = 0.2f; // a hero stops this many metres before his position
            const auto& [hero, position] = item;
            if (hero && Distance(hero->Object().Position().Horizontal(), position.Horizontal()) > Near) return false;
            if (hero) {
                hero->NavMeshAgent().Stop();
                hero->PlayIdle();
            }
            return true;
        });
        co_await NextStep{};
    }
    for (const auto& [hero, position] : running) {
        if (hero) hero->NavMeshAgent().Stop();
    }
    TurnWinners(true);
}

Routine BattlePhaseFinish::ZoomCamera()
{
    constexpr float ZoomIn = 5, ZoomOut = -18;
    The<engine::Clock>().SetSpeed(1);
    co_await RealSeconds{0.01f};
    Scope slowMotion(m_Scope);
    The<engine::Clock>().Slow(slowMotion, 0.5f);
    Owner().Scene().ZoomCamera(m_Scope, 1, ZoomIn, engine::Ease::OutCubic);
    if (const auto lookAtZ = Owner().GetFinishCamera().LookAtZ) Owner().Scene().SetLookAtZ(*lookAtZ);
    PushZombiesBack();
    const bool isWon = Owner().BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS;
    if (isWon) Owner().RoleCompose().ClearAllEntity(); // waiting recruits would duplicate heroes on screen
    const Ref<engine::SceneObject> boss = isWon ? Owner().GetFinishCamera().Boss : nullptr;
    if (boss) GlideTo(*boss);
    if (isWon) m_Scope.Run([this] { return GatherWinners(); });
    co_await RealSeconds{1};
    if (isWon && !boss && !Owner().GetFinishCamera().LookAtZ) GlideToLeader();
    Owner().Scene().ZoomCamera(m_Scope, 1, ZoomOut, engine::Ease::OutCubic);
    co_await RealSeconds{Owner().GetFinishCamera().SlowSeconds - 1};
    slowMotion.End();
    const float rest = Owner().GetFinishCamera().NormalSeconds;
    const float first = std::min(rest, 1.2f); // after 1.2 s, dead heroes lie on the ground, but do not fade yet
    co_await RealSeconds{first};
    if (boss) GlideToLeader();
    CopyDeadHeroes();
    co_await RealSeconds{rest - first};
    Finish();
}

std::vector<engine::SceneObject*> BattlePhaseFinish::DeadHeroes() const
{
    if (Owner().BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS) return {};
    auto heroes = The<engine::World>().AllTagged("Player");
    std::erase_if(heroes, [](const engine::SceneObject* object) {
        const auto* hero = object->Get<RoleBase>();
        return !hero || !hero->IsDeaded();
    });
    return heroes;
}

void BattlePhaseFinish::CopyDeadHeroes()
{
    for (engine::SceneObject* hero : DeadHeroes()) {
        hero->ForEachInChildren<engine::SkinnedRenderer>([&](engine::SkinnedRenderer& skin) {
            engine::MeshRef pose = skin.Snapshot(); // copy of the hero's mesh in its current pose, in world space
            if (!pose) return;
            auto& copy = The<engine::World>().Make("Fallen");
            auto& renderer = copy.Add<engine::MeshRenderer>();
            renderer.SetMesh(std::move(pose));
            renderer.SetSharedMaterial(engine::Material::Make("Foremost"));
            m_Scope.AtEnd([still = Ref<engine::SceneObject>(&copy)] {
                if (still) still->Destroy();
            });
        });
    }
}

void BattlePhaseFinish::PushZombiesBack()
{
    const auto heroes = DeadHeroes();
    if (heroes.empty()) return;
    Vec3 middle;
    for (const engine::SceneObject* hero : heroes) middle += hero->Position() / float(heroes.size());
    // Zombies move away from dead heroes: distances of 0 to MaxDistance become MinDistance to MaxDistance.
    constexpr float MinDistance = 2.2f, MaxDistance = 5;
    for (Enemy* enemy : Owner().BattleEnemyManager().GetAllEnemy()) {
        const Vec3 offset = (enemy->Object().Position() - middle).Horizontal();
        const float far = engine::Length(offset);
        if (far > MaxDistance || enemy->IsDead()) continue;
        if (auto* tree = enemy->Object().Get<engine::Tree>()) tree->Pause();
        engine::MoveTo(m_Scope, enemy->Object(),
                       middle + engine::Normalize(offset) * (MinDistance + far * (1 - MinDistance / MaxDistance)),
                       0.8f);
        // Gives the zombies different speeds and animations, so that they do not move alike.
        enemy->Body().SetSpeed(The<engine::VisualRandom>().Float(0.5f, 1.3f));
        if (enemy->IsOrdinaryZombie() && The<engine::VisualRandom>().Int(0, 3) == 0)
            enemy->Body().Play("ZB001_Walk_4", 0.2f);
    }
}

void BattlePhaseFinish::Finish()
{
    StopSolo("UISound", 1);
    The<InputManager>().DisableInput();
    TurnWinners(false); // turns the heroes to the camera again, because it has moved
    const int group = Owner().StageConfig().EndPlotGroupID;
    if (Owner().BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS && group != 0)
        Owner().UI().ShowPlotGroup(m_Scope, group, [this] { OpenFinishForm(); });
    else
        OpenFinishForm();
}

// The finish form pauses the game: falling and collapsing parachutes would stay in the air.
static void HideParachutes()
{
    auto& entities = The<engine::Entities>();
    for (engine::Entity* entity : entities.InGroup(Parachute::Kind.Group)) {
        if (dynamic_cast<Parachute*>(entity)) entities.Hide(*entity);
    }
}

void BattlePhaseFinish::OpenFinishForm()
{
    HideParachutes();
    Owner().UI().OpenFinishForm(Owner().PayRewards());
}

}
