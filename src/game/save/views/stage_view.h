#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/item_view.h"

#include <memory>
#include <vector>

namespace game {

struct DBStageInfo;
struct VODailyMissionStageInfo;
struct VONewRoleInfo;

// A stage and the data that the map, the team page, the battle and the result page need.
struct VOStageInfo {
    int StageId = 0;
    DailyMissionType StageMode = DailyMissionType::NONE; // NONE: a chapter stage
    std::string ChapterName;
    int ChapterIndex = 0;    // index of the chapter; for a daily mission: id of the mission
    int StageRoute = 0;      // the stage's route in its chapter; 1: main route
    int StageDifficulty = 0; // values: see StageDifficulty; for a daily mission: number of the stage
    int StageNumber = 0, BranchStageUnlock = 0;
    int StageType = 0; // values: see StageType; 0: a daily mission
    int SceneConfigId = 0, MonsterExhibitID = 0, BattleId = 0;
    std::vector<int> MonsterInfo; // monsters shown on the team page
    int RecommendBattle = 0;      // recommended combat power
    std::vector<int> RecommendRole;
    std::vector<std::vector<int>> TryRole; // lent heroes: [hero, level, star, weapon level, weapon star, skill level]
    std::vector<VOUIItemInfo> RewardCommon; // best rewards first
    int StageState = 0;                     // values: see StageState
    std::string StageName, StageTitle, StageDesc;
    int StartPlotGroupID = 0, EndPlotGroupID = 0; // dialogues before and after the battle; 0: no dialogue
    int SdkReportIndex = 0;
    int EndAdSwitch = 0; // 1: an advert can double the rewards
    int MonsterTipId = 0;

    VOStageInfo() = default;
    VOStageInfo(int stageId, int stageState);
    explicit VOStageInfo(const DBStageInfo& saved);
    explicit VOStageInfo(const VODailyMissionStageInfo& stage);
    bool IsHardChapter() const;
    // True if the player can double the rewards by watching an advert.
    bool CanBeDoubled() const { return EndAdSwitch == 1; }
    using Team = std::vector<std::shared_ptr<VONewRoleInfo>>;
    // Returns the heroes lent for this stage, without those that the player owns or that are already in the team.
    Team GetTryRoleInfoList(const Team& team = {}) const;
    void ChangeReward(std::vector<VOUIItemInfo> reward) { RewardCommon = std::move(reward); }
};

DailyMissionType GetDailyMissionType(int dailyMissionId);

}
