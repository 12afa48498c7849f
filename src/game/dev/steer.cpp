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

void Steer(Vec2 way)
{
    using What = engine::InputEvent::What;
    constexpr Vec2 middle{360, 300};
    auto& input = The<engine::Input>();
    const bool isHeld = The<InputManager>().Stick().IsHeld();
    if (way == Vec2{}) {
        if (isHeld) input.Feed({.Kind = What::TouchUp, .Place = middle});
        return;
    }
    if (!isHeld) { // touch again: the stick ignores touches from before the fight
        if (input.PointerHeld()) return input.Feed({.Kind = What::TouchUp, .Place = middle});
        input.Feed({.Kind = What::TouchDown, .Place = middle});
    }
    input.Feed({.Kind = What::TouchMove, .Place = middle + way * 100});
}

Vec2 WayTo(Vec3 place)
{
    constexpr float There = 0.3f;
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader) return {};
    const Vec3 here = leader->Object().Position().Level();
    std::vector<Vec3> corners;
    The<engine::Navigation>().Path(here, place, corners);
    for (const Vec3& corner : corners) {
        const Vec3 way = corner.Level() - here;
        if (Length(way) > There) return Normalize(Vec2{way.X, way.Z});
    }
    return {};
}

Vec2 WayInStory()
{
    constexpr float Reach = 4.5f; // metres: maximum distance at which heroes can shoot
    auto* story = dynamic_cast<BattleModeStory*>(&The<BattleManager>().Battle());
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!story || !leader || story->IsBattleFinish()) return {};
    if (!story->Collection().empty()) return WayTo(story->Collection().front().Place);
    const auto enemies = story->BattleEnemyManager().GetEnemyPoints({EnemyType::NORMAL, EnemyType::ELITE});
    if (story->StoryMode() == BattleModeStory::SearchPart || enemies.empty()) return {};
    return Distance(enemies.front().Place, leader->Object().Position()) > Reach ? WayTo(enemies.front().Place)
                                                                                : Vec2();
}

Vec2 WayOutOfDanger()
{
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!leader) return {};
    // Also checks points around a position, to keep away from the edges of red warning areas.
    static constexpr Vec3 Body[] = {{}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    const auto isRed = [](Vec3 place) {
        const auto all = The<engine::Entities>().InGroup("Skill");
        return std::any_of(all.begin(), all.end(), [place](const engine::Entity* entity) {
            if (const auto* pool = dynamic_cast<const ResidueBase*>(entity)) return pool->HurtsHeroes(place);
            const auto* red = dynamic_cast<const ShowSkillRange*>(entity);
            return red && std::any_of(std::begin(Body), std::end(Body),
                                      [&](Vec3 part) { return red->Covers(place + part * 0.3f); });
        });
    };
    const Vec3 here = leader->Object().Position();
    if (!isRed(here)) return {};
    for (float distance = 0.3f; distance < 9; distance += 0.3f) {
        for (float angle = 0; angle < 360; angle += 15) {
            const Vec3 way = engine::AngleAxis(angle, engine::Up) * engine::Forward;
            if (!isRed(here + way * distance)) return {way.X, way.Z};
        }
    }
    return {};
}

Vec2 WayInRunaway(float distance)
{
    // InReach: range of the heroes in metres. With enough enemies in range, the leader stops to shoot.
    constexpr float InReach = 7, MinEnemiesToStop = 3;
    const auto* road = dynamic_cast<const BattleModeRunaway*>(&The<BattleManager>().Battle());
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    if (!road || !leader || road->IsBattleFinish()) return {};
    const Vec3 here = leader->Object().Position();
    std::vector<Vec3> corners;
    The<engine::Navigation>().Path(here, road->DestinationPoint(), corners, engine::Closed::GoThrough);
    Vec3 way = corners.size() > 1 ? Normalize((corners[1] - here).Level()) : Vec3();
    if (distance > 0) {
        int others = 0;
        Vec3 away;
        for (const Enemy* enemy : The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(here, InReach)) {
            ++others;
            const Vec3 from = (here - enemy->Object().Position()).Level();
            if (Length(from) < distance) away += Normalize(from) / std::max(Length(from), 0.3f);
        }
        if (away != Vec3{})
            way = Normalize(away);
        else if (float(others) >= MinEnemiesToStop)
            return {};
    }
    const float camera =
        float(The<GameConfigComponent>().BattleConfigInfo().GetYAngleOffset(road->CommonInfo().cameraPosType));
    way = engine::AngleAxis(-camera, engine::Up) * way;
    return {way.X, way.Z};
}

}
