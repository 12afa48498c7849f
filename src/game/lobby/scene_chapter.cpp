#include "game/lobby/scene_chapter.h"

#include "engine/base/assets.h"
#include "engine/draw/camera.h"
#include "engine/motion/tween.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/core/asset_names.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"

namespace game {

using engine::SceneObject;
using engine::Template;
using engine::World;

void SceneChapter::RecordSceneData()
{
    const auto& chapters = The<ChapterManager>();
    const int newest = chapters.GetUnlockedHighestStageId(m_Diff);
    if (!newest) return;
    const DRChapterStage& stage = GetDRChapterStage(newest);
    m_SceneChapterIndex = stage.Chapter;
    m_SceneStageIndex = stage.StageNumber + (chapters.IsStagePassed(newest) ? 1 : 0);
}

void SceneChapter::InitChapter()
{
    const auto& chapters = The<ChapterManager>();
    const int newest = chapters.GetChapterIndexById(chapters.GetHighestUnlockChapterId(m_Diff));
    m_Loading.Begin();
    m_Moving.End();
    m_Current = m_Next = nullptr;
    m_Gate.emplace("loading the chapter maps");
    if (newest == 0) return;
    if (m_SceneChapterIndex == 0) m_SceneChapterIndex = newest, m_SceneStageIndex = 1;

    const auto load = [this](int chapter, Ref<BattleLineManager> SceneChapter::*line) {
        const std::string name = AssetUtility::GetChapterMapAsset(Format("ChapterMap_{0}_{1}", m_Diff, chapter));
        const auto map = The<engine::Assets>().Load<Template>(name);
        const engine::Answer stands = m_Gate->Await(name);
        m_Loading.When(map, [this, stands, chapter, line](const engine::Asset<Template>& loaded) {
            SceneObject& object =
                loaded ? The<World>().Make(*loaded.Get()) : The<World>().Make("ChapterMap"); // logged by its loading
            object.SetPosition({60.f * float(chapter - 1), 0, 80.f * float(m_Diff - 1)});
            this->*line = &object.Add<BattleLineManager>();
            (this->*line)->Init(chapter, m_Diff);
            stands.Done();
        });
    };
    load(m_SceneChapterIndex, &SceneChapter::m_Current);
    if (newest != m_SceneChapterIndex) load(newest, &SceneChapter::m_Next);
}

void SceneChapter::PlaceCamera()
{
    if (engine::Camera* camera = engine::Camera::Main(); camera && m_Current)
        camera->Object().SetPosition(m_Current->GetCameraPoint());
}

void SceneChapter::ShowLine(bool areAllPassed, int passedBoss)
{
    if (!m_Current) return;
    m_Current->ActivePoint(m_SceneStageIndex, areAllPassed, [line = m_Current, passedBoss] {
        if (passedBoss != -1) line->PassBoss(passedBoss);
    });
}

void SceneChapter::ShowArrow(const std::string& title)
{
    if (!m_Current) return;
    if (m_Arrow) m_Arrow->Destroy();
    SceneObject& arrow = The<World>().Make("LevelArrow", &m_Current->Object());
    m_Arrow = &arrow;
    arrow.SetPosition(m_Current->GetStagePos(m_SceneStageIndex) + Vec3{0, 0.9f, 0});
    arrow.SetScale({1, 1, 1});
    if (const engine::Camera* camera = engine::Camera::Main()) arrow.SetRotation(camera->Object().Rotation());
    const Vec3 corners[] = {{0, 0, 0}, {-0.75f, 1, 0}, {0, 0.72f, 0}, {0.75f, 1, 0}};
    const uint32_t triangles[] = {0, 1, 2, 0, 2, 3, 0, 2, 1, 0, 3, 2};
    arrow.Add<engine::MeshRenderer>().SetMesh(engine::Mesh::Make(corners, triangles, {1, 0.9f, 0.55f, 0.8f}));
    SceneObject& sign = The<World>().Make("Title", &arrow);
    sign.SetLocalPosition({0, 1.7f, 0});
    auto& text = sign.Add<engine::Text3D>();
    text.SetText(title);
    text.SetSize(1.1f);
    // A plate behind the letters, or they are lost on the road.
    const float width = 0.3f * float(title.size()) + 0.25f, height = 0.75f, cut = 0.2f, behind = 0.02f;
    const Vec3 plate[] = {{-width, cut - height, behind}, {cut - width, -height, behind},
                          {width - cut, -height, behind}, {width, cut - height, behind},
                          {width, height - cut, behind},  {width - cut, height, behind},
                          {cut - width, height, behind},  {-width, height - cut, behind}};
    std::vector<uint32_t> fan;
    for (uint32_t i = 1; i + 1 < std::size(plate); ++i) fan.insert(fan.end(), {0, i + 1, i, 0, i, i + 1});
    sign.Add<engine::MeshRenderer>().SetMesh(engine::Mesh::Make(plate, fan, {0.08f, 0.1f, 0.16f, 0}));
    const Vec3 low = arrow.LocalPosition();
    engine::LocalMoveTo(m_Moving, arrow, low + Vec3{0, 1.5f, 0}, 0.7f)
        .Ease(engine::Ease::InOutSine)
        .RealTime()
        .Loop(engine::Yoyo);
}

void SceneChapter::HideLine()
{
    m_Moving.Begin();
    if (m_Arrow) m_Arrow->Destroy();
    if (m_Current) m_Current->Hide();
}

void SceneChapter::MoveNextChapter(std::function<void()> arrived)
{
    HideLine();
    RecordSceneData();
    if (!m_Next) return;
    m_Current = std::exchange(m_Next, nullptr); // whatever ends the move, this is where the player is now
    engine::Camera* camera = engine::Camera::Main();
    if (!camera) return arrived();
    engine::MoveTo(m_Moving, camera->Object(), m_Current->GetCameraPoint(), 2)
        .Ease(engine::Ease::InOutCubic)
        .Then(std::move(arrived));
}

}
