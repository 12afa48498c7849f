#pragma once
#include "engine/draw/texture.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace game {

// Creates a camera above the look-at point. This camera renders one layer, which the main camera does not show, into
// a texture for shaders.
class BaseRTCameraCreate : public engine::Component {
public:
    virtual engine::SceneObject& InitializeDecalCam(engine::SceneObject& root) = 0; // adds a child camera to `root`

    void Fields(Archive& a) override { a("CameraSize", m_CameraSize); }

protected:
    engine::SceneObject& Make(engine::SceneObject& root, const char* name, const char* layer,
                              std::shared_ptr<engine::RenderTarget> target) const;
    float m_CameraSize = 10; // metres from the centre of the camera's picture to each edge
};

// Makes the snow on the ground thinner around objects on the layer "TrackLayer". Starts at the first snowfall.
class TrackCameraSetting : public BaseRTCameraCreate {
public:
    engine::SceneObject& InitializeDecalCam(engine::SceneObject& root) override;

    void OnEnable() override;
    void OnStart() override;
    void OnFrame(float elapsed) override;
    void OnDisable() override;

private:
    void StartSnow();

    std::shared_ptr<engine::RenderTarget> m_TrackRT;
    Ref<engine::SceneObject> m_TrackCam;
};

}
