/*
 * Keeps particle systems in step with the scene style and with their original settings, by
 * checking their state each frame. The base's OnCreate runs first in both classes, before their
 * own code uses m_Particles.
 */
#include "game/unused/particle_controls.h"

#include "engine/draw/material.h"
#include "engine/draw/renderer.h"
#include "game/scene/main_ui_scene.h"

namespace game {

void SceneStyleFXTag::OnCreate()
{
    SceneFXControl::OnCreate();
    m_Renderer = Object().FindInChildren<engine::MeshRenderer>(engine::Inactive::Include);
}

void SceneStyleFXTag::OnFrame(float)
{
    const bool isNow = MainUISceneSetting::CurrentSceneStyle() == m_SceneStyle;
    if (!isNow)
        m_Particles->Stop();
    else if (!m_Particles->IsPlaying())
        m_Particles->Play();
    // After Stop the renderer stays on for as long as the system still counts as playing, so it
    // does not vanish before the particles.
    if (m_Renderer) m_Renderer->SetEnabled(isNow || m_Particles->IsPlaying());
}

void RingBuffParticle::OnCreate()
{
    SceneFXControl::OnCreate();
    m_IsRingBuffer = m_Particles->Settings().IsRingBuffer;
}

void RingBuffParticle::OnFrame(float)
{
    // Waits for the end of emission, so a change made by others holds while particles are still
    // being emitted.
    if (!m_Particles->IsEmitting()) m_Particles->Settings().IsRingBuffer = m_IsRingBuffer;
    IsPlaing = m_Particles->IsPlaying();
}

void MaterialTopInitial::OnStart() { The<engine::Shaders>().Switch("TOP_ON", false); }

}
