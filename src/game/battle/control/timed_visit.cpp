/*
 * Measures how long heroes stay inside a trigger sphere and shows the share on a ring. OnStay adds
 * one time step for each call with a hero's collider, redraws the ring and calls OnActivated when
 * the duration is reached. Leaving hides the ring but keeps the time; OnShow sets it back to zero.
 */
#include "game/battle/control/timed_visit.h"

#include "engine/base/clock.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/world/physics.h"
#include "game/core/constants.h"

#include <cmath>

namespace game {

namespace {
constexpr int RingPoints = 25;
constexpr float RingRadius = 0.55f;

Vec3 PointOnRing(float share) // share: 0–1, clockwise from the top of the ring
{
    const float angle = share * 2 * engine::Pi;
    return Vec3{std::sin(angle), std::cos(angle), 0} * RingRadius;
}

bool IsHero(const engine::Collider& other)
{
    return Constant::Layer::IsInLayerMask(other.Object().Layer(), Constant::Layer::PlayerLayerMask);
}
}

void ProgressRing::OnCreate()
{
    m_ProgressNode = Object().Find("Ring");
    m_LightSpot = m_ProgressNode->Find("LightSpot");
    m_ProgressImg = m_ProgressNode->Get<engine::Line>();
}

void ProgressRing::OnFrame(float)
{
    if (const engine::Camera* camera = engine::Camera::Main()) m_ProgressNode->SetForward(camera->Object().Forward());
}

void ProgressRing::Reset()
{
    // UpdateProgress shows the ring for a share below 1, so hiding it must come second.
    UpdateProgress(0);
    ShowProgress(false);
}

void ProgressRing::UpdateProgress(float share)
{
    // The points are spread over the filled part alone: at share 0.5 the last one (i = 24) lies at
    // the bottom of the ring.
    for (int i = 0; i < RingPoints; ++i) m_ProgressImg->SetPoint(i, PointOnRing(share * float(i) / (RingPoints - 1)));
    m_LightSpot->SetLocalPosition(PointOnRing(share));
    ShowProgress(share < 1);
}

void ProgressRing::ShowProgress(bool isShow) { m_ProgressNode->SetActive(isShow); }

void TimedVisitTrigger::OnInit()
{
    SceneEntity::OnInit();
    m_Ring = Object().FindInChildren<ProgressRing>(engine::Inactive::Include);
    auto& reach = Object().Add<engine::SphereCollider>();
    reach.SetRadius(m_Reach);
    reach.SetTrigger(true);
}

void TimedVisitTrigger::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_IsActivated = false;
    m_ActiveTimer = 0;
    m_Ring->Reset();
}

void TimedVisitTrigger::OnStay(engine::Collider& other)
{
    if (m_IsActivated || !IsHero(other)) return;
    m_ActiveTimer += engine::Clock::StepSeconds;
    m_Ring->UpdateProgress(std::min(m_ActiveTimer / Duration(), 1.f));
    // Set before OnActivated runs, so that a second hero's collider in the same step can't
    // activate the object again.
    m_IsActivated = m_ActiveTimer >= Duration();
    if (m_IsActivated) OnActivated();
}

void TimedVisitTrigger::OnExit(engine::Collider& other)
{
    if (!m_IsActivated && IsHero(other)) m_Ring->ShowProgress(false);
}

}
