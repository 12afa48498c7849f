/*
 * Fills a registry with the engine's component classes, grouped by area: physics and navigation,
 * motion and trees, cameras and light, and drawn things.
 */
#include "engine/app/components.h"

#include "engine/base/registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/camera_rig.h"
#include "engine/draw/held_things.h"
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/motion/timeline.h"
#include "engine/trees/tree.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"

namespace engine {

// A class that is missing here is not in the registry after this call.
void RegisterEngineComponents(Registry<Component>& components)
{
    components.Add<BoxCollider, SphereCollider, CapsuleCollider, Body, NavAgent, NavObstacle, NavLink>();
    components.Add<Animator, Timeline, ParticleSystem, Trail, Tree>();
    components.Add<Camera, VirtualCamera, MixingCamera, ImpulseSource, Light>();
    components.Add<HeldThings, MeshRenderer, SkinnedRenderer, Sprite, Line, Text3D, Oval>();
}

}
