#pragma once
#include "game/core/enums/states.h"
#include "game/lobby/scene_chapter.h"

namespace game {

// The map in the lobby's scene. It shows the player's progress in the selected difficulty.
class ChapterMap {
public:
    int GetSelectDiff() const { return m_SelectDiff; }                // returns a value of StageDifficulty
    void SetSelectDiff(int difficulty) { m_SelectDiff = difficulty; } // does not change the shown map
    void SwitchDiff(int difficulty);

    SceneChapter& Scene() { return m_SelectDiff == StageDifficulty::Normal ? m_Normal : m_Diff; }
    void RecordSceneAllData();        // stores the newest unlocked chapter of each difficulty as the one to show
    void InitSceneCtrl();             // starts loading the maps; called each time the lobby's scene has loaded
    bool BattleLineLoadComplet();     // true: maps loaded, and this call has moved the camera to the current map
    bool CheckSceneChapterProgress(); // true: the map shows the newest chapter
    void UpDateSceneChapterProgress();
    void HideLine() { Scene().HideLine(); }
    void MoveNextChapter(); // moves the camera to the newest unlocked chapter

private:
    void Show(bool areAllPassed);

    int m_SelectDiff = StageDifficulty::Normal;
    SceneChapter m_Normal{StageDifficulty::Normal}, m_Diff{StageDifficulty::Hard};
};

}
