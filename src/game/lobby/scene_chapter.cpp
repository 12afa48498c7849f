/*
 * Loads a difficulty's chapter maps and stages what happens on them: the path, the arrow above a
 * stage and the camera's move to a new chapter. InitChapter loads up to two maps, into m_Current
 * and m_Next; the methods that draw or move work on m_Current and do nothing while it is empty.
 * MoveNextChapter makes m_Next the current map. Movements run in m_MotionScope, so restarting that
 * scope stops the arrow and the camera together.
 */
#include "game/lobby/scene_chapter.h"

#include "engine/base/assets.h"
#include "engine/draw/camera.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/core/asset_names.h"
#include "game/core/enums/states.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/chapter_title.h"
#include "game/scene/multi_lits.h"

#include <cmath>

namespace game {

using engine::SceneObject;
using engine::Template;
using engine::World;

void SceneChapter::RecordSceneData()
{
    const auto& chapters = The<ChapterManager>();
    const int newest = chapters.GetUnlockedHighestStageId(m_Diff);
    // Without an unlocked stage the stored indices stay as they were.
    if (!newest) return;
    const DRChapterStage& stage = GetDRChapterStage(newest);
    m_SceneChapterIndex = stage.Chapter;
    // A passed stage moves the index on by one: if stage 5 is the newest and passed, 6 is stored;
    // if it is not passed, 5 is stored.
    m_SceneStageIndex = stage.StageNumber + (chapters.IsStagePassed(newest) ? 1 : 0);
}

void SceneChapter::InitChapter()
{
    const auto& chapters = The<ChapterManager>();
    const int newest = chapters.GetChapterIndexById(chapters.GetHighestUnlockChapterId(m_Diff));
    m_Loading.Begin();
    m_MotionScope.End();
    m_Current = m_Next = nullptr;
    m_Gate.emplace("loading the chapter maps");
    if (newest == 0) return;
    // Nothing was recorded yet, so the newest chapter is shown from its first stage.
    if (m_SceneChapterIndex == 0) {
        m_SceneChapterIndex = newest;
        m_SceneStageIndex = 1;
    }

    // `line` is a pointer to a member: it tells the callback whether to fill m_Current or m_Next
    // once the map has arrived.
    const auto load = [this](int chapter, Ref<BattleLineManager> SceneChapter::*line) {
        const std::string name = AssetUtility::GetChapterMapAsset(Format("ChapterMap_{0}_{1}", m_Diff, chapter));
        const auto map = The<engine::Assets>().Load<Template>(name);
        const engine::LoadPromise promise = m_Gate->Await(name);
        m_Loading.When(map, [this, promise, chapter, line](const engine::Asset<Template>& loaded) {
            SceneObject& object = loaded ? The<World>().Make(*loaded.Get()) : The<World>().Make("ChapterMap");
            if (!loaded) object.SetPosition({0, 0, -200}); // out of view; the error was logged
            this->*line = &object.Add<BattleLineManager>();
            (this->*line)->Init(chapter, m_Diff);
            promise.Succeed();
        });
    };
    load(m_SceneChapterIndex, &SceneChapter::m_Current);
    // m_Next stays empty if the shown chapter is already the newest, which is how MoveNextChapter
    // knows that there is nowhere to go.
    if (newest != m_SceneChapterIndex) load(newest, &SceneChapter::m_Next);
    m_ArrowAsset = The<engine::Assets>().Load<Template>(AssetUtility::GetChapterMapAsset("LevelArrow"));
    m_Gate->Await("the arrow", m_ArrowAsset);
}

void SceneChapter::PlaceCamera()
{
    if (engine::Camera* camera = engine::Camera::Main(); camera && m_Current)
        camera->Object().SetPosition(m_Current->GetCameraPoint());
}

void SceneChapter::ShowLine(bool areAllPassed, int passedBoss, const DRChapterStage* next)
{
    if (!m_Current) return;
    // The callback keeps its own reference to the line, so the boss mark goes to the map whose
    // path was drawn even if m_Current changes meanwhile. `next` is kept as a plain pointer, so
    // the row must outlive the animation.
    m_Current->ActivePoint(m_SceneStageIndex, areAllPassed, [this, line = m_Current, passedBoss, next] {
        if (passedBoss != -1) line->PassBoss(passedBoss);
        if (next) ShowArrow(*next);
    });
}

void SceneChapter::ShowArrow(const DRChapterStage& stage)
{
    if (!m_Current || !m_ArrowAsset) return;
    if (m_Arrow) m_Arrow->Destroy();
    SceneObject& arrow = The<World>().Make(*m_ArrowAsset.Get(), &m_Current->Object());
    m_Arrow = &arrow;
    const Vec3 position = m_Current->GetStagePos(m_SceneStageIndex) + Vec3{0, 0.9f, 0};
    arrow.SetPosition(position);
    arrow.SetScale({1, 1, 1});
    if (const engine::Camera* camera = engine::Camera::Main()) {
        constexpr float cameraShare = 0.15f; // share of the distance to the camera, so that no roof covers the arrow
        arrow.SetRotation(camera->Object().Rotation());
        arrow.SetPosition(position + (camera->Object().Position() - position) * cameraShare);
        // Shrinking by the same share keeps the apparent size: at a distance of 20 the arrow moves
        // 3 units closer and is drawn at 0.85 of its scale.
        arrow.SetScale(Vec3{1, 1, 1} * (1 - cameraShare));
    }
    // The lamps would only light up in the next step, so that the arrow's title would first be dark.
    if (auto* lamps = arrow.Get<MultiLitsSet>()) lamps->SetShaderLit();
    if (auto* title = arrow.Get<StageArrowTitle>()) {
        title->SetTitle(stage.StageTitle);
        const Vec3 stagePosition = m_Current->GetStagePos(m_SceneStageIndex);
        const Vec3 offset = m_Current->GetStagePos(m_SceneStageIndex + 1) - stagePosition;
        // Above 0 if the path came from smaller X. From X = 2 to X = 5 this is 3, so SetTitleSide
        // gets true. At the first stage, or with a difference of at most 1, the stage's position
        // relative to the camera point decides instead.
        const float previousOffset =
            m_SceneStageIndex > 1 ? stagePosition.X - m_Current->GetStagePos(m_SceneStageIndex - 1).X : 0;
        if (offset.Z > std::abs(offset.X)) // the path continues upwards: put the title on the side without a path
            title->SetTitleSide(std::abs(previousOffset) > 1 ? previousOffset > 0
                                                             : stagePosition.X < m_Current->GetCameraPoint().X);
        stage.StageType == StageType::Boss ? title->SwitchToBoss() : title->SwitchToNormal();
    }
    // Starts from the arrow's present local position, so it must follow the placement above. The
    // arrow swings 1.5 units up and back until m_MotionScope is restarted or ended.
    engine::LocalMoveTo(m_MotionScope, arrow, arrow.LocalPosition() + Vec3{0, 1.5f, 0}, 0.7f)
        .Ease(engine::Ease::InOutSine)
        .RealTime()
        .Loop(engine::Yoyo);
}

void SceneChapter::HideLine()
{
    // Ends the arrow's movement before the arrow itself is destroyed.
    m_MotionScope.Begin();
    if (m_Arrow) m_Arrow->Destroy();
    if (m_Current) m_Current->Hide();
}

// Calls `onArrival` after the camera's move, or at once if there is no camera. Without a next map
// it only records the newest stage, and `onArrival` is not called.
void SceneChapter::MoveNextChapter(std::function<void()> onArrival)
{
    RecordSceneData();
    if (!m_Next) return;
    // Begin ends the movement of the arrow. The path of the passed chapter stays visible.
    m_MotionScope.Begin();
    m_Current = std::exchange(m_Next, nullptr); // set before the camera moves, because the move can be interrupted
    engine::Camera* camera = engine::Camera::Main();
    if (!camera) return onArrival();
    m_CameraTween = engine::MoveTo(m_MotionScope, camera->Object(), m_Current->GetCameraPoint(), 2)
                        .Ease(engine::Ease::InOutCubic)
                        .Then(std::move(onArrival));
}

}
