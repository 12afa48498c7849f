#include "game/battle/register.h"

#include "engine/base/registry.h"
#include "game/battle/control/mini_gun.h"
#include "game/battle/control/spider_cocoon.h"

namespace game {

void RegisterMissionComponents(engine::Registry<engine::Component>& components)
{
    components.Add<MiniGunBodyCtrl, UISpiderCocoon>();
}

}
