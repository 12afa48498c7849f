/*
 * Applies a stage's configuration to the loaded scene by looking up scene objects by name, tag or
 * type. Init must run first: it stores the configuration, which the stage methods read without a
 * null check, and the references to the look-at point, style setting and camera. Those references
 * may be empty, and methods that need them then leave the scene as it is. The camera is steered
 * indirectly: the look-at point follows an object or is placed by hand.
 */
#include "game/battle/control/battle_scene_stuff_manager.h"

#include "engine/draw/camera_rig.h"
#include "engine/motion/particles.h"
#include "engine/motion/tween.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/actors/role_direction_guid.h"
#include "game/battle/control/battle_manager.h"
#include "game/data/config/game_config.h"
#include "game/data/sceneconfig/scene_config.h"
#include "game/scene/passages.h"
#include "game/scene/style_scenes_setting.h"
#include "game/scene/vcam.h"

namespace game {

using engine::Inactive;
using engine::SceneObject;
using engine::World;

void BattleSceneStuffManager::Init(const SaveBaseConfigInfo& sceneBaseConfig)
{
    m_SceneBaseConfig = &sceneBaseConfig;
    World& world = The<World>();
    m_LookAtPoint = world.First<LookatPoint>();
    m_StyleScenesSetting = world.First<StyleScenesSetting>();
    if (const SceneObject* camera = world.FindTagged("VirtualCamera"))
        m_VirtualCamera = camera->Get<engine::VirtualCamera>();
    // Has to come after the lookup of the look-at point, because CameraFollow does nothing without
    // one.
    CameraFollow(nullptr);
    The<engine::Shaders>().Set("_ShotLitPos", engine::Vec4{-1000000, -1000000, 0, 0}); // far away: lights nothing yet
}

void BattleSceneStuffManager::StageTriggerConfig()
{
    const SceneObject* triggers = The<World>().Find("触发器");
    if (!triggers) engine::Fail("未找到对象：触发器");
    const Texts& used = m_SceneBaseConfig->triggerNameList;
    // Each collider under the parent is set either on or off, including those on inactive objects,
    // so the result does not depend on how the scene was saved. Names must match the list exactly.
    for (auto* trigger : triggers->FindAllInChildren<engine::Collider>(Inactive::Include))
        trigger->SetEnabled(Contains(used, trigger->Object().Name()));
}

// ---- Passages: models that are shown or hidden together with the objects that block movement and paths there.

void BattleSceneStuffManager::SetNodeObsOrCol(const std::string& name, bool isActive)
{
    World& world = The<World>();
    const SceneObject* all = world.Find("碰撞体");
    SceneObject* found = world.Find(name);
    // Second attempt, below the common parent of the blocking objects. A name found in neither
    // place is skipped without an error.
    if (!found && all) found = all->Find(name);
    if (!found) return;
    // The qualifier is needed: inside the class, the plain name would find only this member and
    // not the free function that takes a scene object.
    game::SetNodeObsOrCol(*found, isActive);
}

void BattleSceneStuffManager::SceneModelConfig()
{
    for (const std::string& name : m_SceneBaseConfig->modeNameList) SetNodeObsOrCol(name, false);
}

void BattleSceneStuffManager::CloseIntersection()
{
    // The opposite of SceneModelConfig: showing these models also makes them block movement and
    // paths.
    for (const std::string& name : m_SceneBaseConfig->bossWarInfo.closeIntersectionNameList)
        SetNodeObsOrCol(name, true);
}

void BattleSceneStuffManager::SetDefaultGuidePoint()
{
    World& world = The<World>();
    if (auto* guide = world.First<RoleDirectionGuid>())
        guide->SetDefaultDirPoint(world.Find(m_SceneBaseConfig->guidPointName));
}

// ---- Time of day and weather

void BattleSceneStuffManager::SetStyleByLevel(const WeatherInfo& weather)
{
    StyleScenesSetting* setting = m_StyleScenesSetting.Get();
    if (!setting) return;
    setting->SetWeatherLevel(int(weather.weatherLevel));
    setting->SetSceneStyle(weather.artType);
}

void BattleSceneStuffManager::SetStyleByPresets(const WeatherInfo& weather)
{
    StyleScenesSetting* setting = m_StyleScenesSetting.Get();
    if (!setting) return;
    setting->SetWeatherStart(weather.openWeather);
    setting->SetWeatherFlash(weather.isOpenThunder);
    setting->SetSceneStyle(weather.styleScene);
    setting->SetIWeather(weather.iWeather);
}

void BattleSceneStuffManager::SetStyle(const WeatherInfo& weather)
{
    // Presets count only if both names are set. With a scene style but no weather preset, the
    // weather level decides.
    const bool hasPresets = !weather.styleScene.empty() && !weather.iWeather.empty();
    hasPresets ? SetStyleByPresets(weather) : SetStyleByLevel(weather);
}

void BattleSceneStuffManager::SetStyleScenesSetting() { SetStyle(m_SceneBaseConfig->weatherInfo); }
void BattleSceneStuffManager::SetBossWarStyleScenesSetting() { SetStyle(m_SceneBaseConfig->bossWarInfo.weatherInfo); }

void BattleSceneStuffManager::SetBossWarChangeStateStyleSceneSetting()
{
    const WeatherInfo& weather = m_SceneBaseConfig->bossWarInfo.bossChangeStateInfo.weatherInfo;
    // Unlike SetStyle, this applies both kinds. The order matters, because both set the scene
    // style and the one from the presets, coming last, wins.
    SetStyleByLevel(weather);
    SetStyleByPresets(weather);
}

void BattleSceneStuffManager::PlayBossWarChangeStateSceneEffect()
{
    for (const std::string& name : m_SceneBaseConfig->bossWarInfo.bossChangeStateInfo.effectObjNameList) {
        const SceneObject* effect = The<World>().Find(name);
        // Plays one particle system per name. Names without an object, and objects without
        // particles, are passed over.
        if (auto* particles = effect ? effect->FindInChildren<engine::ParticleSystem>() : nullptr) particles->Play();
    }
}

// ---- Camera

Vec3 BattleSceneStuffManager::LookAtPosition() const
{
    return m_LookAtPoint ? m_LookAtPoint->Object().Position() : Vec3{};
}

void BattleSceneStuffManager::SetLookAtPoint(Vec3 position)
{
    // Stored even if the scene has no look-at point, so that MainRolePoint still returns the start
    // position.
    m_MainRolePoint = position;
    if (m_LookAtPoint) m_LookAtPoint->Object().SetPosition(position);
}

void BattleSceneStuffManager::SetLookAtZ(float z)
{
    if (!m_LookAtPoint) return;
    const Vec3 position = m_LookAtPoint->Object().Position();
    m_LookAtPoint->Object().SetPosition({position.X, position.Y, z});
}

void BattleSceneStuffManager::SetCameraProperty()
{
    engine::VirtualCamera* camera = m_VirtualCamera.Get();
    if (!camera) return;
    const CameraPosType cameraPosition = The<BattleManager>().CameraPosType();
    if (!dynamic_cast<engine::MixingCamera*>(camera)) { // the cameras of a MixingCamera keep their own directions
        if (m_LookAtPoint) camera->Object().SetPosition(m_LookAtPoint->Object().Position());
        const float yaw = float(The<GameConfigComponent>().BattleConfigInfo().GetYAngleOffset(cameraPosition));
        // Only the yaw comes from the configuration. The pitch set in the scene is kept and the
        // roll becomes 0.
        const float pitch = EulerAngles(camera->Object().Rotation()).X;
        camera->Object().SetRotation(engine::Euler(pitch, yaw, 0));
    }
    // Picks the volume that limits the camera: LEFT gives CM_Volume_90, and a position not named
    // here gives CM_Volume_0. If the scene lacks that volume, the camera keeps its present limit.
    const char* volumeName = cameraPosition == CameraPosType::FORT    ? "CM_Volume_180"
                             : cameraPosition == CameraPosType::LEFT  ? "CM_Volume_90"
                             : cameraPosition == CameraPosType::RIGHT ? "CM_Volume_270"
                                                                      : "CM_Volume_0";
    if (const SceneObject* volume = The<World>().Find(volumeName))
        camera->SetConfiner(volume->Get<engine::Collider>());
}

void BattleSceneStuffManager::CameraFollow(SceneObject* followed)
{
    if (m_LookAtPoint) m_LookAtPoint->SetFollowTarget(followed);
}

void BattleSceneStuffManager::CameraFollowMainRole()
{
    if (const RoleBase* leader = The<BattleManager>().GetMainRole()) CameraFollow(&leader->Object());
}

void BattleSceneStuffManager::ZoomCamera(Scope& scope, float duration, float offsetDis, engine::Ease easeCurve)
{
    const Ref<engine::VirtualCamera> camera = m_VirtualCamera;
    if (!camera) return;
    // The limit is removed first, since it could hold the camera back while the distance changes.
    // It stays removed after the zoom, until SetCameraProperty sets one again.
    camera->SetConfiner(nullptr);
    if (!camera->HasFraming()) return;
    // The tween outlives this call, so both functions hold their own reference to the camera and
    // check it each time. The target is fixed at the start: from distance 10, an offset of -3 ends
    // at 7. Real time keeps the zoom going at its normal pace when game time is slowed.
    engine::TweenTo(
        scope, [camera] { return camera ? camera->Distance() : 0; },
        [camera](float distance) {
            if (camera) camera->SetDistance(distance);
        },
        camera->Distance() + offsetDis, duration)
        .Ease(easeCurve)
        .RealTime();
}

}
