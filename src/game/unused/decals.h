#pragma once
#include "game/scene/track_camera_setting.h"

// Stains on the ground, seen by a camera of their own.
namespace game {

// The same for stains on "DecalLayer", for who asks for it.
class DecalCameraSetting : public BaseRTCameraCreate {
public:
    std::shared_ptr<engine::RenderTarget> decalRT;
    engine::SceneObject& InitializeDecalCam(engine::SceneObject& root) override;
};

// A scene that begins without any stains, tracks and lightning.
class DecalRTSet : public engine::Component {
public:
    void OnCreate() override;
};

}
