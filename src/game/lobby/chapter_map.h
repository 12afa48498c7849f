#pragma once
#include "game/core/enums/states.h"
#include "game/lobby/scene_chapter.h"

namespace game {

// The map in the lobby's scene. It shows how far the player is in the selected difficulty.
class ChapterMap {
public:
    int GetSelectDiff() const { return m_SelectDiff; }                // see StageDifficulty
    void SetSelectDiff(int difficulty) { m_SelectDiff = difficulty; } // without showing its map
    void SwitchDiff(int difficulty);

    SceneChapter& Scene() { return m_SelectDiff == StageDifficulty::Normal ? m_Normal : m_Diff; }
    void RecordSceneAllData();        // both difficulties show the newest chapter
    void InitSceneCtrl();             // starts to load the maps, each time the lobby's scene has loaded
    bool BattleLineLoadComplet();     // true: loaded, and the camera is above the current map
    bool CheckSceneChapterProgress(); // true: the map shows the newest chapter
    void UpDateSceneChapterProgress();
    void HideLine() { Scene().HideLine(); }
    void MoveNextChapter(); // the camera moves to the newest chapter

private:
    void Show(bool areAllPassed);

    int m_SelectDiff = StageDifficulty::Normal;
    SceneChapter m_Normal{StageDifficulty::Normal}, m_Diff{StageDifficulty::Hard};
};

}
