/*
 * Counts down to the next flash while thunder is switched on, then fades the light back to its
 * normal intensity in the late step.
 */
#include "game/scene/lightning.h"

#include "engine/base/random.h"

#include <algorithm>

namespace game {

void Lightning::Fields(Archive& a)
{
    a("lightningIntensity", m_LightningIntensity)("nextTimeMin", m_NextTimeMin)("nextTimeMax", m_NextTimeMax);
}

void Lightning::OnStart() { m_TimeCount = float(m_NextTimeMin); }

void Lightning::isLightning()
{
    const auto* light = Object().Get<engine::Light>();
    // Only taken when no flash is running; during a fade the light has a mixed value, which would
    // become the new normal intensity.
    if (light && m_Time >= Seconds) m_NormalIntensity = light->Intensity();
    m_Time = 0;
}

void Lightning::OnLateStep(float elapsed)
{
    if (m_IsOpenThunder && (m_TimeCount -= elapsed) <= 0) {
        m_TimeCount = float(The<engine::VisualRandom>().Int(m_NextTimeMin, m_NextTimeMax));
        isLightning();
    }
    if (m_Time >= Seconds) return;
    m_Time += elapsed;
    if (auto* light = Object().Get<engine::Light>())
        light->SetIntensity(engine::Lerp(m_LightningIntensity, m_NormalIntensity, std::min(m_Time / Seconds, 1.f)));
}

}
