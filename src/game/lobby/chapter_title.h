#pragma once
#include "engine/draw/renderer.h"
#include "game/scene/camera_moves.h"
#include "game/scene/main_ui_scene.h"

#include <array>

namespace game {

// Writes over the map which chapter it shows, and gives the scene the colours of the difficulty.
class SceneChapterUpdate : public engine::Component {
public:
    void Fields(Archive& a) override;
    void OnCreate() override { m_SceneSetting = &Object().Need<NavSceneSetting>(); }
    void OnFrame(float elapsed) override;

private:
    engine::Tied<engine::Text3D> m_ChapterTitle, m_ChapterFont; // the number, and the word above it
    Ref<NavSceneSetting> m_SceneSetting;
    std::vector<std::string> m_Ambient; // of the normal and of the hard chapters
    int m_Chapter = 0, m_CurrentDiff = 0;
};

// The arrow over the stage that comes next.
class StageArrowTitle : public LookCamera {
public:
    void SwitchToNormal() { Switch(false); }
    void SwitchToBoss() { Switch(true); }
    void SetTitle(const std::string& title) { m_StageTitle->SetText(title); }
    void SetAside(bool isRight); // the title with its plate beside the arrow, not above it
    void Show(const std::array<Vec3, 2>& pos); // where the stage is, and how large the arrow
    void Hide() { Object().SetActive(false); }
    void CloseAni();

    void Fields(Archive& a) override;

private:
    void Switch(bool isBoss);
    engine::Tied<> m_Boss, m_Normal;
    engine::Tied<engine::Text3D> m_StageTitle;
};

}
