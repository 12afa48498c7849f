#pragma once
#include "engine/draw/texture.h"
#include "engine/world/template.h"
#include "game/core/names.h"

namespace game {

// Beside the look-at point: from the first snow on, a camera above it takes down what lies on the layer "TrackLayer".
// Nobody else sees that; the snow on the ground is thinner there.
class TrackCameraSetting : public engine::Component {
public:
    void Fields(Archive& a) override { a("CameraSize", m_CameraSize); }
    void OnEnable() override;
    void OnStart() override;
    void OnFrame(float elapsed) override;
    void OnDisable() override;

private:
    void StartSnow();

    float m_CameraSize = 10; // metres to each side
    std::shared_ptr<engine::RenderTarget> m_TrackRT;
    Ref<engine::SceneObject> m_TrackCam;
};

}
