/*
 * Fills one registry with the component types of both the engine and the game by calling the
 * register function of each area; a new area needs its own call here.
 */
#include "game/core/components.h"

#include "engine/draw/register.h"
#include "engine/motion/register.h"
#include "engine/trees/register.h"
#include "engine/world/register.h"
#include "game/battle/register.h"
#include "game/scene/register.h"

namespace game {

void RegisterComponents(engine::Registry<engine::Component>& components)
{
    engine::RegisterWorld(components);
    engine::RegisterMotion(components);
    engine::RegisterTrees(components);
    RegisterHeroComponents(components);
    RegisterEnemyComponents(components);
    engine::RegisterDrawing(components);
    RegisterScene(components);
}

}
