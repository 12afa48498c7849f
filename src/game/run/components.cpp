/*
 * Fills the given registry with component classes, the engine's first and then those of the game's
 * own folders, by handing it to one registration function after another; it keeps no state itself.
 */
#include "game/run/components.h"

#include "engine/app/components.h"
#include "engine/base/registry.h"
#include "game/battle/register.h"
#include "game/dev/workshop_scripts.h"
#include "game/lobby/register.h"
#include "game/scene/register.h"
#include "game/unused/register.h"

namespace game {

void RegisterComponents(engine::Registry<engine::Component>& components)
{
    engine::RegisterEngineComponents(components);
    RegisterHeroComponents(components);
    RegisterEnemyComponents(components);
    RegisterMissionComponents(components);
    RegisterLobbyComponents(components);
    RegisterScene(components);
    RegisterWorkshop(components);
    RegisterUnusedComponents(components);
}

}
