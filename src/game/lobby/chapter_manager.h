#pragma once
#include "game/core/constants.h"
#include "game/core/enums/states.h"
#include "game/save/records/progress_records.h"
#include "game/save/saved_feature.h"
#include "game/save/views/stage_view.h"

#include <string>
#include <vector>

namespace game {

struct DRChapterBase;
struct DRChapterStage;

struct VOChapterInfo { // a chapter in one difficulty, for lists
    int ChapterId = 0, ChapterIndex = 0, Difficulty = 1;
    std::string ChapterName, ChapterIcon, Landscape;
    std::vector<VOStageInfo> VOStageInfoList;
    bool IsUnlock = false, IsTestChapter = false;
};

// The player's progress in the campaign, in two difficulties: 1 normal, 2 hard. ChapterMap shows it. The saved
// records are in the order in which the chapters and stages were unlocked.
class ChapterManager : public SavedFeature<ChapterSave> {
public:
    ChapterManager();

    // ChapterUnlock, StageUnlock and StagePass save and fire their event. If they refuse, the event has FAILURE and
    // the reason.
    void ChapterUnlock(int chapterId, int difficulty);
    void StageUnlock(int stageId);
    void StagePass(int stageId); // also unlocks all stages and chapters whose conditions are now met

    int GetChapterIndexById(int chapterId) const; // chapterId 0: returns 0
    int GetChapterIdByIndex(int chapterIndex) const;
    int GetPrevChapterId(int chapterId) const; // 0: no previous chapter
    int GetNextChapterId(int chapterId) const; // 0: no next chapter
    bool IsChapterUnlock(int chapterId, int difficulty) const;
    int GetHighestUnlockChapterId(int difficulty) const; // 0: no chapter is unlocked
    std::vector<VOChapterInfo> GetAllVOChapterInfo(int difficulty) const;

    int GetStageState(int stageId) const; // returns a value of StageState
    bool IsStagePassed(int stageId) const { return GetStageState(stageId) == StageState::Passed; }
    bool IsStagePassedByIndex(int, int stageId) const { return IsStagePassed(stageId); }
    bool IsStageUnlock(int stageId) const { return GetStageState(stageId) != StageState::Locked; }
    VOStageInfo GetVOStageInfo(int stageId) const { return VOStageInfo(stageId, GetStageState(stageId)); }
    int GetUnlockedHighestStageId(int difficulty) const;   // highest unlocked stage, passed or not; 0: no stage
    int GetPassHighestStageId(int difficulty) const;       // highest passed stage; no stage passed: the first stage
    int GetStageToPlay(int difficulty) const;              // last unlocked stage; 0: already passed, or no stage
    int GetNextStageId(int stageId) const;                 // can be in the next chapter; 0: no next stage
    int GetPrevStageId(int stageId) const;                 // −1: no previous stage
    std::string CheckStageUnlockStatus(int stageId) const; // why the stage cannot be played; empty: it can be
    std::vector<const DRChapterStage*> GetHasBossId(int chapterIndex, int difficulty) const;
    std::string GetStagePage(int stageId) const;                   // returns chapter and stage, such as "2-3"
    std::vector<VOItemInfo> GetStageRewardList(int stageId) const; // includes items collected in the current battle

    // The stage chosen last. ChosenBattle stores it.
    const DRChapterStage& GetCurrentStage() const;
    VOStageInfo GetCurrentStageInfo() const { return GetVOStageInfo(GetCurrentStageId()); }
    int GetCurrentStageId() const;
    void SetCurrentStage(int stageId);
    int m_PassBoss = -1; // number of the boss stage just passed, kept until the map shows its mark; −1: no such stage

private:
    void OnLoaded() override;
    void Subscribe() override;
    bool UnlockAvailable(); // unlocks all chapters and stages that the rules allow; true: at least one was unlocked
    bool IsAllPassed(int chapterIndex, int difficulty) const;
    bool IsLastNormalPassed(int chapterIndex) const;
    bool IsPlayable(const DRChapterBase& chapter) const;
    void Unlock(const DRChapterBase& chapter, int difficulty);
    void Unlock(const DRChapterStage& stage);
};

}
