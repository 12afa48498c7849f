#pragma once
#include "game/scene/main_ui_scene.h"
#include "game/scene/multi_lits.h"

#include <array>
#include <optional>

// Components for lamps, rooms and cameras in scenes between battles.
namespace game {

// For a camera: a sky colour for each time of the lobby's day. Only used if all three are set.
class MainUISkyboxSetting : public engine::Component {
public:
    void Fields(Archive& a) override { a("_sky_Morn", m_Sky[0])("_sky_Dusk", m_Sky[1])("_skyNight", m_Sky[2]); }
    void OnFrame(float elapsed) override;

private:
    std::array<Color, 3> m_Sky{Color{0, 0, 0, 0}, Color{0, 0, 0, 0}, Color{0, 0, 0, 0}}; // transparent: not set
};

class MainLightDir : public engine::Component { // for a light: changes its direction at dusk
public:
    void Fields(Archive& a) override { a("defaultLightDir", m_DefaultLightDir)("duskLightDir", m_DuskLightDir); }
    void OnFrame(float elapsed) override;

private:
    Vec3 m_DefaultLightDir{50, -35, 0}, m_DuskLightDir{28, -60, 0}; // rotations of the light in degrees
};

// Makes the ground curve away from the camera.
class MainUIGlobalSet : public engine::Component {
public:
    void Fields(Archive& a) override { a("bend", m_Bend); }
    void OnEnable() override;
    void OnDisable() override;

private:
    engine::Vec4 m_Bend;
};

class MainUIMultiLits : public MultiLitsSet { // lamps that are only on during the lobby's night
public:
    void OnPhysics(float elapsed) override;
};

// Switches the colours of the chapter map; on: colours of the hard stages.
class FacilitySet : public engine::Component {
public:
    void Toggle(bool isOn);
    void Fields(Archive& a) override
    {
        a("esayAmbient", m_EsayAmbient)("hardAmbient", m_HardAmbient)("setting", m_Setting);
    }

private:
    std::string m_EsayAmbient, m_HardAmbient;
    engine::PathRef<NavSceneSetting> m_Setting;
};

// Rooms behind windows: each room sets the colour of its walls.
class RoomArtsSetting : public engine::Component {
public:
    struct RoomSetData {
        std::vector<engine::PathRef<engine::Renderer>> roomMats;
        Color roomCol;
        engine::Vec4 roomArea;
        void Fields(Archive& a) { a("roomMats", roomMats)("roomCol", roomCol)("roomArea", roomArea); }
    };
    void Fields(Archive& a) override { a("roomDatas", m_RoomDatas); }
    void OnEnable() override;

private:
    std::vector<RoomSetData> m_RoomDatas;
};

// For showing a single object: sets the time of day, and passes the camera's direction to shaders.
class LotterySceneSetting : public engine::Component {
public:
    void Fields(Archive& a) override { a("styleScene", m_StyleScene)("lookatPoint", m_LookatPoint); }
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    std::string m_StyleScene;
    engine::PathRef<engine::SceneObject> m_LookatPoint;
};

// Lights all child objects with the same lamp.
class CityPrefabLightSet : public engine::Component {
public:
    void Fields(Archive& a) override { a("lightPos", m_LightPos)("simpleLight", m_SimpleLight); }
    void OnCreate() override
    {
        m_Renderers = Object().FindAllInChildren<engine::MeshRenderer>(engine::Inactive::Include);
    }
    void OnFrame(float elapsed) override;

private:
    engine::PathRef<engine::SceneObject> m_LightPos;
    engine::Vec4 m_SimpleLight;
    std::vector<engine::MeshRenderer*> m_Renderers; // renderers of child objects, so these pointers stay valid
};

}
