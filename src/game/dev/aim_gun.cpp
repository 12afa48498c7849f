/*
 * Plays the machine gun by feeding made-up touches into the input, so the gun's own touch handling
 * does the aiming. Each call presses if needed, finds the nearest enemy and moves the finger
 * sideways to match its direction.
 */
#include "game/dev/aim_gun.h"

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/mini_gun.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/queries.h"

#include <algorithm>

namespace game {

void AimGun()
{
    using EventType = engine::InputEvent::Type;
    const auto* gun = dynamic_cast<const MiniGun*>(SceneMiniGun());
    if (!gun || !gun->IsCanInput || The<BattleManager>().IsBattleFinish() || The<engine::Clock>().IsPaused()) return;
    constexpr Vec2 middle{360, 120};
    // The gun turns by maxAngle degrees if the finger is fullDistance pixels from the centre.
    constexpr float fullDistance = 350, maxAngle = 60;
    auto& input = The<engine::Input>();
    if (!gun->IsTouchDown) { // touch again: the gun ignores touches from before the fight
        input.Feed({.Kind = EventType::TouchUp, .Position = middle});
        input.Feed({.Kind = EventType::TouchDown, .Position = middle});
    }
    const Vec3 gunPosition = gun->Object().Position();
    // The range of 40 also serves as the first value to beat. If no enemy is closer, turn stays 0
    // and the gun points straight ahead.
    float nearest = 40, turn = 0;
    for (const Enemy* enemy : The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(gunPosition, nearest)) {
        const Vec3 offset = enemy->Object().Position() - gunPosition;
        if (Length(offset) >= nearest) continue;
        nearest = Length(offset);
        turn = engine::Yaw(offset);
    }
    // A turn of 30 degrees gives 30 / 60 * 350 = 175 pixels, so the finger goes to x = 535. Beyond
    // 60 degrees either way it stays at 710 or 10.
    input.Feed({.Kind = EventType::TouchMove,
                .Position = middle + Vec2{std::clamp(turn / maxAngle, -1.f, 1.f) * fullDistance, 0}});
}

}
