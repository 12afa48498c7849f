#include "game/core/components.h"

#include "engine/draw/register.h"
#include "engine/motion/register.h"
#include "engine/world/register.h"

namespace game {

void RegisterComponents(engine::Registry<engine::Component>& components)
{
    engine::RegisterWorld(components);
    engine::RegisterMotion(components);
    engine::RegisterDrawing(components);
}

}
