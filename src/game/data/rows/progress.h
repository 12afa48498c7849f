#pragma once
#include "game/core/enums/modes.h"
#include "game/data/rows/names.h"

// Chapters, daily dungeons and the player's level.
namespace game {

struct DRChapterBase : DataRow {
    static constexpr const char* Missing = "章节基础表.xlsx 中没找到id={0}的数据！请检查！";

    std::string ChapterName;
    int Chapter = 0; // the index by which stages name it
    std::string ChapterIcon;
    bool IsTestChapter = false; // never opens for players

    void Fields(Archive& a) override
    {
        a("Id", Id)("ChapterName", ChapterName)("Chapter", Naming(Chapter, "text_name_chapter_{0}"));
        a("ChapterIcon", Naming(ChapterIcon, "Icon_Common/{0}"))("IsTestChapter", IsTestChapter);
    }
};

// A chapter's stages stand in the order of play.
struct DRChapterStage : DataRow {
    static constexpr const char* Missing = "章节关卡表.xlsx 中没找到id={0}的数据！请检查！";

    int Chapter = 0;
    std::string StageTitle, StageDesc;
    enum { MainRoute = 1 };
    int StageRoute = 0;
    int StageDifficulty = 0; // see StageDifficulty
    int StageNumber = 0, BranchStageUnlock = 0;
    int StageType = 0; // see StageType
    int SceneConfigId = 0;
    int BattleId = 0;
    Ints MonsterInfo; // whom the team page shows
    int RecommendBattle = 0;
    Ints RecommendRole;
    IntLists TryRole;      // lent: [hero, level, star, weapon level, weapon star, skill level]
    IntLists RewardFirst;  // neither shown nor given
    IntLists RewardCommon; // [kind, id, count]
    int MonsterExhibit = 0;
    int StartPlotGroupID = 0; // 0: nobody speaks
    int EndPlotGroupID = 0;
    int EndAdSwitch = 0; // 1: the reward can be doubled by an advert
    int Interstitialswitch = 0, SdkReportIndex = 0;
    Texts WillOpenForms;       // names of UIFormId
    int BattleReadyPopup = 0;  // picture of a tip; 0: none
    int BattleRoleLimited = 0; // places in the team, at most 5
    IntLists AscensionPath;

    void Fields(Archive& a) override
    {
        a("Id", Naming(Id, "StageDifficulty and text_name_stage_{Chapter}_{StageNumber}"));
        a("Chapter", Naming(Chapter, "ChapterBase.Chapter"))("StageTitle", StageTitle)("StageDesc", StageDesc);
        a("StageRoute", StageRoute)("StageDifficulty", StageDifficulty)("StageNumber", StageNumber);
        a("BranchStageUnlock", BranchStageUnlock)("StageType", StageType);
        a("SceneConfigId", Naming(SceneConfigId, "config/ChapterMode/{0}.json"));
        a("BattleId", Naming(BattleId, "BattleBase"))("MonsterInfo", Naming(MonsterInfo, "MonsterBase"));
        a("RecommendBattle", RecommendBattle)("RecommendRole", Naming(RecommendRole, "none or NewRoleBase"));
        a("TryRole", Naming(TryRole, "[NewRoleBase, level, star, weapon level, weapon star, skill level]"));
        a("RewardFirst", RewardFirst)("RewardCommon", Naming(RewardCommon, AnyReward));
        a("MonsterExhibit", Naming(MonsterExhibit, "none or MonsterBase"));
        a("StartPlotGroupID", Naming(StartPlotGroupID, "none or Plot.PlotGroup"));
        a("EndPlotGroupID", Naming(EndPlotGroupID, "none or Plot.PlotGroup"))("EndAdSwitch", EndAdSwitch);
        a("Interstitialswitch", Interstitialswitch)("SdkReportIndex", SdkReportIndex);
        a("WillOpenForms", Naming(WillOpenForms, "none or UIForm.AssetName"));
        a("BattleReadyPopup", Naming(BattleReadyPopup, "none or Icon_Monster/icon_monster_{0}_01_t"));
        a("BattleRoleLimited", BattleRoleLimited)("AscensionPath", AscensionPath);
    }
};

// A daily dungeon.
struct DRDailyMissionBase : DataRow {
    static constexpr const char* Missing = "日常本基础表.xlsx 中找不到id={0}的数据！";

    DailyMissionType Type = {};
    int DailyChallengeTimes = 0;    // sweeps a day
    int AdsDailyChallengeTimes = 0; // of them for an advert
    int BuyTimesLimit = 0;
    Ints BuyPriceList;         // diamonds, by the sweeps already used
    IntLists Reward;           // [kind, id, count]
    int UnlockPlayerLevel = 0; // below 0: without a test
    std::string UnlockStageStr;

    void Fields(Archive& a) override
    {
        a("Id", Naming(Id, "Ui_DailyMission/dailym_bg_ditu{0} and Ui_DailyMission/dailym_bg_zhibiao{0} and "
                           "Type=5 anything or Ui_DailyMissionDetails/Levell_bg_changjing{0}"));
        a("Type", Naming(Type, "type>0 and DailyMissionType"))("DailyChallengeTimes", DailyChallengeTimes);
        a("AdsDailyChallengeTimes", AdsDailyChallengeTimes)("BuyTimesLimit", BuyTimesLimit);
        a("BuyPriceList", BuyPriceList)("Reward", Naming(Reward, AnyReward))("UnlockPlayerLevel", UnlockPlayerLevel);
        a("UnlockStageStr", UnlockStageStr);
    }
};

// A mission's stages stand in the order of play.
struct DRDailyMissionStage : DataRow {
    static constexpr const char* Missing = "日常本关卡表.xlsx中找不到id={0}的数据！";

    int DailyMissionId = 0;
    int Order = 0; // 1, 2 …
    int UnlockPlayerLevel = 0;
    std::string UnlockStageStr;
    Ints SceneConfigId;    // the first counts
    Ints BattleId;         // likewise
    IntLists StageRewards; // [kind, id, count]
    IntLists VIPRewards;
    Ints MonsterInfo, RecommendRole;
    int EndAdSwitch = 0, RecommendBattle = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("DailyMissionId", Naming(DailyMissionId, "DailyMissionBase"));
        a("Order", Naming(Order, "text_Dailycopy_Difficulty{0}"));
        a("UnlockPlayerLevel", UnlockPlayerLevel)("UnlockStageStr", UnlockStageStr)("SceneConfigId",
                                                                                    Naming(SceneConfigId, "id>0"));
        a("BattleId", Naming(BattleId, "id>0"))("StageRewards", Naming(StageRewards, AnyReward))("VIPRewards",
                                                                                                 VIPRewards);
        a("MonsterInfo", Naming(MonsterInfo, "MonsterBase"))("RecommendRole",
                                                             Naming(RecommendRole, "none or NewRoleBase"));
        a("EndAdSwitch", EndAdSwitch)("RecommendBattle", RecommendBattle);
    }
};

// In ascending order: the last row is the highest level.
struct DRPlayerLevel : DataRow {
    static constexpr const char* Missing = "玩家等级表.xlsx中找不到对应id={0}的数据！";

    std::string StageLevelCondition;
    int PlayerGrade = 0;
    int PlayerEXP = 0; // to the next level
    // One or two of [LevelItem, id, count], [LevelFunction, id], [LevelHero, id] and [LevelFunctionLevel, id].
    IntLists PlayerReward;

    void Fields(Archive& a) override
    {
        a("Id", Id)("StageLevelCondition",
                    StageLevelCondition)("PlayerGrade", PlayerGrade)("PlayerEXP", Naming(PlayerEXP, "points>0"));
        a("PlayerReward",
          Naming(PlayerReward, "[1, Item, count] or [2, FunctionEnum and Icon_Common/icon_function_{0} and "
                               "text_Unlocktitle_{0}] or [3, NewRoleBase] or [4, FunctionLevelEnum and "
                               "Icon_Common/icon_functionLevel_{0} and text_Upgradetitle_{0}]"));
    }
};

}
