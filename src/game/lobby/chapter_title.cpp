/*
 * Keeps the chapter display of the map scene in step with the map and animates the arrow over a
 * stage. SceneChapterUpdate asks ChapterMap for chapter and difficulty on each frame and writes
 * only what differs from its cached values. StageArrowTitle watches nothing itself: its callers
 * choose picture, title and side, and Show and CloseAni start the scale animations.
 */
#include "game/lobby/chapter_title.h"

#include "engine/app/texts.h"
#include "engine/motion/tween.h"
#include "game/lobby/chapter_map.h"
#include "game/scene/main_ui_scene.h"

namespace game {

void SceneChapterUpdate::Fields(Archive& a)
{
    a("chapterTitle", m_ChapterTitle)("chapterFont", m_ChapterFont)("ambient", m_Ambient);
}

void SceneChapterUpdate::OnCreate() { m_SceneSetting = &Object().Need<NavSceneSetting>(); }

void SceneChapterUpdate::OnFrame(float)
{
    auto& map = The<ChapterMap>();
    if (const int shown = map.Scene().ChapterIndex(); shown != m_Chapter) {
        m_Chapter = shown;
        m_ChapterTitle->SetText(std::to_string(shown));
    }
    if (map.GetSelectDiff() == m_CurrentDiff) return;
    m_CurrentDiff = map.GetSelectDiff();
    const bool isHard = m_CurrentDiff != StageDifficulty::Normal;
    // The flag serves as the index: 0 for normal, 1 for hard. `at` throws if the list has fewer
    // than two entries.
    m_SceneSetting->SetAmbient(m_Ambient.at(isHard));
    m_ChapterFont->SetText(engine::Text(isHard ? "text_chapter_caption_hard" : "text_chapter_caption"));
}

void StageArrowTitle::Fields(Archive& a) { a("boss", m_Boss)("normal", m_Normal)("stageTitle", m_StageTitle); }

void StageArrowTitle::Switch(bool isBoss)
{
    m_Boss->SetActive(isBoss);
    m_Normal->SetActive(!isBoss);
}

void StageArrowTitle::SetTitleSide(bool isRight)
{
    m_StageTitle->Object().SetLocalPosition({isRight ? 2.3f : -2.3f, 0.7f, 0});
}

void StageArrowTitle::Show(const std::array<Vec3, 2>& pos)
{
    Object().SetPosition(pos[0] + Vec3{0, 1.3f, 0});
    Object().SetActive(true);
    // Starts at 40% of the final size, so a scale of 1 grows from 0.4; OutBack overshoots the
    // target briefly before it settles.
    Object().SetLocalScale(pos[1] * 0.4f);
    engine::LocalScaleTo(m_Scope, Object(), pos[1], 0.2f).Ease(engine::Ease::OutBack);
}

void StageArrowTitle::CloseAni() { engine::LocalScaleTo(m_Scope, Object(), Vec3{0.01f, 0.01f, 0.01f}, 0.15f); }

}
