#pragma once
#include "engine/draw/renderer.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"
#include "game/core/look_camera.h"

#include <array>

namespace game {

class NavSceneSetting;

// Shows the chapter's number above the map, and sets the colours of the scene for the difficulty.
class SceneChapterUpdate : public engine::Component {
public:
    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    engine::PathRef<engine::Text3D> m_ChapterTitle, m_ChapterFont; // the number; the word "Chapter" above it
    Ref<NavSceneSetting> m_SceneSetting;
    std::vector<std::string> m_Ambient; // colour settings for normal and for hard chapters
    int m_Chapter = 0, m_CurrentDiff = 0;
};

// The arrow above the next stage on the chapter map.
class StageArrowTitle : public LookCamera {
public:
    void SwitchToNormal() { Switch(false); }
    void SwitchToBoss() { Switch(true); }
    void SetTitle(const std::string& title) { m_StageTitle->SetText(title); }
    void SetTitleSide(bool isRight);           // places the title beside the arrow instead of above it
    void Show(const std::array<Vec3, 2>& pos); // `pos`: position of the stage, scale of the arrow
    void Hide() { Object().SetActive(false); }
    void CloseAni(); // shrinks the arrow until it is invisible

    void Fields(Archive& a) override;

private:
    void Switch(bool isBoss);
    engine::PathRef<> m_Boss, m_Normal;
    engine::PathRef<engine::Text3D> m_StageTitle;
};

}
