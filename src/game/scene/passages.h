#pragma once

namespace engine {
class SceneObject;
}

namespace game {

// Shows or hides a model of the scene with what blocks bodies and paths there: for each of its meshes, and for the
// model, the objects NAME_Collider and NAME_Obstacle.
void SetNodeObsOrCol(engine::SceneObject& model, bool isActive);

}
