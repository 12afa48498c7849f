/*
 * Decides where the leader should go and moves the joystick there with simulated touches. The
 * functions that return a direction only read the battle, and zero tells Steer to let go of the
 * stick. Steer alone feeds input, and it relies on being called again in the next frame to finish
 * a new touch.
 */
#include "game/dev/steer.h"

#include "engine/input/input.h"
#include "engine/world/navigation.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/residue.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_runaway.h"
#include "game/battle/control/battle_mode_story.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/input_manager.h"
#include "game/data/config/game_config.h"

#include <algorithm>

namespace game {

using engine::Vec2;

void Steer(Vec2 direction)
{
    using EventType = engine::InputEvent::Type;
    constexpr Vec2 middle{360, 300};
    auto& input = The<engine::Input>();
    const bool isHeld = The<InputManager>().Stick().IsHeld();
    if (direction == Vec2{}) {
        if (isHeld) input.Feed({.Kind = EventType::TouchUp, .Position = middle});
        return;
    }
    if (!isHeld) { // touch again: the stick ignores touches from before the fight
        // A finger that is down without holding the stick is lifted first. The return leaves the
        // new touch to the next call, so taking hold again needs two calls.
        if (input.IsPointerHeld()) return input.Feed({.Kind = EventType::TouchUp, .Position = middle});
        input.Feed({.Kind = EventType::TouchDown, .Position = middle});
    }
    // The finger moves 100 units from the middle for a direction of length 1: {0, 1} puts it at
    // {360, 400}. After a new touch this follows in the same call.
    input.Feed({.Kind = EventType::TouchMove, .Position = middle + direction * 100});
}

Vec2 DirectionTo(Vec3 position)
{
    constexpr float ArrivalDistance = 0.3f;
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader) return {};
    // Height is removed here and from the corners, so a slope does not count as distance still to
    // go.
    const Vec3 leaderPosition = leader->Object().Position().Horizontal();
    std::vector<Vec3> corners;
    The<engine::Navigation>().FindPath(leaderPosition, position, corners);
    for (const Vec3& corner : corners) {
        const Vec3 direction = corner.Horizontal() - leaderPosition;
        // Corners within 0.3 m count as reached, which also passes over the leader's own position
        // at the start of a path. The first corner farther away sets the direction.
        if (Length(direction) > ArrivalDistance) return Normalize(Vec2{direction.X, direction.Z});
    }
    return {};
}

Vec2 StoryDirection()
{
    constexpr float Reach = 4.5f; // metres: maximum distance at which heroes can shoot
    auto* story = dynamic_cast<BattleModeStory*>(&The<BattleManager>().Battle());
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!story || !leader || story->IsBattleFinish()) return {};
    // A missing gear comes before enemies, and only the first one is a goal.
    if (!story->MissingGears().empty()) return DirectionTo(story->MissingGears().front().Position);
    const auto enemies = story->BattleEnemyManager().GetEnemyPoints({EnemyType::NORMAL, EnemyType::ELITE});
    if (story->StoryMode() == BattleModeStory::SearchPart || enemies.empty()) return {};
    // Only the first enemy point is considered. From 4.5 m on the leader stands still, so that the
    // heroes can shoot.
    return Distance(enemies.front().Position, leader->Object().Position()) > Reach
               ? DirectionTo(enemies.front().Position)
               : Vec2();
}

Vec2 DirectionOutOfDanger()
{
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader) return {};
    // Also checks points around a position, to keep away from the edges of red warning areas.
    static constexpr Vec3 Body[] = {{}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    const auto isDangerous = [](Vec3 position) {
        const auto all = The<engine::Entities>().InGroup("Skill");
        return std::any_of(all.begin(), all.end(), [position](const engine::Entity* entity) {
            // Residue is tested at the exact point, a warning area also at four points 0.3 m
            // around it.
            if (const auto* pool = dynamic_cast<const ResidueBase*>(entity)) return pool->HurtsHeroes(position);
            const auto* red = dynamic_cast<const ShowSkillRange*>(entity);
            return red && std::any_of(std::begin(Body), std::end(Body),
                                      [&](Vec3 part) { return red->Covers(position + part * 0.3f); });
        });
    };
    const Vec3 leaderPosition = leader->Object().Position();
    if (!isDangerous(leaderPosition)) return {};
    // Tries rings 0.3 m apart, with 24 directions on each, from the inside outwards. The first
    // free point is therefore on the nearest ring that has one, and its direction is returned with
    // length 1.
    for (float distance = 0.3f; distance < 9; distance += 0.3f) {
        for (float angle = 0; angle < 360; angle += 15) {
            const Vec3 direction = engine::AngleAxis(angle, engine::Up) * engine::Forward;
            if (!isDangerous(leaderPosition + direction * distance)) return {direction.X, direction.Z};
        }
    }
    return {};
}

Vec2 RunawayDirection(float distance)
{
    // SearchRadius: metres. If the heroes can shoot at enough enemies, the leader stops.
    constexpr float SearchRadius = 7, MinEnemiesToStop = 3;
    const auto* runaway = dynamic_cast<const BattleModeRunaway*>(&The<BattleManager>().Battle());
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!runaway || !leader || runaway->IsBattleFinish()) return {};
    const Vec3 leaderPosition = leader->Object().Position();
    std::vector<Vec3> corners;
    The<engine::Navigation>().FindPath(leaderPosition, runaway->DestinationPoint(), corners,
                                       engine::ClosedAreas::GoThrough);
    // The first corner is the start of the path, so the second one is the next goal. With fewer
    // than two corners there is no direction ahead.
    Vec3 direction = corners.size() > 1 ? Normalize((corners[1] - leaderPosition).Horizontal()) : Vec3();
    if (distance > 0) {
        const auto& heroes = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
        int targets = 0;
        Vec3 away;
        for (const Enemy* enemy :
             The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(leaderPosition, SearchRadius)) {
            // Adds one for an enemy that at least one living hero can reach, so this counts
            // enemies and not pairs.
            targets += std::any_of(heroes.begin(), heroes.end(),
                                   [enemy](const RoleBase* hero) { return hero->CanReach(*enemy); });
            const Vec3 from = (leaderPosition - enemy->Object().Position()).Horizontal();
            // Nearer enemies push harder: one at 0.5 m weighs 2, one at 2 m weighs 0.5. The lower
            // limit of 0.3 m avoids a division by zero and caps the weight at about 3.3.
            if (Length(from) < distance) away += Normalize(from) / std::max(Length(from), 0.3f);
        }
        // Backing away comes before stopping, even with three targets in reach, and stopping comes
        // before the road ahead.
        if (away != Vec3{})
            direction = Normalize(away);
        else if (float(targets) >= MinEnemiesToStop)
            return {};
    }
    const float camera =
        float(The<GameConfigComponent>().BattleConfigInfo().GetYAngleOffset(runaway->CommonInfo().cameraPosType));
    // The direction so far is in world axes, while the stick is relative to the view, so the
    // camera's angle is turned back out.
    direction = engine::AngleAxis(-camera, engine::Up) * direction;
    return {direction.X, direction.Z};
}

}
