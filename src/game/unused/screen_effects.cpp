/*
 * Sets up extra camera output for individual scenes: one component renders chosen layers into its
 * own texture and keeps its camera behind a followed object, the other switches blurred copies on
 * and off together with itself.
 */
#include "game/unused/screen_effects.h"

#include "engine/draw/camera.h"

namespace game {

using namespace engine;

void ProjectorShadow::Fields(Archive& a)
{
    a("mRenderTexSize", m_RenderTexSize)("mLayerCaster", m_LayerCaster)("mFollowObj", m_FollowObj);
    a("mProjectorSize", m_ProjectorSize);
}

void ProjectorShadow::OnCreate()
{
    m_ShadowRT = std::make_shared<RenderTarget>(m_RenderTexSize, m_RenderTexSize, false, 0, PixelFormat::Grey);
    auto& camera = Object().Add<Camera>();
    LayerMask layers = 0;
    for (const std::string& one : m_LayerCaster) layers |= Layers(one);
    camera.SetLayers(layers);
    camera.SetBackground({0, 0, 0, 1});
    // The size is half the view's height: 10 gives 20, a view 40 metres high.
    camera.SetOrthographicSize(m_ProjectorSize * 2);
    camera.SetDepth(-100);
    camera.SetReplacement("ProjectorShadow/ShadowCaster");
    camera.SetTarget(m_ShadowRT);
}

void ProjectorShadow::OnLateStep(float)
{
    // Stepping back along the view direction keeps the followed object in the middle of the
    // picture.
    if (m_FollowObj) Object().SetPosition(m_FollowObj->Position() - Object().Forward() * 50);
}

void CommandBufferTest::OnEnable() { Object().Need<Camera>().SetBlurredCopies(true); }
void CommandBufferTest::OnDisable() { Object().Need<Camera>().SetBlurredCopies(false); }

}
