/*
 * Draws the objects of one layer from above into a texture and hands it to the shaders that draw
 * the snow. A SnowEvent turns TRACK_ON on and, the first time, creates the camera with its
 * texture. From then on each frame publishes the texture and the camera's position, which together
 * with _CamScale tell a shader where a point of the ground lies in the picture.
 */
#include "game/scene/track_camera_setting.h"

#include "engine/draw/camera.h"
#include "engine/world/world.h"
#include "game/scene/style_scenes_setting.h"

namespace game {

using engine::Camera;
using engine::Shaders;

namespace {
constexpr const char* TrackLayer = "TrackLayer";
}

void TrackCameraSetting::OnEnable()
{
    The<Shaders>().Switch("TRACK_ON", false);
    m_Scope.On<SnowEvent>([this] { StartSnow(); });
}

void TrackCameraSetting::OnStart()
{
    // Clears just this layer's bit in the mask; the main camera's other layers stay as they are.
    if (Camera* main = Camera::Main()) main->SetLayers(main->Layers() & ~engine::Layers(TrackLayer));
}

void TrackCameraSetting::StartSnow()
{
    The<Shaders>().Switch("TRACK_ON", true);
    if (!m_TrackCam) m_TrackCam = &InitializeDecalCam(Object());
}

engine::SceneObject& TrackCameraSetting::InitializeDecalCam(engine::SceneObject& root)
{
    // With the default size of 10 the picture is 20 m wide, so 1024 pixels give about 51 per
    // metre.
    m_TrackRT = std::make_shared<engine::RenderTarget>(1024, 1024, false);
    return Make(root, "TrackCamera", TrackLayer, m_TrackRT);
}

engine::SceneObject& BaseRTCameraCreate::Make(engine::SceneObject& root, const char* name, const char* layer,
                                              std::shared_ptr<engine::RenderTarget> target) const
{
    engine::SceneObject& object = The<engine::World>().Make(name, &root);
    object.SetLocalPosition({});
    object.SetLocalRotation(engine::Euler(90, 0, 0));
    auto& camera = object.Add<Camera>();
    camera.SetBackground({0, 0, 0, 1});
    camera.SetLayers(engine::Layers(layer));
    camera.SetOrthographicSize(m_CameraSize);
    camera.SetDepth(-100);
    // A near plane behind the camera is possible because the view is orthographic: objects up to 2
    // m above the camera are drawn too.
    camera.SetNear(-2);
    camera.SetFar(90);
    camera.SetTarget(std::move(target));
    The<Shaders>().Set("_CamScale", m_CameraSize);
    return object;
}

void TrackCameraSetting::OnFrame(float)
{
    static const Name tracks{"_TrackTex"}, middle{"_CamPos"};
    if (!m_TrackCam) return;
    const Vec3 position = m_TrackCam->Position();
    auto& shaders = The<Shaders>();
    shaders.Set(tracks, m_TrackRT->Picture());
    shaders.Set(middle, engine::Vec4{position.X, position.Y, position.Z, 0});
}

void TrackCameraSetting::OnDisable()
{
    if (!Has<Shaders>() || !m_TrackCam) return;
    The<Shaders>().Switch("TRACK_ON", false);
    The<Shaders>().Set("_TrackTex", engine::TextureRef());
}

}
