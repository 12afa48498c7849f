#pragma once
#include "engine/draw/texture.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace game {

// Beside the look-at point: a camera above it takes down what lies on a layer that nobody else sees, for shaders.
class BaseRTCameraCreate : public engine::Component {
public:
    virtual engine::SceneObject& InitializeDecalCam(engine::SceneObject& root) = 0; // makes it below root

    void Fields(Archive& a) override { a("CameraSize", m_CameraSize); }

protected:
    engine::SceneObject& Make(engine::SceneObject& root, const char* name, const char* layer,
                              std::shared_ptr<engine::RenderTarget> target) const;
    float m_CameraSize = 10; // metres to each side
};

// From the first snow on. The snow on the ground is thinner where something lies on "TrackLayer".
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
