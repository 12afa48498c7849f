/*
 * Adapts cameras, lights and materials to the current scene style and to settings from the scene.
 * Some components ask MainUISceneSetting for the style on each frame or physics step, so they
 * follow a change without being told. The others write shader or material values when enabled, or
 * pass on an object's position each frame.
 */
#include "game/unused/lobby_lights.h"

#include "engine/draw/camera.h"
#include "engine/draw/material.h"
#include "game/core/enums/battles.h"

namespace game {

using namespace engine;

void MainUISkyboxSetting::OnFrame(float)
{
    const auto isSet = [](const Color& one) { return one.A > 0; };
    // The style's numeric value is the index, so the order of m_Sky must match the order of
    // SceneStyle.
    if (std::all_of(m_Sky.begin(), m_Sky.end(), isSet))
        Object().Need<Camera>().SetBackground(m_Sky.at(size_t(MainUISceneSetting::CurrentSceneStyle())));
}

void MainLightDir::OnFrame(float)
{
    Object().SetRotation(
        Euler(MainUISceneSetting::CurrentSceneStyle() == SceneStyle::Dusk ? m_DuskLightDir : m_DefaultLightDir));
}

void MainUIGlobalSet::OnEnable()
{
    The<Shaders>().Switch("BEND_ON", true);
    The<Shaders>().Switch("STYLEFOG_ON", false);
    The<Shaders>().Set("_Bend", m_Bend);
}

void MainUIGlobalSet::OnDisable()
{
    // The service may already be gone when the component is disabled, for example at shutdown.
    if (Has<Shaders>()) The<Shaders>().Set("_Bend", Vec4());
}

void MainUIMultiLits::OnPhysics(float)
{
    if (MainUISceneSetting::CurrentSceneStyle() == SceneStyle::Night) SetShaderLit();
}

void FacilitySet::Toggle(bool isOn) { m_Setting->SetAmbient(isOn ? m_HardAmbient : m_EsayAmbient); }

void RoomArtsSetting::OnEnable()
{
    for (const RoomSetData& room : m_RoomDatas) {
        for (const auto& wall : room.roomMats) {
            if (!wall) continue;
            // Each wall gets its own material, so rooms that share one can still differ in colour.
            wall->OwnMaterial().Set("_RoomCol", room.roomCol);
            wall->OwnMaterial().Set("_Room", room.roomArea);
        }
    }
}

void LotterySceneSetting::OnCreate()
{
    if (const auto style = IStyleScene::Load(m_StyleScene)) style->SetSceneStyle();
}

void LotterySceneSetting::OnFrame(float)
{
    // Without a point to look at, the shaders receive the origin.
    const Vec3 position = m_LookatPoint ? m_LookatPoint->Position() : Vec3();
    The<Shaders>().Set("_Playerpos", Vec4{position.X, position.Y, position.Z, 0});
}

void CityPrefabLightSet::OnFrame(float)
{
    if (!m_LightPos) return;
    const Vec3 position = m_LightPos->Position();
    // Only the position follows the lamp; W keeps the value from the scene.
    m_SimpleLight = {position.X, position.Y, position.Z, m_SimpleLight.W};
    for (MeshRenderer* one : m_Renderers) one->Override("_SimpleLight", m_SimpleLight);
}

}
