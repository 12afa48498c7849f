/*
 * Describes a stage from one of two sources: a chapter stage from its table row, or a daily
 * mission stage from data already prepared for it. Both paths fetch texts in the player's language
 * and leave the rewards sorted by quality. Heroes to lend stay as raw numbers in TryRole until
 * GetTryRoleInfoList creates them.
 */
#include "game/save/views/stage_view.h"

#include "engine/app/texts.h"
#include "game/core/enums/states.h"
#include "game/core/queries.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/save/records/progress_records.h"
#include "game/save/views/daily_mission_view.h"
#include "game/save/views/reward_rows.h"
#include "game/save/views/reward_view.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

// The sort is stable, so rewards of equal quality keep their given order: qualities 2, 5, 2 become
// 5, 2, 2 with the first 2 still ahead.
static void SortByQuality(std::vector<VOUIItemInfo>& cells)
{
    std::stable_sort(cells.begin(), cells.end(),
                     [](const VOUIItemInfo& a, const VOUIItemInfo& b) { return a.Quality > b.Quality; });
}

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

    // The text keys need ChapterIndex and StageNumber from above: chapter 3, stage 5 gives
    // text_name_stage_3_5 and the title 3-5.
    StageName = engine::Text(engine::Format("text_name_stage_{0}_{1}", ChapterIndex, StageNumber));
    StageTitle = engine::Format("{0}-{1}", ChapterIndex, StageNumber);
    StageDesc = engine::Text(engine::Format("text_des_stage_{0}_{1}", ChapterIndex, StageNumber));
    ChapterName = GetDRChapterBaseByIndex(ChapterIndex).ChapterName;

    RewardCommon = RewardUtility::ParseRewardCells(row, row.RewardCommon);
    SortByQuality(RewardCommon);
}

// TryRole keeps its empty default, so a daily mission lends no heroes. Both id lists need at least
// one entry, because at(0) reads the first.
VOStageInfo::VOStageInfo(const VODailyMissionStageInfo& stage)
    : StageId(stage.StageId), StageMode(GetDailyMissionType(stage.DailyMissionId)),
      ChapterIndex(stage.DailyMissionId), StageDifficulty(stage.Order), StageNumber(stage.Order),
      SceneConfigId(stage.SceneConfigIdList.at(0)), BattleId(stage.BattleIdList.at(0)),
      MonsterInfo(stage.MonsterInfo), RecommendBattle(stage.RecommendBattle), RecommendRole(stage.RecommendRole),
      RewardCommon(stage.StageRewards), StageState(stage.State), EndAdSwitch(stage.EndAdSwitch)
{
    const std::string mission = std::to_string(stage.DailyMissionId);
    StageName = StageTitle = engine::Text("text_Dailycopy_title_" + mission);
    StageDesc = engine::Text("text_Dailycopy_des_" + mission);
    ChapterName = engine::Text("text_dailymission_title_" + mission);
    SortByQuality(RewardCommon);
}

bool VOStageInfo::IsHardChapter() const
{
    // The mode must be checked too, since a daily mission stores its order in StageDifficulty,
    // which could equal Hard by chance.
    return StageMode == DailyMissionType::NONE && StageDifficulty == StageDifficulty::Hard;
}

VOStageInfo::Team VOStageInfo::GetTryRoleInfoList(const Team& team) const
{
    Team lent;
    for (const std::vector<int>& role : TryRole) {
        // Entries with fewer than two numbers count as empty and are skipped silently; other
        // lengths than six are logged.
        if (role.size() < 2) continue;
        if (role.size() != 6) {
            Log(engine::Level::Error, "章节关卡表中，stageId={0} 试用角色数据长度不正确！", StageId);
            continue;
        }
        const auto isSameHero = [&](const auto& hero) { return hero && hero->RoleId == role[0]; };
        // The list of lent heroes is searched too, so a hero listed twice is lent once, with the
        // values of the first entry.
        if (IsRoleUnLock(role[0]) || std::any_of(team.begin(), team.end(), isSameHero) ||
            std::any_of(lent.begin(), lent.end(), isSameHero))
            continue;
        lent.push_back(std::make_shared<VONewRoleInfo>(role[0], role[1], role[2], role[3], role[4], role[5]));
    }
    return lent;
}

DailyMissionType GetDailyMissionType(int dailyMissionId)
{
    // A type below NONE is raised to NONE.
    return std::max(GetDRDailyMissionBase(dailyMissionId).Type, DailyMissionType::NONE);
}

}
