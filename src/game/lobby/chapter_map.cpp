/*
 * Keeps a map for each difficulty and passes requests to the selected one. A refresh places the
 * camera, hides the old line and then calls Show, which combines the saved progress with the
 * visible chapter. A move to the next chapter hands Show over as a callback instead.
 */
#include "game/lobby/chapter_map.h"

#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_events.h"
#include "game/lobby/chapter_manager.h"

namespace game {

void ChapterMap::RecordSceneAllData()
{
    m_Normal.RecordSceneData();
    m_Diff.RecordSceneData();
}

void ChapterMap::InitSceneCtrl()
{
    m_Diff.InitChapter();
    m_Normal.InitChapter();
}

bool ChapterMap::BattleLineLoadComplet()
{
    if (!m_Normal.IsLoadComplete() || !m_Diff.IsLoadComplete()) return false;
    Scene().PlaceCamera();
    return true;
}

bool ChapterMap::CheckSceneChapterProgress()
{
    const auto& chapters = The<ChapterManager>();
    return !Scene().IsMoving() &&
           chapters.GetChapterIndexById(chapters.GetHighestUnlockChapterId(m_SelectDiff)) == Scene().ChapterIndex();
}

void ChapterMap::UpDateSceneChapterProgress()
{
    Scene().PlaceCamera();
    HideLine();
    // A chapter that is not the newest is shown with all its stages passed.
    const bool isNewest = CheckSceneChapterProgress();
    if (isNewest) Scene().RecordSceneData();
    Show(!isNewest);
}

void ChapterMap::Show(bool areAllPassed)
{
    auto& chapters = The<ChapterManager>();
    const int newest = chapters.GetUnlockedHighestStageId(m_SelectDiff);
    // The newest stage is handed on only if its number matches the scene's stage index.
    const bool isNext = !areAllPassed && newest && GetDRChapterStage(newest).StageNumber == Scene().StageIndex();
    // The exchange resets the boss number to -1, so its mark is requested only once.
    Scene().ShowLine(areAllPassed, std::exchange(chapters.m_PassBoss, -1),
                     isNext ? &GetDRChapterStage(newest) : nullptr);
    Fire(SceneChapterUpDateCompletEvent{});
}

void ChapterMap::SwitchDiff(int difficulty)
{
    HideLine(); // also stops the camera if it is moving to the next chapter
    m_SelectDiff = difficulty;
    UpDateSceneChapterProgress();
}

void ChapterMap::MoveNextChapter()
{
    Scene().MoveNextChapter([this] { Show(false); });
}

}
