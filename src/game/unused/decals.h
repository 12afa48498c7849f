#pragma once
#include "game/scene/track_camera_setting.h"

// Cameras that draw stains on the ground into a texture.
namespace game {

// Draws the objects on "DecalLayer" into a texture for shaders.
class DecalCameraSetting : public BaseRTCameraCreate {
public:
    std::shared_ptr<engine::RenderTarget> decalRT;
    engine::SceneObject& InitializeDecalCam(engine::SceneObject& root) override;
};

// Clears all stains, tracks and lightning when the scene starts.
class DecalRTSet : public engine::Component {
public:
    void OnCreate() override;
};

}
