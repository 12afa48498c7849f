#pragma once
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

#include <array>
#include <functional>
#include <vector>

// Another way to draw the road of a chapter: in sections, each with its own progress. Add PathLine to an object that
// has a child "Points" with one child for each stage.
namespace game {

class PathLine;

class PathPoint : public engine::Component { // marks the position of one stage on the chapter map
public:
    void SetPointCol(int current) const; // sets the stage's state for the shader: 0 locked, 1 unlocked, 2 current
    int _index = 0;                      // index in the chapter of the stage at this point; 0: the first stage
};

class PathLine : public engine::Component {
public:
    // The same parameters as StageArrowTitle::Show.
    using Arrow = std::function<void(const std::array<Vec3, 2>& stagePos)>;

    void SetCurrentPoint(int stage);
    void SetProgress(int stage);                      // marks the road on the map as completed up to this stage
    void ProgressAni(int stage, Arrow arrow);         // fills the road from stage 1 to `stage`, in 0.8 seconds
    void MoveNextProgress(int stage, Arrow arrow);    // fills only the section of the road that ends at `stage`
    std::array<Vec3, 2> GetStagePos(int stage) const; // position of the stage; scale of its arrow
    float GetArrowSize(int stage) const;
    Vec3 GetLastStagePos() const;
    float Progress(size_t stretch) const { return m_Stretches.at(stretch).Done; }

    void Fields(Archive& a) override;
    void OnCreate() override;

private:
    struct Stretch {
        Ref<engine::Line> Line;
        float Done = 0; // completed part of this section of the road, 0–1
    };
    void Fill(size_t stretch, float done);
    engine::Tween Advance(size_t stretch, float seconds);
    void Arrive(int stage, const Arrow& arrow) const;

    std::vector<Ref<PathPoint>> m_Points;
    std::vector<Stretch> m_Stretches;
    engine::Color m_UnLockCol{0.74f, 0.76f, 0.82f, 0.6f}, m_ProgressCol{1, 0.78f, 0.23f, 1};
    engine::Vec2 m_LineWidth{0.3f, 0.15f}; // width of the first section; width of the last
};

// After ActiveLine(true), draws its line in ten steps. ClearLine removes the line.
class DrawPathLine : public engine::Component {
public:
    void ActiveLine(bool value);
    void ClearLine();
    float Progress() const { return m_CurrNum; }
    void Fields(Archive& a) override { a("drawSpeed", m_DrawSpeed); }

private:
    void LineAnim();
    void SetLineAnim(float progress);
    Scope m_Growing;
    float m_DrawSpeed = 1; // not a speed: seconds between two steps of the animation that draws the path
    float m_CurrNum = 0;
};

// The car on the chapter map.
class ChapterCarAni : public engine::Component {
public:
    void SetStar() { Ani().Trigger("star"); }
    void SetLoop(bool play) { Ani().Set("loop", play); }
    void SetIdle() { Ani().Trigger("idle"); }
    void OpenChapterForm(std::function<void()> callback); // activates the car's camera; OpenChapter calls `callback`
    void ChangeCamera(bool enable) { m_Camera->SetActive(enable); }
    void OpenChapter();

    void Fields(Archive& a) override { a("camera", m_Camera); }
    bool OnCall(engine::Name operation, const engine::CallValues& values) override;

private:
    engine::Animator& Ani() const { return Object().Need<engine::Animator>(); }
    engine::PathRef<> m_Camera;
    std::function<void()> m_CallBack;
};

}
