#include "engine/app/entity.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/motion/tween.h"
#include "engine/trees/tree.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/control/last_picture.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/enums/buffs.h"
#include "game/core/input_manager.h"
#include "game/core/sounds.h"

#include <algorithm>
#include <numeric>

// The last picture of a battle, which stays visible behind the finish form: winners face the camera, dead heroes lie
// among the zombies.
namespace game {

void BattlePhaseFinish::OnEnter()
{
    Owner().PayRewards();
    The<BattleManager>().PlayBgMusic(false);
    Owner().UI().ShowBattleForm(false);
    HideRings();
    // The finish form pauses the game, so signs above taunted enemies would never disappear.
    for (Enemy* enemy : Owner().BattleEnemyManager().GetAllEnemy()) enemy->Buffs().RemoveBuff(BuffType::TAUNT);
    if (Owner().BattleFinishResult() == BattleFinishResultEnum::GIVE_UP) return OpenFinishForm();
    if (Owner().Rules().MutesAfterResult) {
        StartSolo("UISound", 0);
        m_Scope.AtEnd([] { StopSolo("UISound", 1); }); // restores all sounds even if the player leaves early
    }
    m_Scope.On<FinishPageArranged>([this](const FinishPageArranged& page) { ShowHeroes(page); });
    if (!Owner().GetFinishCamera().DoesMove) {
        // The page pauses the game at once: dying enemies would stand there, and their skills would not end.
        for (const char* group : {"Enemy", "Skill"}) {
            for (engine::Entity* entity : The<engine::Entities>().InGroup(group))
                The<engine::Entities>().Hide(*entity);
        }
        return Finish();
    }
    m_Scope.Run([this] { return ZoomCamera(); });
}

static Vec3 Middle(const std::vector<Vec3>& positions)
{
    return std::accumulate(positions.begin(), positions.end(), Vec3()) / float(positions.size());
}

Routine BattlePhaseBase::GatherWinners(float cameraDelay, std::optional<Vec3> goal)
{
    constexpr float Time = 0.4f, Slowest = 3;          // seconds of a hero's run; minimum metres per second
    constexpr double EarliestPose = 1, LatestPose = 2; // heroes pose this many real seconds after they start to run
    while (Owner().BattleRoleGroup().HasPendingRoles()) co_await NextStep{}; // merged heroes, for example
    HideRings();
    Roles heroes = Owner().BattleRoleGroup().GetAllAliveRoles();
    if (heroes.empty()) co_return;                                // the last hero died together with the last enemy
    for (RoleBase* hero : heroes) hero->EnableNavMeshAgent(true); // a revived hero has just landed
    std::stable_partition(heroes.begin(), heroes.end(), [](const RoleBase* hero) { return hero->IsMainRole; });
    const std::vector<Vec3> positions =
        FindVictoryPositions(heroes, goal.value_or(heroes.front()->Object().Position()));
    const auto look = [this, middle = Middle(positions)] {
        GlideTo(m_Scope, middle);
        HideForeground(m_Scope, 4.6f); // after ZoomCamera, the heroes are 6 metres away
    };
    m_Scope.After(cameraDelay, look, engine::Time::Real);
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
        if (!hero) continue;
        hero->NavMeshAgent().Warp(position); // his path is blocked or too long
        hero->NavMeshAgent().Stop();
    }
    TurnWinners(true);
}

Routine BattlePhaseFinish::ZoomCamera()
{
    constexpr float ZoomIn = 5, ZoomOut = -18;
    const FinishCamera camera = Owner().GetFinishCamera();
    The<engine::Clock>().SetSpeed(1);
    co_await RealSeconds{0.01f};
    Scope slowMotion(m_Scope);
    The<engine::Clock>().Slow(slowMotion, 0.5f);
    Owner().Scene().ZoomCamera(m_Scope, 1, ZoomIn, engine::Ease::OutCubic);
    if (Owner().IsWon()) {
        const float delay = camera.Boss ? camera.SlowSeconds : 0;
        if (camera.Boss) GlideTo(m_Scope, camera.Boss->Position());
        m_Scope.Run([this, delay] { return GatherWinners(delay); });
    } else if (camera.LookAtZ) {
        Owner().Scene().SetLookAtZ(*camera.LookAtZ);
    } else {
        PushZombiesBack();
    }
    co_await RealSeconds{1};
    Owner().Scene().ZoomCamera(m_Scope, 1, ZoomOut, engine::Ease::OutCubic);
    co_await RealSeconds{camera.SlowSeconds - 1};
    slowMotion.End();
    co_await RealSeconds{camera.NormalSeconds};
    Finish();
}

// Returns the middles of all bodies in the last picture: the winners, or after a defeat all heroes beside the leader,
// dead or alive.
std::vector<Vec3> BattlePhaseFinish::ShownHeroes() const
{
    constexpr float MiddleHeight = 1.05f, MaxDistance = 2.5f; // metres above the ground; metres from the leader
    std::vector<Vec3> heroes;
    for (const RoleBase* hero : Owner().BattleRoleGroup().GetAllAliveRoles())
        heroes.push_back(hero->Object().Position() + engine::Up * MiddleHeight);
    if (Owner().IsWon() && !heroes.empty()) return heroes;
    for (const engine::SceneObject* object : The<engine::World>().AllTagged("Player")) {
        const auto* hero = object->Get<RoleBase>();
        if (!hero || !hero->IsDead()) continue;
        if (const auto* spine = hero->GetRoleAngleGameObj().Find("Bip001 Spine1"))
            heroes.push_back(spine->Position());
    }
    std::erase_if(heroes, [leader = Owner().Scene().LookAtPosition()](Vec3 hero) {
        return Distance(hero.Horizontal(), leader.Horizontal()) > MaxDistance;
    });
    return heroes;
}

// Shows the heroes in the free part of the finish form.
void BattlePhaseFinish::ShowHeroes(const FinishPageArranged& page)
{
    // Shares of the distance. Higher ones would also hide the ground at the window's lower edge.
    constexpr float BeforeWinners = 0.75f, BeforeDead = 0.68f;
    const std::vector<Vec3> heroes = ShownHeroes();
    if (heroes.empty() || Owner().GetFinishCamera().LookAtZ) return;
    const float radius = Owner().IsWon() ? 0.78f : 1; // metres from a hero's middle to his hat, weapons or feet
    const float distance = ShowBetween(m_Scope, heroes, radius, page.LowerLeft, page.UpperRight);
    HideForeground(m_Scope, distance * (Owner().IsWon() ? BeforeWinners : BeforeDead));
    if (!Owner().IsWon()) HideZombiesInFrontOf(Middle(heroes));
}

// Without this, HideForeground would hide only their heads.
void BattlePhaseFinish::HideZombiesInFrontOf(Vec3 position)
{
    constexpr float MinDistance = 0.5f; // metres towards the camera
    const auto* camera = engine::Camera::Main();
    if (!camera) return;
    const Vec3 ahead = engine::Normalize(camera->Object().Forward().Horizontal());
    auto& entities = The<engine::Entities>();
    for (engine::Entity* enemy : entities.InGroup("Enemy")) { // also those that are dying
        if (Dot(position - enemy->Object().Position(), ahead) > MinDistance) entities.Hide(*enemy);
    }
}

void BattlePhaseFinish::PushZombiesBack()
{
    const std::vector<Vec3> heroes = ShownHeroes();
    if (heroes.empty()) return;
    const Vec3 middle = Middle(heroes).Horizontal();
    // Zombies move away from the heroes: distances of 0 to MaxDistance become MinDistance to MaxDistance.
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
    if (Owner().IsWon() && group != 0)
        Owner().UI().ShowPlotGroup(m_Scope, group, [this] { OpenFinishForm(); });
    else
        OpenFinishForm();
}

void BattlePhaseFinish::OpenFinishForm() { Owner().UI().OpenFinishForm(Owner().PayRewards()); }

}
