#pragma once
#include "game/core/constants.h"
#include "game/core/feature.h"

namespace game {

struct DRChapterStage;

// The chapters that the player has opened, and the map on which they are chosen.
class ChapterManager : public Feature {
public:
    int m_SelectDiff = 1; // 1 normal, 2 hard

    const DRChapterStage& GetCurrentStage() const;
    void SetCurrentStage(int stageId) { m_CurrentStageId = stageId; }

    void RecordSceneAllData() {}
    void InitSceneCtrl() {}                             // starts to load the chapter map
    bool BattleLineLoadComplet() const { return true; } // the map of the selected difficulty stands

private:
    int m_CurrentStageId = Const::StageId::CHAPTER_SIMPLE_1_1;
};

}
