/*
 * Works out a stick position: the first leg of the path to the destination, unless near enemies
 * push the leader off it, turned into the camera's view. The result is zero when he should stand,
 * and also without a runaway battle, without a leader or after the end.
 */
#include "game/dev/walk_out.h"

#include "engine/world/navigation.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_runaway.h"
#include "game/battle/enemies/enemy.h"
#include "game/data/config/game_config.h"

namespace game {

Vec2 WayOut(float distance)
{
    constexpr float InReach = 7, Enough = 3; // metres; so many are fought before he goes on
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
        for (const Enemy* enemy : The<BattleManager>().BattleEnemyManager().GetEnemyBySight(here, InReach)) {
            if (enemy->IsDead() || !enemy->IsActive()) continue;
            ++others;
            const Vec3 from = (here - enemy->Object().Position()).Level();
            // Nearer enemies push harder: at 1 m the weight is 1, at 2 m 0.5, and the floor of 0.3
            // m caps it at about 3.3.
            if (Length(from) < distance) away += Normalize(from) / std::max(Length(from), 0.3f);
        }
        // A push replaces the path. Without one, three living, active enemies within 7 m make him
        // stand; two do not.
        if (away != Vec3{})
            way = Normalize(away);
        else if (float(others) >= Enough)
            return {};
    }
    const float camera =
        float(The<GameConfigComponent>().BattleConfigInfo().GetYAngleOffset(road->CommonInfo().cameraPosType));
    // The stick is relative to the picture, so the camera's angle is taken out of the world
    // direction.
    way = engine::AngleAxis(-camera, engine::Up) * way;
    return {way.X, way.Z};
}

}
