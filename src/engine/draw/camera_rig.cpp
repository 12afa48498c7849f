/*
 * Places the main camera once per frame from the virtual cameras. Enabled ones join CameraRig's
 * list, and Active picks the newest whose parent is not a mixing camera. Frame moves it, copies
 * its position, rotation, field of view and hidden layers to the main camera, and adds the shake
 * last. A mixing camera moves its live children itself and blends the results.
 */
#include "engine/draw/camera_rig.h"

#include "engine/base/clock.h"
#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/draw/model_view.h"
#include "engine/motion/timeline.h"
#include "engine/sound/sounds.h"
#include "engine/world/world.h"

namespace engine {

void VirtualCamera::Fields(Archive& a)
{
    a("follow", m_Follow)("lookAt", m_LookAt)("confiner", m_Confiner);
    a("framing", m_HasFraming)("distance", m_Distance)("damping", m_Damping)("fov", m_Fov);
    LayersField(a, "hides", m_HiddenLayers);
}

void VirtualCamera::OnEnable()
{
    // The camera may have been off for long, so it jumps to its goal instead of gliding there from
    // an old position.
    m_IsFresh = true;
    The<CameraRig>().m_Cameras.push_back(this);
}
void VirtualCamera::OnDisable() { std::erase(The<CameraRig>().m_Cameras, this); }

void VirtualCamera::Move(float elapsed)
{
    SceneObject& object = Object();
    // Must come before the goal is calculated, because the goal lies behind the followed object
    // along the new forward axis.
    if (m_LookAt) object.LookAt(m_LookAt->Position());
    if (!m_Follow || !m_HasFraming) return;
    const Vec3 goal = m_Follow->Position() - object.Forward() * m_Distance;
    // The gap is turned into the camera's own axes, so that right, up and forward can each have
    // their own damping.
    const Vec3 gap = object.Rotation().Inverse() * (goal - object.Position());
    const auto share = [&](float seconds) { // returns the part of the distance that the camera covers in this frame
        // The result does not depend on the frame rate. With a damping of 1 second, 0.5 seconds
        // leave 0.01^0.5 = 10 % of the gap, and another 0.5 seconds leave 10 % of that, which is 1
        // %.
        return m_IsFresh || seconds <= 0 ? 1 : 1 - std::pow(0.01f, elapsed / seconds);
    };
    Vec3 position = object.Position() +
                    object.Rotation() * (gap * Vec3{share(m_Damping.X), share(m_Damping.Y), share(m_Damping.Z)});
    m_IsFresh = false;
    // Applied after the damping, so the limit holds in every frame, even while the camera is still
    // gliding.
    if (m_Confiner && m_Confiner->IsLive()) position = m_Confiner->Nearest(position);
    object.SetPosition(position);
}

void MixingCamera::SetDistance(float metres)
{
    VirtualCamera::SetDistance(metres);
    for (auto* camera : Cameras()) camera->SetDistance(metres);
}
void MixingCamera::SetDamping(Vec3 seconds)
{
    VirtualCamera::SetDamping(seconds);
    for (auto* camera : Cameras()) camera->SetDamping(seconds);
}
void MixingCamera::SetConfiner(Collider* confiner)
{
    VirtualCamera::SetConfiner(confiner);
    for (auto* camera : Cameras()) camera->SetConfiner(confiner);
}
std::vector<VirtualCamera*> MixingCamera::Cameras() const
{
    std::vector<VirtualCamera*> cameras;
    for (const SceneObject* child : Object().Children()) {
        if (auto* camera = child->Get<VirtualCamera>()) cameras.push_back(camera);
    }
    return cameras;
}

void MixingCamera::SetWeight(int child, float weight)
{
    if (child < 0) return;
    // Children skipped by the resize get weight 0, the same value that Weight returns beyond the
    // end.
    if (size_t(child) >= m_Weights.size()) m_Weights.resize(size_t(child) + 1);
    m_Weights[size_t(child)] = std::max(weight, 0.f);
}
float MixingCamera::Weight(int child) const
{
    return child >= 0 && size_t(child) < m_Weights.size() ? m_Weights[size_t(child)] : 0;
}
void MixingCamera::Fields(Archive& a) { a("weights", m_Weights)("fov", m_Fov); }

void MixingCamera::Move(float elapsed)
{
    Vec3 position;
    Quat rotation;
    float sum = 0, fov = 0, max = 0;
    int i = 0;
    for (SceneObject* child : Object().Children()) {
        auto* camera = child->Get<VirtualCamera>();
        if (!camera || !camera->IsLive()) continue;
        camera->Move(elapsed);
        // The index counts live cameras only, so it differs from the child's position if an
        // earlier child is skipped. A camera with weight 0 has already moved and still uses up its
        // index.
        const float weight = Weight(i++);
        if (weight <= 0) continue;
        sum += weight;
        position += camera->Position() * weight;
        // Blends step by step: each camera gets its share of the sum so far. With weights 1, 1 and
        // 2, the second is blended in by 1/2 and the third by 2/4. The first is taken whole,
        // because there is nothing to blend with yet.
        rotation = sum == weight ? camera->Rotation() : Slerp(rotation, camera->Rotation(), weight / sum);
        fov += camera->Fov() * weight;
        if (weight > max) {
            max = weight;
            // The listener in CameraRig::Frame needs a single followed object: that of the
            // heaviest camera, or of the first one on a tie.
            SetFollow(camera->Follow());
        }
    }
    if (sum <= 0) return;
    m_Fov = fov / sum;
    m_Position = position / sum;
    m_Rotation = rotation;
}

void ImpulseSource::Fields(Archive& a) { a("strength", m_Strength); }
void ImpulseSource::Fire() { The<CameraRig>().Shake(m_Strength); }

void CameraRig::Shake(float strength)
{
    m_Strength = strength;
    m_ShakeLeft = 0.3f;
}

VirtualCamera* CameraRig::Active() const
{
    for (size_t i = m_Cameras.size(); i-- > 0;) {
        const SceneObject* parent = m_Cameras[i]->Object().Parent();
        if (!parent || !parent->Get<MixingCamera>()) return m_Cameras[i];
    }
    return nullptr;
}

void CameraRig::Frame()
{
    const auto& clock = The<Clock>();
    // The first frame has no earlier time to compare with, so nothing moves by time in it.
    float elapsed = m_LastGameTime < 0 ? 0 : float(clock.GameTime() - m_LastGameTime);
    m_LastGameTime = clock.GameTime();
    for (const Timeline* timeline : The<World>().All<Timeline>()) {
        const bool isInForm = timeline->Object().Layer() == ModelView::Layer();
        // A playing real-time timeline also moves the camera while game time stands still.
        if (timeline->IsRealTime() && timeline->IsPlaying() && !isInForm) elapsed = clock.RealElapsed();
    }

    Camera* camera = Camera::Main();
    VirtualCamera* active = Active();
    if (!camera) return;
    SceneObject& object = camera->Object();
    // Without an active virtual camera, the main camera uses its own settings again.
    camera->SetHiddenLayers(active ? active->HiddenLayers() : 0);
    camera->ReplaceFov(active ? active->Fov() : 0);
    if (active) {
        TryCall(active->Object().Name(), [&] { active->Move(elapsed); });
        object.SetPosition(active->Position());
        object.SetRotation(active->Rotation());
        const SceneObject* followed = active->Follow();
        // Sound is heard from the followed object's place, but left and right match the picture.
        The<Sounds>().SetListener(followed ? followed->Position() : active->Position(), active->Rotation());
    }
    if (m_ShakeLeft > 0) {
        if (elapsed > 0) { // during a pause the shake's offset does not change
            m_ShakeLeft -= elapsed;
            // The offset shrinks to nothing as time runs out: with strength 0.15 and 0.1 seconds
            // left, the scale is 0.15 · 0.1 / 0.3 = 0.05 metres.
            m_Shake = The<VisualRandom>().InCircle() * (m_Strength * Clamp01(m_ShakeLeft / 0.3f));
        }
        // Only done with an active virtual camera, which has just set the position anew. Otherwise
        // the offsets would add up from frame to frame and the camera would drift away.
        if (active) object.SetPosition(object.Position() + object.Rotation() * Vec3{m_Shake.X, m_Shake.Y, 0});
    }
}

}
