#pragma once
#include "game/scene/main_ui_scene.h"
#include "game/scene/multi_lits.h"

#include <array>
#include <optional>

// What else scenes between battles may hang on their lamps, rooms and cameras.
namespace game {

// On the camera: a sky for each time of the lobby's day. All three or none.
class MainUISkyboxSetting : public engine::Component {
public:
    void Fields(Archive& a) override { a("_sky_Morn", m_Sky[0])("_sky_Dusk", m_Sky[1])("_skyNight", m_Sky[2]); }
    void OnFrame(float elapsed) override;

private:
    std::array<Color, 3> m_Sky{Color{0, 0, 0, 0}, Color{0, 0, 0, 0}, Color{0, 0, 0, 0}}; // clear: not set
};

class MainLightDir : public engine::Component { // on a light: it stands lower at dusk
public:
    void Fields(Archive& a) override { a("defaultLightDir", m_DefaultLightDir)("duskLightDir", m_DuskLightDir); }
    void OnFrame(float elapsed) override;

private:
    Vec3 m_DefaultLightDir{50, -35, 0}, m_DuskLightDir{28, -60, 0}; // degrees
};

// The ground bends away from the camera.
class MainUIGlobalSet : public engine::Component {
public:
    void Fields(Archive& a) override { a("bend", m_Bend); }
    void OnEnable() override;
    void OnDisable() override;

private:
    engine::Vec4 m_Bend;
};

class MainUIMultiLits : public MultiLitsSet { // lit in the lobby's night
public:
    void OnPhysics(float elapsed) override;
};

// The chapter map's colours by a switch: the hard ones while it is on.
class FacilitySet : public engine::Component {
public:
    void Toggle(bool isOn);
    void Fields(Archive& a) override
    {
        a("esayAmbient", m_EsayAmbient)("hardAmbient", m_HardAmbient)("setting", m_Setting);
    }

private:
    std::string m_EsayAmbient, m_HardAmbient;
    engine::Tied<NavSceneSetting> m_Setting;
};

// Rooms behind windows: each colours the walls that belong to it.
class RoomArtsSetting : public engine::Component {
public:
    struct RoomSetData {
        std::vector<engine::Tied<engine::Renderer>> roomMats;
        Color roomCol;
        engine::Vec4 roomArea;
        void Fields(Archive& a) { a("roomMats", roomMats)("roomCol", roomCol)("roomArea", roomArea); }
    };
    void Fields(Archive& a) override { a("roomDatas", m_RoomDatas); }
    void OnEnable() override;

private:
    std::vector<RoomSetData> m_RoomDatas;
};

// A stage for a single thing: its own time of day, and the shaders know where one looks.
class LotterySceneSetting : public engine::Component {
public:
    void Fields(Archive& a) override { a("styleScene", m_StyleScene)("lookatPoint", m_LookatPoint); }
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    std::string m_StyleScene;
    engine::Tied<engine::SceneObject> m_LookatPoint;
};

// One lamp for all that stands below this.
class CityPrefabLightSet : public engine::Component {
public:
    void Fields(Archive& a) override { a("lightPos", m_LightPos)("simpleLight", m_SimpleLight); }
    void OnCreate() override { m_Renderers = Object().AllBelow<engine::MeshRenderer>(engine::Inactive::Too); }
    void OnFrame(float elapsed) override;

private:
    engine::Tied<engine::SceneObject> m_LightPos;
    engine::Vec4 m_SimpleLight;
    std::vector<engine::MeshRenderer*> m_Renderers; // below it, so they live as long
};

}
