#pragma once

namespace engine {
class SceneObject;
}

namespace game {

// Shows or hides a model together with its obstacles for bodies and for paths. These are the objects NAME_Collider
// and NAME_Obstacle, where NAME is the name of the model or of one of its meshes.
void SetNodeObsOrCol(engine::SceneObject& model, bool isActive);

}
