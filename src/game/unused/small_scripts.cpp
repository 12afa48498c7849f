/*
 * Implements small visual effects, each driven by its object's start, enabling or frames. Two of
 * them work together: CustomLineControl notices turns and sets a blend to 100, and CustomLineInfo
 * bends its line accordingly while letting the blend fade.
 */
#include "game/unused/small_scripts.h"

#include "engine/world/physics.h"

#include <cmath>

namespace game {

using namespace engine;

void CustomLineInfo::OnCreate()
{
    m_Line = &Object().Need<Line>();
    // Bends are calculated from these original points, so they do not add up over the frames.
    m_Straight.assign(m_Line->Points().begin(), m_Line->Points().end());
}

void CustomLineInfo::OnFrame(float elapsed)
{
    constexpr float Bow = 0.5f; // metres that the line's middle moves aside if leftBlend or rightBlend is 100
    m_Line->SetEnabled(enable);
    // At 0.1 seconds per frame, 100 becomes 60, then 36. The cap at 1 stops a long frame from
    // overshooting 0.
    for (float* blend : {&leftBlend, &rightBlend}) {
        *blend = Lerp(*blend, 0.f, std::min(elapsed * 4, 1.f));
        if (*blend <= 0.09f) *blend = 0;
    }
    const float aside = (rightBlend - leftBlend) * 0.01f * Bow;
    // Leaves out both end points, so lines with fewer than three points stay unchanged.
    for (size_t i = 1; i + 1 < m_Straight.size(); ++i) {
        const float share = float(i) / float(m_Straight.size() - 1);
        m_Line->SetPoint(int(i), m_Straight[i] + Vec3{aside * std::sin(share * Pi), 0, 0});
    }
}

void CustomLineControl::OnCreate()
{
    if (!m_Particles) m_Particles = Object().Get<ParticleSystem>();
    m_CurrAngle = Yaw(Object().Forward());
}

void CustomLineControl::OnFrame(float)
{
    if (!m_Particles || !m_Info) return;
    m_Info->enable = m_Particles->IsPlaying();
    m_Info->Object().SetActive(m_Particles->IsEmitting());
    const float angle = Yaw(Object().Forward());
    // Stores the new angle even if no turn is found.
    if (const float before = std::exchange(m_CurrAngle, angle); before != angle)
        (angle > before ? m_Info->leftBlend : m_Info->rightBlend) = 100;
}

void SwitchToggleImage::Toggle(bool isOn)
{
    if (m_BgImage) m_BgImage->SetEnabled(!isOn);
}

void HitFly::OnStart() { Object().GetOrAdd<Body>().SetVelocity(m_Velocity); }

void RandomInstanceAnim::OnStart()
{
    Object().ForEachInChildren<Renderer>([](Renderer& one) {
        const Vec3 position = one.Object().Position();
        one.Override("_WorldPos", Vec4{position.X, position.Y, position.Z, 0});
    });
}

void NumberJump::OnEnable()
{
    // A maximum of 95 starts at 9 and ends at 99.
    m_CurrNum = int(std::floor(float(m_MaxNum) * 0.1f));
    Step();
    m_Scope.Every(m_Speed, [this] { Step(); });
}

void NumberJump::Step() // the last step can make the number exceed its target
{
    Object().Need<Text3D>().SetText(std::to_string(m_CurrNum));
    if (m_CurrNum < m_MaxNum) m_CurrNum += m_MaxNum / 10;
}

}
