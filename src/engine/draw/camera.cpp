/*
 * Relates a camera's picture to the world and picks the main camera. HalfSizeAt gives the visible
 * extent for both projections; ToScreen, ToWorld, RayAt and Sees build on it, so a change there
 * affects all of them. They work in the object's local axes, with Z pointing ahead. OnEnable puts
 * a camera into the list of Drawing that Main searches, and OnDisable takes it out.
 */
#include "engine/draw/camera.h"

#include "engine/base/fields.h"
#include "engine/base/services.h"
#include "engine/draw/drawing.h"
#include "engine/draw/model_view.h"

namespace engine {

// Skips cameras that draw into a target or lie on the model view's layer. The first one with the
// tag wins at once; otherwise the lowest depth wins, and on a tie the earlier in the list.
Camera* Camera::Main()
{
    static const engine::Name tag{"MainCamera"};
    Camera* main = nullptr;
    for (Camera* camera : The<Drawing>().Cameras()) {
        if (camera->m_Target || camera->Object().Layer() == ModelView::Layer()) continue;
        if (camera->Object().Tag() == tag) return camera;
        if (!main || camera->m_Depth < main->m_Depth) main = camera;
    }
    return main;
}

void LayersField(Archive& a, const char* name, LayerMask& layers)
{
    std::vector<std::string> names;
    // All layers are written as an empty list, which leaves the mask as it was when it is read.
    if (!a.IsReading() && layers != AllLayers) {
        for (int i = 0; i < 32; ++i) {
            if (layers >> i & 1) names.push_back(LayerName(i).Text());
        }
    }
    a(name, names);
    if (!a.IsReading() || names.empty()) return;
    layers = 0;
    for (const std::string& layer : names) layers |= 1u << LayerNumber(engine::Name(layer));
}

void Camera::Fields(Archive& a)
{
    a("depth", m_Depth)("clear", m_Clear)("background", m_Background);
    a("fov", m_Fov)("size", m_OrthographicSize)("near", m_Near)("far", m_Far);
    LayersField(a, "layers", m_Layers);
}

void Camera::OnEnable() { The<Drawing>().Add(*this); }
void Camera::OnDisable() { The<Drawing>().Remove(*this); }

void Camera::AddEffect(Scope& scope, MaterialRef effect)
{
    if (!effect || !scope.IsOpen()) return;
    m_Effects.push_back(effect);
    scope.AtEnd([camera = Ref<Camera>(this), effect] {
        if (camera) std::erase(camera->m_Effects, effect);
    });
}

Vec2 Camera::PictureSize() const
{
    return m_Target ? Vec2{float(m_Target->Width()), float(m_Target->Height())} : WindowSize();
}

Vec2 Camera::HalfSizeAt(float depth) const
{
    const Vec2 size = PictureSize();
    // Without perspective, `depth` has no effect. With 60 degrees at depth 10, `up` is tan(30°) ·
    // 10 = 5.77, and a 720 × 1440 picture extends 2.89 to the right.
    const float up = m_OrthographicSize > 0 ? m_OrthographicSize : std::tan(Radians(Fov()) / 2) * depth;
    return {up * size.X / std::max(size.Y, 1.f), up};
}

Vec3 Camera::ToScreen(Vec3 world) const
{
    const Vec3 local = Object().Rotation().Inverse() * (world - Object().Position());
    // Without the absolute value, points behind the camera would appear mirrored; the minimum
    // prevents a division by zero in the camera's own plane.
    const Vec2 edge = HalfSizeAt(std::max(std::abs(local.Z), 1e-4f)), half = PictureSize() / 2;
    return {half.X + local.X / edge.X * half.X, half.Y + local.Y / edge.Y * half.Y, local.Z};
}

Vec3 Camera::ToWorld(Vec3 screen) const
{
    const Vec2 edge = HalfSizeAt(screen.Z), half = PictureSize() / 2;
    const Vec3 local{(screen.X / half.X - 1) * edge.X, (screen.Y / half.Y - 1) * edge.Y, screen.Z};
    return Object().Position() + Object().Rotation() * local;
}

PointRay Camera::RayAt(Vec2 screen) const
{
    const Vec3 from = ToWorld({screen.X, screen.Y, 0}), to = ToWorld({screen.X, screen.Y, 1});
    return {from, Normalize(to - from)};
}

bool Camera::Sees(Vec3 centre, float radius) const
{
    const Vec3 local = Object().Rotation().Inverse() * (centre - Object().Position());
    if (local.Z + radius < m_Near || local.Z - radius > m_Far) return false;
    if (m_OrthographicSize > 0) {
        const Vec2 edge = HalfSizeAt(1);
        return std::abs(local.X) - radius < edge.X && std::abs(local.Y) - radius < edge.Y;
    }
    // With perspective, the sphere is visible unless it is completely outside one of the view's side planes.
    const Vec2 edge = HalfSizeAt(1);
    const auto isWithin = [&](float side, float slope) {
        // Distance of the centre from the side plane, positive outside; std::abs covers both sides
        // at once. With slope 1, side 3 and Z 1 it is 2 / 1.41 = 1.41: radius 2 is visible, radius
        // 1 is not.
        return (std::abs(side) - local.Z * slope) / std::sqrt(1 + slope * slope) < radius;
    };
    return isWithin(local.X, edge.X) && isWithin(local.Y, edge.Y);
}

}
