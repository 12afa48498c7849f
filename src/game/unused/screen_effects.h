#pragma once
#include "engine/draw/texture.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// Components for pictures and effects that only individual scenes need.
namespace game {

// Draws the silhouettes of some layers into a texture, with a camera that looks along this object's forward
// direction. The sun's normal shadows do not need this component.
class ProjectorShadow : public engine::Component {
public:
    const engine::TextureRef& ShadowRT() const { return m_ShadowRT->Picture(); }

    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnLateStep(float elapsed) override;

private:
    int m_RenderTexSize = 512;              // width and height in pixels
    std::vector<std::string> m_LayerCaster; // names of the layers whose silhouettes are drawn
    engine::PathRef<engine::SceneObject> m_FollowObj;
    float m_ProjectorSize = 10; // a quarter of the view's width and height, in metres
    std::shared_ptr<engine::RenderTarget> m_ShadowRT;
};

// For a camera: provides four blurred copies of its picture, for frosted glass.
class CommandBufferTest : public engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

// Settings for bloom. The engine draws bloom with fixed values; nothing reads these yet.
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
