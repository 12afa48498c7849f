#pragma once
#include "game/core/enums/modes.h"
#include "game/data/rows/column_rules.h"

// Chapters, daily missions and player levels.
namespace game {

struct DRChapterBase : DataRow {
    static constexpr const char* Missing = "章节基础表.xlsx 中没找到id={0}的数据！请检查！";

    std::string ChapterName;
    int Chapter = 0; // chapter index used by the stages
    std::string ChapterIcon;
    bool IsTestChapter = false; // true: locked for players

    void Fields(Archive& a) override
    {
        a("Id", Id)("ChapterName", ChapterName)("Chapter", WithRule(Chapter, "text_name_chapter_{0}"));
        a("ChapterIcon", WithRule(ChapterIcon, "Icon_Common/{0}"))("IsTestChapter", IsTestChapter);
    }
};

// A stage of a chapter. Stages are listed in the order of play.
struct DRChapterStage : DataRow {
    static constexpr const char* Missing = "章节关卡表.xlsx 中没找到id={0}的数据！请检查！";

    int Chapter = 0;
    std::string StageTitle, StageDesc;
    enum { MainRoute = 1 };
    int StageRoute = 0;
    int StageDifficulty = 0; // values: see enum StageDifficulty
    int StageNumber = 0, BranchStageUnlock = 0;
    int StageType = 0; // values: see enum StageType
    int SceneConfigId = 0;
    int BattleId = 0;
    Ints MonsterInfo; // monsters shown on the team page
    int RecommendBattle = 0;
    Ints RecommendRole;
    IntLists TryRole;      // lent heroes: [hero, level, star, weapon level, weapon star, skill level]
    IntLists RewardFirst;  // not used in the game
    IntLists RewardCommon; // [kind, id, count]
    int MonsterExhibit = 0;
    int StartPlotGroupID = 0; // dialogue before the fight; 0: no dialogue
    int EndPlotGroupID = 0;   // dialogue after a victory; 0: no dialogue
    int EndAdSwitch = 0;      // 1: an advert can double the reward
    int Interstitialswitch = 0, SdkReportIndex = 0;
    Texts WillOpenForms;       // forms with offers; the first one available opens after the battle
    int BattleReadyPopup = 0;  // picture of a hint; 0: no hint
    int BattleRoleLimited = 0; // positions in the team, at most 5
    IntLists AscensionPath;

    void Fields(Archive& a) override
    {
        a("Id", WithRule(Id, "StageDifficulty and text_name_stage_{Chapter}_{StageNumber}"));
        a("Chapter", WithRule(Chapter, "ChapterBase.Chapter"))("StageTitle", StageTitle)("StageDesc", StageDesc);
        a("StageRoute", StageRoute)("StageDifficulty", StageDifficulty)("StageNumber", StageNumber);
        a("BranchStageUnlock", BranchStageUnlock)("StageType", StageType);
        a("SceneConfigId", WithRule(SceneConfigId, "config/ChapterMode/{0}.json"));
        a("BattleId", WithRule(BattleId, "BattleBase"))("MonsterInfo", WithRule(MonsterInfo, "MonsterBase"));
        a("RecommendBattle", RecommendBattle)("RecommendRole", WithRule(RecommendRole, "none or NewRoleBase"));
        a("TryRole", WithRule(TryRole, "[NewRoleBase, level, star, weapon level, weapon star, skill level]"));
        a("RewardFirst", RewardFirst)("RewardCommon", WithRule(RewardCommon, AnyReward));
        a("MonsterExhibit", WithRule(MonsterExhibit, "none or MonsterBase"));
        a("StartPlotGroupID", WithRule(StartPlotGroupID, "none or Plot.PlotGroup"));
        a("EndPlotGroupID", WithRule(EndPlotGroupID, "none or Plot.PlotGroup"))("EndAdSwitch", EndAdSwitch);
        a("Interstitialswitch", Interstitialswitch)("SdkReportIndex", SdkReportIndex);
        a("WillOpenForms", WithRule(WillOpenForms, "none or UIForm.AssetName"));
        a("BattleReadyPopup", WithRule(BattleReadyPopup, "none or Icon_Monster/icon_monster_{0}_01_t"));
        a("BattleRoleLimited", BattleRoleLimited)("AscensionPath", AscensionPath);
    }
};

// A daily mission.
struct DRDailyMissionBase : DataRow {
    static constexpr const char* Missing = "日常本基础表.xlsx 中找不到id={0}的数据！";

    DailyMissionType Type = {};
    int DailyChallengeTimes = 0;    // sweeps per day; a sweep collects the reward without a battle
    int AdsDailyChallengeTimes = 0; // additional sweeps per day that cost an advert each
    int BuyTimesLimit = 0;
    Ints BuyPriceList;         // price in diamonds by the number of sweeps already used
    IntLists Reward;           // [kind, id, count]
    int UnlockPlayerLevel = 0; // required player level; below 0: the mission never opens
    std::string UnlockStageStr;

    void Fields(Archive& a) override
    {
        a("Id", WithRule(Id, "Ui_DailyMission/dailym_bg_ditu{0} and Ui_DailyMission/dailym_bg_zhibiao{0} and "
                             "Type=5 anything or Ui_DailyMissionDetails/Levell_bg_changjing{0}"));
        a("Type", WithRule(Type, "type>0 and DailyMissionType"))("DailyChallengeTimes", DailyChallengeTimes);
        a("AdsDailyChallengeTimes", AdsDailyChallengeTimes)("BuyTimesLimit", BuyTimesLimit);
        a("BuyPriceList", BuyPriceList)("Reward", WithRule(Reward, AnyReward))("UnlockPlayerLevel",
                                                                               UnlockPlayerLevel);
        a("UnlockStageStr", UnlockStageStr);
    }
};

// A stage of a daily mission. Stages are listed in the order of play.
struct DRDailyMissionStage : DataRow {
    static constexpr const char* Missing = "日常本关卡表.xlsx中找不到id={0}的数据！";

    int DailyMissionId = 0;
    int Order = 0; // number within the mission, from 1
    int UnlockPlayerLevel = 0;
    std::string UnlockStageStr;
    Ints SceneConfigId;    // only the first id is used
    Ints BattleId;         // only the first id is used
    IntLists StageRewards; // [kind, id, count]
    IntLists VIPRewards;
    Ints MonsterInfo, RecommendRole;
    int EndAdSwitch = 0, RecommendBattle = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("DailyMissionId", WithRule(DailyMissionId, "DailyMissionBase"));
        a("Order", WithRule(Order, "text_Dailycopy_Difficulty{0}"));
        a("UnlockPlayerLevel", UnlockPlayerLevel)("UnlockStageStr", UnlockStageStr)("SceneConfigId",
                                                                                    WithRule(SceneConfigId, "id>0"));
        a("BattleId", WithRule(BattleId, "id>0"))("StageRewards", WithRule(StageRewards, AnyReward))("VIPRewards",
                                                                                                     VIPRewards);
        a("MonsterInfo", WithRule(MonsterInfo, "MonsterBase"))("RecommendRole",
                                                               WithRule(RecommendRole, "none or NewRoleBase"));
        a("EndAdSwitch", EndAdSwitch)("RecommendBattle", RecommendBattle);
    }
};

// A player level. Rows are in ascending order; the last row is the highest level.
struct DRPlayerLevel : DataRow {
    static constexpr const char* Missing = "玩家等级表.xlsx中找不到对应id={0}的数据！";

    std::string StageLevelCondition;
    int PlayerGrade = 0;
    int PlayerEXP = 0; // experience points needed from this level to the next
    // One or two of [LevelItem, id, count], [LevelFunction, id], [LevelHero, id] and [LevelFunctionLevel, id].
    IntLists PlayerReward;

    void Fields(Archive& a) override
    {
        a("Id", Id)("StageLevelCondition",
                    StageLevelCondition)("PlayerGrade", PlayerGrade)("PlayerEXP", WithRule(PlayerEXP, "points>0"));
        a("PlayerReward",
          WithRule(PlayerReward, "[1, Item, count] or [2, FunctionEnum and Icon_Common/icon_function_{0} and "
                                 "text_Unlocktitle_{0}] or [3, NewRoleBase] or [4, FunctionLevelEnum and "
                                 "Icon_Common/icon_functionLevel_{0} and text_Upgradetitle_{0}]"));
    }
};

}
