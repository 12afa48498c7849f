#pragma once
#include "engine/draw/texture.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// What single scenes draw beside the usual picture.
namespace game {

// The silhouettes of some layers, seen along its object's forward, as a picture for whoever throws them somewhere.
// (The sun's own shadows need none of this.)
class ProjectorShadow : public engine::Component {
public:
    const engine::TextureRef& ShadowRT() const { return m_ShadowRT->Picture(); }

    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnLate(float elapsed) override;

private:
    int m_RenderTexSize = 512;              // pixels to each side
    std::vector<std::string> m_LayerCaster; // names
    engine::Tied<engine::SceneObject> m_FollowObj;
    float m_ProjectorSize = 10; // metres: it sees twice as far to each side
    std::shared_ptr<engine::RenderTarget> m_ShadowRT;
};

// On a camera: frosted glass may read four blurred copies of its picture.
class CommandBufferTest : public engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

// Every picture shines a little by itself; these values wait for somebody who wants it otherwise.
class CustomBloom : public engine::Component {
public:
    bool UseBloom = true;
    int downsample = 1;
    float bloomFactor = 0.5f;
    void Fields(Archive& a) override
    {
        a("UseBloom", UseBloom)("downsample", downsample)("bloomFactor", bloomFactor);
    }
};

}
