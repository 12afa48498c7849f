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

struct VOChapterInfo { // a chapter in one difficulty, as lists show it
    int ChapterId = 0, ChapterIndex = 0, Difficulty = 1;
    std::string ChapterName, ChapterIcon, Landscape;
    std::vector<VOStageInfo> VOStageInfoList;
    bool IsUnlock = false, IsTestChapter = false;
};

// The player's progress in the campaign, in two difficulties: 1 normal, 2 hard. ChapterMap shows it. The records are
// in the order in which their chapters and stages opened.
class ChapterManager : public SavedFeature<ChapterSave> {
public:
    ChapterManager();

    // Each saves and fires its event; a refusal fires it too, with FAILURE and the reason.
    void ChapterUnlock(int chapterId, int difficulty);
    void StageUnlock(int stageId);
    void StagePass(int stageId); // opens what is due after it

    int GetChapterIndexById(int chapterId) const; // 0 for 0
    int GetChapterIdByIndex(int chapterIndex) const;
    int GetPrevChapterId(int chapterId) const; // 0 before the first
    int GetNextChapterId(int chapterId) const; // 0 after the last
    bool IsChapterUnlock(int chapterId, int difficulty) const;
    int GetHighestUnlockChapterId(int difficulty) const; // 0 when none is open
    std::vector<VOChapterInfo> GetAllVOChapterInfo(int difficulty) const;

    int GetStageState(int stageId) const; // see StageState
    bool IsStagePassed(int stageId) const { return GetStageState(stageId) == StageState::Passed; }
    bool IsStagePassedByIndex(int, int stageId) const { return IsStagePassed(stageId); }
    bool IsStageUnlock(int stageId) const { return GetStageState(stageId) != StageState::Locked; }
    VOStageInfo GetVOStageInfo(int stageId) const { return VOStageInfo(stageId, GetStageState(stageId)); }
    int GetUnlockedHighestStageId(int difficulty) const; // the one opened last; 0 when there is none
    int GetPassHighestStageId(int difficulty) const; // the one passed last; the very first stage when there is none
    int GetStageToPlay(int difficulty) const;        // the one opened last; 0: passed, or none is open
    int GetNextStageId(int stageId) const;           // over the end of its chapter too; 0 after the last
    int GetPrevStageId(int stageId) const;           // −1 before the first
    std::string CheckStageUnlockStatus(int stageId) const; // why it may not be played; "" when it may
    std::vector<const DRChapterStage*> GetHasBossId(int chapterIndex, int difficulty) const;
    std::string GetStagePage(int stageId) const;                   // "2-3"
    std::vector<VOItemInfo> GetStageRewardList(int stageId) const; // what it brings, and what this battle brought

    // The stage that is being entered
    const DRChapterStage& GetCurrentStage() const;
    VOStageInfo GetCurrentStageInfo() const { return GetVOStageInfo(m_CurrentStageId); }
    int GetCurrentStageId() const { return m_CurrentStageId; }
    void SetCurrentStage(int stageId) { m_CurrentStageId = stageId; }
    int m_PassBoss = -1; // number of the boss stage passed last, until the map has shown it; −1: no boss

private:
    void Complete() override;
    void Listen() override;
    bool OpenWhatIsDue(); // whatever the rules allow and is not open yet; true: something was
    bool IsAllPassed(int chapterIndex, int difficulty) const;
    bool IsLastNormalPassed(int chapterIndex) const;
    bool IsPlayable(const DRChapterBase& chapter) const;
    void Open(const DRChapterBase& chapter, int difficulty);
    void Open(const DRChapterStage& stage);

    int m_CurrentStageId = Const::StageId::CHAPTER_SIMPLE_1_1;
};

}
