#pragma once
#include "game/core/constants.h"
#include "game/core/feature.h"
#include "game/save/views/stage_view.h"

#include <set>

namespace game {

struct DRChapterStage;

// The chapters that the player has opened, and the map on which they are chosen.
class ChapterManager : public Feature {
public:
    int m_SelectDiff = 1; // 1 normal, 2 hard

    const DRChapterStage& GetCurrentStage() const;
    void SetCurrentStage(int stageId) { m_CurrentStageId = stageId; }
    VOStageInfo GetCurrentStageInfo() const;
    bool IsStagePassedByIndex(int chapterIndex, int stageId) const { return m_Passed.contains(stageId); }
    void StagePass(int stageId) { m_Passed.insert(stageId); }

    void RecordSceneAllData() {}
    void InitSceneCtrl() {}                             // starts to load the chapter map
    bool BattleLineLoadComplet() const { return true; } // the map of the selected difficulty stands

private:
    int m_CurrentStageId = Const::StageId::CHAPTER_SIMPLE_1_1;
    std::set<int> m_Passed; // not saved yet
};

}
