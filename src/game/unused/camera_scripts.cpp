/*
 * Steers a camera after all other movement of a step, in one of three modes that OnLateStep tries
 * in order: shaking, fixed offset to a target, or approach to a boss. SetTarget, SetBoss and
 * ShakeCamera only store the state that OnLateStep then uses. The smaller components here copy a
 * position from another object or feed a value to a camera effect each frame.
 */
#include "game/unused/camera_scripts.h"

#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/world/world.h"

namespace game {

using namespace engine;

void FollowCamera::SetTarget(SceneObject* target)
{
    m_Target = target;
    m_IsBoss = false;
    Object().SetRotation(Euler(m_EulerAngles));
}

void FollowCamera::SetBoss(SceneObject* boss, std::function<void()> onArrival)
{
    // The camera moves from Far to Near metres in front of the boss and ends Up metres above the boss's position.
    constexpr float Far = 15, Near = 10, Up = 2;
    m_Target = boss;
    m_IsBoss = true;
    m_FollowPro = 0;
    m_Callback = std::move(onArrival);
    m_StartPosition = boss->Position() + boss->Forward() * Far;
    m_StartPosition.Y = Object().Position().Y;
    m_TargetPosition = boss->Position() + boss->Forward() * Near + Vec3{0, Up, 0};
    Object().SetPosition(m_StartPosition);
}

void FollowCamera::ShakeCamera()
{
    m_ShakeRemaining = 0.5f;
    m_ShakeFrom = Object().Position();
}

void FollowCamera::OnLateStep(float elapsed)
{
    if (m_ShakeRemaining > 0) { // the camera does not follow its target while shaking
        m_ShakeRemaining -= elapsed;
        // The radius shrinks with the time left: 0.1 at 0.25 s. The clamp makes the last offset
        // zero, so the camera ends exactly at m_ShakeFrom.
        const Vec2 offset = The<VisualRandom>().InCircle() * (0.2f * std::max(m_ShakeRemaining, 0.f) / 0.5f);
        return Object().SetPosition(m_ShakeFrom + Object().Rotation() * Vec3{offset.X, offset.Y, 0});
    }
    if (!m_Target) return;
    if (!m_IsBoss) return Object().SetPosition(m_Target->Position() + m_Offset);
    if (m_FollowPro >= 1) return;
    // At speed 0.8 the approach takes 1.25 s. The clamp to 1 makes it end exactly at
    // m_TargetPosition.
    m_FollowPro = std::min(m_FollowPro + elapsed * m_Speed, 1.f);
    Object().SetPosition(Lerp(m_StartPosition, m_TargetPosition, m_FollowPro));
    Object().LookAt(m_Target->Position() + Vec3{0, 2, 0});
    if (m_FollowPro < 1) return;
    // The member is emptied before the call, so the callback can start another SetBoss without
    // losing its new callback.
    if (const auto onArrival = std::exchange(m_Callback, nullptr)) onArrival();
}

void FollowCameraPoint::OnFrame(float)
{
    SceneObject* point = The<World>().FindTagged("VcamPoint");
    if (!point || point == Object().Parent()) return;
    Object().SetParent(point);
    Object().SetLocalPosition({});
    Object().SetLocalRotation({});
}

void LookatPointAnim::OnFrame(float)
{
    if (index < 0 || size_t(index) >= m_FollowTargets.size()) return;
    if (const auto& target = m_FollowTargets[size_t(index)]) Object().SetPosition(target->Position());
}

void CMPprSet::OnEnable()
{
    m_Fringes = Material::Make("Fringes");
    Object().Need<Camera>().AddEffect(m_Scope, m_Fringes);
}

void CMPprSet::OnFrame(float) { m_Fringes->Set("_Amount", chromaticAberrationVal); }

}
