/*
 * Enters the drawing component classes in a registry, each under a text name spelled like its
 * class, so a new class of this kind needs a line here too.
 */
#include "engine/draw/register.h"

#include "engine/base/registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/draw/rig.h"
#include "engine/motion/particles.h"

namespace engine {

void RegisterDrawing(Registry<Component>& components)
{
    // The name is a separate string: renaming the class alone leaves it unchanged.
    components.Add<Camera>("Camera");
    components.Add<ImpulseSource>("ImpulseSource");
    components.Add<Light>("Light");
    components.Add<Line>("Line");
    components.Add<MeshRenderer>("MeshRenderer");
    components.Add<MixingCamera>("MixingCamera");
    components.Add<Oval>("Oval");
    components.Add<ParticleSystem>("ParticleSystem");
    components.Add<SkinnedRenderer>("SkinnedRenderer");
    components.Add<Sprite>("Sprite");
    components.Add<Text3D>("Text3D");
    components.Add<Trail>("Trail");
    components.Add<VirtualCamera>("VirtualCamera");
}

}
