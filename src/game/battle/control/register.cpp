/*
 * Adds component types for battle missions to the engine's registry; ProgressRing is registered
 * under the explicit name UIStoryCollection, which differs from its class name.
 */
#include "game/battle/register.h"

#include "engine/base/registry.h"
#include "game/battle/control/mini_gun.h"
#include "game/battle/control/spider_cocoon.h"
#include "game/battle/control/story_car.h"
#include "game/battle/population/runaway_things.h"

namespace game {

void RegisterMissionComponents(engine::Registry<engine::Component>& components)
{
    components.Add<BattleStoryGuardCarDamageControl, MiniGunBodyCtrl, TipWhenShown, UISpiderCocoon>();
    components.Add<ProgressRing>("UIStoryCollection");
}

}
