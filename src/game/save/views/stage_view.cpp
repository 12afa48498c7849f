#include "game/save/views/stage_view.h"

#include "engine/app/texts.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/records/progress_records.h"
#include "game/save/views/reward_view.h"

#include <algorithm>

namespace game {

VOStageInfo::VOStageInfo(const DBStageInfo& saved) : VOStageInfo(saved.stageId, saved.stageState) {}

VOStageInfo::VOStageInfo(int stageId, int stageState) : StageId(stageId), StageState(stageState)
{
    const DRChapterStage& row = GetDRChapterStage(stageId);
    ChapterIndex = row.Chapter;
    StageRoute = row.StageRoute;
    StageDifficulty = row.StageDifficulty;
    StageNumber = row.StageNumber;
    BranchStageUnlock = row.BranchStageUnlock;
    StageType = row.StageType;
    SceneConfigId = row.SceneConfigId;
    MonsterExhibitID = row.MonsterExhibit;
    BattleId = row.BattleId;
    MonsterInfo = row.MonsterInfo;
    RecommendBattle = row.RecommendBattle;
    RecommendRole = row.RecommendRole;
    TryRole = row.TryRole;
    StartPlotGroupID = row.StartPlotGroupID;
    EndPlotGroupID = row.EndPlotGroupID;
    SdkReportIndex = row.SdkReportIndex;
    EndAdSwitch = row.EndAdSwitch;
    MonsterTipId = row.BattleReadyPopup;

    StageName = engine::Text(engine::Format("text_name_stage_{0}_{1}", ChapterIndex, StageNumber));
    StageTitle = engine::Format("{0}-{1}", ChapterIndex, StageNumber);
    StageDesc = engine::Text(engine::Format("text_des_stage_{0}_{1}", ChapterIndex, StageNumber));
    ChapterName = GetDRChapterBaseByIndex(ChapterIndex).ChapterName;

    RewardCommon =
        RewardUtility::VORewardInfoListToVOUIItemInfoList(RewardUtility::ParseRewardInfo(row, row.RewardCommon));
    std::stable_sort(RewardCommon.begin(), RewardCommon.end(),
                     [](const VOUIItemInfo& a, const VOUIItemInfo& b) { return a.Quality > b.Quality; });
}

DailyMissionType GetDailyMissionType(int dailyMissionId)
{
    return std::max(GetDRDailyMissionBase(dailyMissionId).Type, DailyMissionType::NONE);
}

}
