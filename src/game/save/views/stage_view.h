#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/item_view.h"

#include <memory>
#include <vector>

namespace game {

struct DBStageInfo;
struct VODailyMissionStageInfo;
struct VONewRoleInfo;

// A battle's stage as the map, the team page, the battle and its end read it.
struct VOStageInfo {
    int StageId = 0;
    DailyMissionType StageMode = DailyMissionType::NONE; // NONE: a stage of a chapter
    std::string ChapterName;
    int ChapterIndex = 0;    // or the daily mission
    int StageRoute = 0;      // 1 is the main one
    int StageDifficulty = 0; // see StageDifficulty; of a daily mission its order there
    int StageNumber = 0, BranchStageUnlock = 0;
    int StageType = 0; // see StageType; 0: of a daily mission
    int SceneConfigId = 0, MonsterExhibitID = 0, BattleId = 0;
    std::vector<int> MonsterInfo; // whom the team page shows
    int RecommendBattle = 0;      // combat power
    std::vector<int> RecommendRole;
    std::vector<std::vector<int>> TryRole;  // lent: [hero, level, star, weapon level, weapon star, skill level]
    std::vector<VOUIItemInfo> RewardCommon; // the best first
    int StageState = 0;                     // see StageState
    std::string StageName, StageTitle, StageDesc;
    int StartPlotGroupID = 0, EndPlotGroupID = 0; // 0: nobody speaks
    int SdkReportIndex = 0;
    int EndAdSwitch = 0; // 1: see CanBeDoubled
    int MonsterTipId = 0;

    VOStageInfo() = default;
    VOStageInfo(int stageId, int stageState);
    explicit VOStageInfo(const DBStageInfo& saved);
    explicit VOStageInfo(const VODailyMissionStageInfo& stage);
    bool IsHardChapter() const;
    bool CanBeDoubled() const { return EndAdSwitch == 1; } // its rewards, by watching an advert
    // Whom it lends to this team. Nobody whom the player owns.
    using Team = std::vector<std::shared_ptr<VONewRoleInfo>>;
    Team GetTryRoleInfoList(const Team& team = {}) const;
    void ChangeReward(std::vector<VOUIItemInfo> reward) { RewardCommon = std::move(reward); }
};

DailyMissionType GetDailyMissionType(int dailyMissionId);

}
