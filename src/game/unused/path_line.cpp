/*
 * Builds the road from the children of "Points" and colours it by progress. OnCreate makes one
 * line between each pair of neighbouring points, so stretch 0 joins stages 1 and 2; stages count
 * from 1, points and stretches from 0. Animations change stretches through Fill and finish in
 * Arrive, which moves the arrow and fires the event. DrawPathLine and ChapterCarAni work
 * independently of the road.
 */
#include "game/unused/path_line.h"

#include "engine/motion/tween.h"
#include "engine/world/world.h"
#include "game/lobby/chapter_events.h"

#include <algorithm>

namespace game {

using engine::Lerp;

void PathPoint::SetPointCol(int current) const
{
    // With current 2, points 0 and 1 get 1, point 2 gets 2 and later points get 0.
    const int state = _index == current ? 2 : _index < current;
    if (auto* shown = Object().Get<engine::Renderer>()) shown->Override("_PointState", float(state));
}

// ---- The road

void PathLine::Fields(Archive& a)
{
    a("unLockCol", m_UnLockCol)("progressCol", m_ProgressCol)("lineWidth", m_LineWidth);
}

void PathLine::OnCreate()
{
    const engine::SceneObject* points = Object().Find("Points");
    if (!points) return;
    for (engine::SceneObject* point : points->Children()) {
        m_Points.push_back(&point->Add<PathPoint>());
        m_Points.back()->_index = int(m_Points.size()) - 1;
    }
    const auto width = [&](size_t point) { // the road becomes narrower towards its end
        const float t = std::min(float(point) / float(std::max<size_t>(m_Points.size() - 1, 1)), 1.f);
        // Smooth interpolation that is flat at both ends. With five points and widths 0.3 and
        // 0.15, the point with index 2 has t = 0.5 and a width of 0.225. The limit on t matters
        // for the last section, which asks for one point past the end.
        return m_LineWidth.X + (m_LineWidth.Y - m_LineWidth.X) * t * t * (3 - 2 * t);
    };
    for (size_t i = 1; i < m_Points.size(); ++i) {
        auto& line = The<engine::World>().Make("Path", &Object()).Add<engine::Line>();
        const Vec3 ends[] = {m_Points[i - 1]->Object().Position(), m_Points[i]->Object().Position()};
        line.SetPoints(ends);
        line.SetWidth(width(i), width(i + 1));
        // Must come before Fill, which accesses the stretch by index.
        m_Stretches.push_back({&line});
        Fill(i - 1, 0);
    }
}

void PathLine::Fill(size_t stretch, float done)
{
    // Done and the colour change together here, so Progress matches what is drawn.
    m_Stretches[stretch].Done = done;
    const engine::Color color = Lerp(m_UnLockCol, m_ProgressCol, done);
    m_Stretches[stretch].Line->SetColors(color, color);
}

void PathLine::SetCurrentPoint(int stage)
{
    for (const auto& point : m_Points) point->SetPointCol(stage - 1);
}

void PathLine::SetProgress(int stage)
{
    // The comparison becomes 0 or 1. Stage 3 completes stretches 0 and 1; stage 1 completes none.
    for (size_t i = 0; i < m_Stretches.size(); ++i) Fill(i, int(i) <= stage - 2);
}

engine::Tween PathLine::Advance(size_t stretch, float seconds)
{
    // Starts from the present value of Done, so a partly filled stretch continues from there.
    return engine::TweenTo(
               m_Scope, [this, stretch] { return m_Stretches[stretch].Done; },
               [this, stretch](float done) { Fill(stretch, done); }, 1.f, seconds)
        .Ease(engine::Ease::Linear);
}

void PathLine::Arrive(int stage, const Arrow& arrow) const
{
    if (arrow) arrow(GetStagePos(stage));
    Fire(SceneChapterUpDateCompletEvent{});
}

void PathLine::ProgressAni(int stage, Arrow arrow)
{
    SetCurrentPoint(stage);
    const int stretches = std::min(stage - 1, int(m_Stretches.size()));
    // Stage 1 has no road before it, so the arrow is placed at once.
    if (stretches < 1) return Arrive(stage, arrow);
    SetProgress(1);
    engine::Sequence sequence(m_Scope);
    // The stretches fill one after another and share the time: stage 5 has four stretches of 0.2
    // seconds each.
    for (int i = 0; i < stretches; ++i) sequence.Add(Advance(size_t(i), 0.8f / float(stretches)));
    sequence.Call([this, stage, arrow = std::move(arrow)] { Arrive(stage, arrow); });
}

void PathLine::MoveNextProgress(int stage, Arrow arrow)
{
    // Outside this range there is no stretch to fill, and neither the arrow nor the event is
    // triggered.
    if (stage < 2 || stage - 2 >= int(m_Stretches.size())) return;
    Advance(size_t(stage - 2), 1).Then([this, stage, arrow = std::move(arrow)] {
        SetCurrentPoint(stage);
        Arrive(stage, arrow);
    });
}

float PathLine::GetArrowSize(int stage) const
{
    // Grows evenly with the stage: with seven points, stage 1 gives 1 and stage 7 gives 1.6.
    return 1 + 0.7f / float(std::max<size_t>(m_Points.size(), 1)) * float(stage - 1);
}

std::array<Vec3, 2> PathLine::GetStagePos(int stage) const
{
    const float size = GetArrowSize(stage);
    // Stages below 1 give the origin; a stage beyond the last point makes at() throw.
    return {stage < 1 ? Vec3() : m_Points.at(size_t(stage - 1))->Object().Position(), Vec3{size, size, size}};
}

Vec3 PathLine::GetLastStagePos() const { return m_Points.empty() ? Vec3() : m_Points.back()->Object().Position(); }

// ---- A growing line

void DrawPathLine::ActiveLine(bool value)
{
    // Ends an earlier run first, so repeated calls do not leave two timers. Progress is kept, and
    // a new run continues from it.
    m_Growing.End();
    if (!value) return;
    m_Growing.Begin();
    // The first step is immediate, so ten steps need nine intervals.
    LineAnim();
    m_Growing.Every(m_DrawSpeed, [this] { LineAnim(); });
}

void DrawPathLine::LineAnim()
{
    if (m_CurrNum < 1) SetLineAnim(std::min(m_CurrNum + 0.1f, 1.f));
}

void DrawPathLine::SetLineAnim(float progress)
{
    m_CurrNum = progress;
    if (auto* line = Object().Get<engine::Line>()) line->Override("_LineProgress", progress);
}

void DrawPathLine::ClearLine() { SetLineAnim(0); }

// ---- The car

void ChapterCarAni::OpenChapterForm(std::function<void()> callback)
{
    m_CallBack = std::move(callback);
    m_Camera->SetActive(true);
}

void ChapterCarAni::OpenChapter()
{
    // The callback runs while the car's camera is still active, and it stays stored for later
    // calls.
    if (m_CallBack) m_CallBack();
    m_Camera->SetActive(false);
}

bool ChapterCarAni::OnCall(engine::Name operation, const engine::CallValues&)
{
    // Callers use this text, so it must stay the same if the method is renamed.
    if (operation != engine::Name("OpenChapter")) return false;
    OpenChapter();
    return true;
}

}
