#include "game/core/components.h"

#include "engine/base/registry.h"
#include "engine/draw/register.h"
#include "engine/motion/register.h"
#include "engine/trees/tree.h"
#include "engine/world/register.h"
#include "game/scene/register.h"

namespace game {

void RegisterComponents(engine::Registry<engine::Component>& components)
{
    engine::RegisterWorld(components);
    engine::RegisterMotion(components);
    components.Add<engine::Tree>("Tree");
    engine::RegisterDrawing(components);
    RegisterScene(components);
}

}
