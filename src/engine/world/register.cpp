/*
 * Makes the colliders, bodies and navigation components known to the component registry by class
 * name, which is how a template names the components that it wants created.
 */
#include "engine/world/register.h"

#include "engine/base/registry.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"

namespace engine {

void RegisterWorld(Registry<Component>& components)
{
    components.Add<BoxCollider>("BoxCollider");
    components.Add<SphereCollider>("SphereCollider");
    components.Add<CapsuleCollider>("CapsuleCollider");
    components.Add<Body>("Body");
    components.Add<NavAgent>("NavAgent");
    components.Add<NavObstacle>("NavObstacle");
    components.Add<NavLink>("NavLink");
}

}
