#pragma once
#include "game/core/enums/lobby.h"
#include "game/data/rows/column_rules.h"

// Forms, sounds, effects, general constants, the tutorial and red dots.
namespace game {

// A form (page or dialogue). Its id is the value in UIFormId.
struct DRUIForm : DataRow {
    static constexpr const char* Missing = "UI界面表.xlsx 中没找到id={0}的数据！请检查！";

    std::string AssetName; // name of the C++ class and of the layout
    std::string UIGroupName;
    bool AllowMultiInstance = false;
    bool PauseCoveredUIForm = false; // hides and pauses the forms below it in its group; only for full-screen forms

    void Fields(Archive& a) override
    {
        a("Id", WithRule(Id, "UIFormId"))("AssetName", WithRule(AssetName, "Form"))("UIGroupName",
                                                                                    WithRule(UIGroupName, "UIGroup"));
        a("AllowMultiInstance", AllowMultiInstance)("PauseCoveredUIForm", PauseCoveredUIForm);
    }
};

struct DRUISound : DataRow {
    static constexpr const char* Missing = "UI音效表.xlsx 中没找到id={0}的数据！请检查！";

    std::string AssetName;
    bool Loop = false;
    float Volume = 0; // 0–1, multiplied by the volume of the sound's group

    void Fields(Archive& a) override { a("Id", Id)("AssetName", AssetName)("Loop", Loop)("Volume", Volume); }
};

struct DRMusic : DataRow {
    static constexpr const char* Missing = "背景音乐表.xlsx 中没找到id={0}的数据！请检查！";

    std::string AssetName;
    float Volume = 0; // 0–1, multiplied by the volume of the sound's group

    void Fields(Archive& a) override { a("Id", Id)("AssetName", AssetName)("Volume", Volume); }
};

struct DRGameSound : DataRow {
    static constexpr const char* Missing = "游戏音效表.xlsx 中没找到id={0}的数据！请检查！";

    std::string AssetName;
    int Priority = 0;
    bool Loop = false;
    float Volume = 0;       // 0–1, multiplied by the volume of the sound's group
    float SpatialBlend = 0; // 0: the sound is equally loud everywhere, 1: its loudness depends on its position
    float MaxDistance = 0;  // metres: distance beyond which a sound with a position is silent

    void Fields(Archive& a) override
    {
        a("Id", Id)("AssetName", AssetName)("Priority", Priority)("Loop", Loop)("Volume", Volume);
        a("SpatialBlend", SpatialBlend)("MaxDistance", MaxDistance);
    }
};

struct DRGameEffect : DataRow {
    static constexpr const char* Missing = "游戏特效表.xlsx 中没找到id={0}的数据！请检查！";

    std::string AssetName;
    bool IsRingBuff = false; // true: the effect exists only once; showing it again moves it

    void Fields(Archive& a) override { a("Id", Id)("AssetName", AssetName)("IsRingBuff", IsRingBuff); }
};

struct DRUIEffect : DataRow {
    static constexpr const char* Missing = "UI特效数据表中没有：{0}";

    std::string AssetName;

    void Fields(Archive& a) override { a("Id", Id)("AssetName", AssetName); }
};

// General constants, all in row 10000. A column ending in "Unlock" holds [player level] or [difficulty, chapter,
// stage] as the requirement; empty: locked forever.
struct DRGameBasic : DataRow {
    static constexpr const char* Missing = "游戏基础表.xlsx中找不到id={0}的数据！";

    IntLists InitialBackpPack; // [kind, id, count], given at the first start; heroes join the team
    Ints FirstChargeUnlock;
    Ints RecruitUnlock; // player level or stage that unlocks both recruiting and relics
    Ints ShopUnlock, RoleUnlock, WeaponUnlock, HardModeUnlock, AdventureUnlock, AdBoxUnlock;
    Ints RolePlaceUnlock; // stage that unlocks the fifth position of the team; not used in the game
    Ints AdGiftUnlock, OffLineUnLock, SigninUnlock, TaskUnlock, DaricGiftUnlock;
    Ints PermanentAdFreeGiftUnlock, MonsterManualUnlock, SidebarUnlock, OmegaGiftUnlock;
    Ints JarrowGiftUnlock, SurviveWayUnlock, TrialLandShopUnLock;
    int RecruitSmallGuarant = 0, RecruitBigGuarant = 0;
    int RecruitFreeCd = 0;       // seconds until the next free recruit card
    int AdBoxRefresh = 0;        // seconds until the next advert box
    int AdBoxTime = 0;           // number of advert boxes per day, not a time
    std::string FunctionRefresh; // time of day at which a new day begins
    Ints VipUnlock, StarWarorderunlock, Fundunlock, BreakWarorderunlock, SkillWarorderunlock;

    void Fields(Archive& a) override
    {
        a("Id", Id)("InitialBackpPack", WithRule(InitialBackpPack, AnyReward))("FirstChargeUnlock",
                                                                               FirstChargeUnlock);
        a("RecruitUnlock", RecruitUnlock)("ShopUnlock", ShopUnlock)("RoleUnlock", RoleUnlock);
        a("WeaponUnlock", WeaponUnlock)("HardModeUnlock", HardModeUnlock)("AdventureUnlock", AdventureUnlock);
        a("AdBoxUnlock", AdBoxUnlock)("RolePlaceUnlock", RolePlaceUnlock)("AdGiftUnlock", AdGiftUnlock);
        a("OffLineUnLock", OffLineUnLock)("SigninUnlock", SigninUnlock)("TaskUnlock", TaskUnlock);
        a("DaricGiftUnlock", DaricGiftUnlock)("PermanentAdFreeGiftUnlock", PermanentAdFreeGiftUnlock);
        a("MonsterManualUnlock", MonsterManualUnlock)("SidebarUnlock", SidebarUnlock);
        a("OmegaGiftUnlock", OmegaGiftUnlock)("JarrowGiftUnlock", JarrowGiftUnlock);
        a("SurviveWayUnlock", SurviveWayUnlock)("TrialLandShopUnLock", TrialLandShopUnLock);
        a("RecruitSmallGuarant", RecruitSmallGuarant)("RecruitBigGuarant", RecruitBigGuarant);
        a("RecruitFreeCd", RecruitFreeCd)("AdBoxRefresh", AdBoxRefresh)("AdBoxTime", AdBoxTime);
        a("FunctionRefresh", FunctionRefresh)("VipUnlock", VipUnlock)("StarWarorderunlock", StarWarorderunlock);
        a("Fundunlock", Fundunlock)("BreakWarorderunlock", BreakWarorderunlock);
        a("SkillWarorderunlock", SkillWarorderunlock);
    }
};

// One step of the tutorial.
struct DRNewGuide : DataRow {
    static constexpr const char* Missing = "New新手引导表.xlsx找不到对应id={0}的数据！";

    int Group = 0;
    NewGuideType GuideType = {};
    TextLists StartGuideCondition;    // [NewGuideStartConditionTypeEnum, arguments]; all must be met
    TextLists CompleteGuideCondition; // [NewGuideCompleteConditionTypeEnum, arguments]; all must be met
    int PrevGuideId = 0, NextGuideId = 0;
    int ResetGuideId = 0;       // step to continue from after a restart of the game; 0: this step
    Texts GuideShowTargetPath;  // widget to highlight: [UIFormId, child, child …]
    Texts GuideValidTargetPath; // widget to press: [UIFormId, child, child …]
    Texts CompleteAction;       // [CloseForm, UIFormId]: closes this form when the step ends; empty: does nothing
    bool IsShowDialog = false;
    int DialogRoleId = 0;
    Ints DialogPosition;
    enum { Mirrored, Unmirrored };
    int DialogRoleDirection = Mirrored;
    Ints RolePosition;
    int TextId = 0; // text key without the prefix "plot"
    int ShowType = 0;
    Ints ShowSize, ShowOffset;
    float DelayShowTime = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("Group", Group)("GuideType", WithRule(GuideType, "NewGuideType"));
        a("StartGuideCondition",
          WithRule(StartGuideCondition,
                   "none or ['OpenForm', UIForm.AssetName] or ['CloseForm', UIForm.AssetName] or "
                   "['MenuIndex', MenuPanelIndexEnum] or ['StagePass', chapter, ChapterStage]"));
        a("CompleteGuideCondition",
          WithRule(CompleteGuideCondition,
                   "none or ['ClickTarget'] or ['RoleLevel', NewRoleBase, level] or ['PlayerLevel'] or "
                   "['OpenForm', UIForm.AssetName]"));
        a("PrevGuideId", WithRule(PrevGuideId, "none or NewGuide"));
        a("NextGuideId", WithRule(NextGuideId, "none or NewGuide"));
        a("ResetGuideId", WithRule(ResetGuideId, "none or NewGuide"));
        a("GuideShowTargetPath", WithRule(GuideShowTargetPath, "none or [UIForm.AssetName, child, ...]"));
        a("GuideValidTargetPath", WithRule(GuideValidTargetPath, "none or [UIForm.AssetName, child, ...]"));
        a("CompleteAction", WithRule(CompleteAction, "none or ['CloseForm', UIForm.AssetName]"))("IsShowDialog",
                                                                                                 IsShowDialog);
        a("DialogRoleId", WithRule(DialogRoleId, "none or NewRoleBase"))("DialogPosition",
                                                                         WithRule(DialogPosition, "none or [x, y]"));
        a("DialogRoleDirection", DialogRoleDirection)("RolePosition", WithRule(RolePosition, "none or [x, y]"));
        a("TextId", WithRule(TextId, "none or plot{0}"))("ShowType", ShowType)(
            "ShowSize", WithRule(ShowSize, "none or [width, height]"));
        a("ShowOffset", WithRule(ShowOffset, "none or [x, y]"))("DelayShowTime", DelayShowTime);
    }
};

// A node in the tree of red dots. An id from 10000 on stands for one node per hero.
struct DRRedTag : DataRow {
    Ints ParentId; // ids of the parent nodes; 0 is ignored; empty: a root node

    void Fields(Archive& a) override { a("Id", Id)("ParentId", WithRule(ParentId, "none or RedTag")); }
};

}
