/*
 * Makes the motion components available by name, through the registry that the caller passes in.
 */
#include "engine/motion/register.h"

#include "engine/base/registry.h"
#include "engine/motion/animator.h"
#include "engine/motion/timeline.h"

namespace engine {

void RegisterMotion(Registry<Component>& components)
{
    components.Add<Animator>("Animator");
    components.Add<Timeline>("Timeline");
}

}
