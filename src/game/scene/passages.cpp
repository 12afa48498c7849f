/*
 * Switches a model and, by name, the colliders and navigation obstacles that belong to it: a mesh
 * named Gate also switches those below Gate_Collider and Gate_Obstacle.
 */
#include "game/scene/passages.h"

#include "engine/draw/renderer.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"

namespace game {

using engine::Inactive;
using engine::SceneObject;

static void SetObsOrCol(const std::string& name, bool isActive)
{
    const auto& world = engine::The<engine::World>();
    if (const SceneObject* walls = world.Find(name + "_Collider")) {
        for (auto* wall : walls->FindAllInChildren<engine::Collider>(Inactive::Include)) wall->SetEnabled(isActive);
    }
    if (const SceneObject* blocks = world.Find(name + "_Obstacle")) {
        for (auto* block : blocks->FindAllInChildren<engine::NavObstacle>(Inactive::Include))
            block->SetEnabled(isActive);
    }
}

void SetNodeObsOrCol(SceneObject& model, bool isActive)
{
    // Inactive meshes count too, because a hidden model must get its obstacles back before it is
    // shown.
    for (const auto* mesh : model.FindAllInChildren<engine::MeshRenderer>(Inactive::Include)) {
        // The model itself is left to the call after the loop.
        if (&mesh->Object() != &model) SetObsOrCol(mesh->Object().Name(), isActive);
    }
    SetObsOrCol(model.Name(), isActive);
    model.SetActive(isActive);
}

}
