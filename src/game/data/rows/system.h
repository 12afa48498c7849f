#pragma once
#include "game/core/enums/lobby.h"
#include "game/data/rows/names.h"

// What the whole game asks for: forms, sounds, effects, its constants, the guide.
namespace game {

// A form: its class, where it lies, whom it stops. The ids are those of UIFormId.
struct DRUIForm : DataRow {
    static constexpr const char* Missing = "UI界面表.xlsx 中没找到id={0}的数据！请检查！";

    std::string AssetName; // class and component
    std::string UIGroupName;
    bool AllowMultiInstance = false;
    bool PauseCoveredUIForm = false; // full-screen forms only

    void Fields(Archive& a) override
    {
        a("Id", Naming(Id, "UIFormId"))("AssetName", Naming(AssetName, "Form"))("UIGroupName",
                                                                                Naming(UIGroupName, "UIGroup"));
        a("AllowMultiInstance", AllowMultiInstance)("PauseCoveredUIForm", PauseCoveredUIForm);
    }
};

struct DRUISound : DataRow {
    static constexpr const char* Missing = "UI音效表.xlsx 中没找到id={0}的数据！请检查！";

    std::string AssetName;
    bool Loop = false;
    float Volume = 0; // 0 to 1, within its group

    void Fields(Archive& a) override { a("Id", Id)("AssetName", AssetName)("Loop", Loop)("Volume", Volume); }
};

struct DRMusic : DataRow {
    static constexpr const char* Missing = "背景音乐表.xlsx 中没找到id={0}的数据！请检查！";

    std::string AssetName;
    float Volume = 0; // 0 to 1, within its group

    void Fields(Archive& a) override { a("Id", Id)("AssetName", AssetName)("Volume", Volume); }
};

struct DRGameSound : DataRow {
    static constexpr const char* Missing = "游戏音效表.xlsx 中没找到id={0}的数据！请检查！";

    std::string AssetName;
    int Priority = 0;
    bool Loop = false;
    float Volume = 0;       // 0 to 1, within its group
    float SpatialBlend = 0; // 0 flat, 1 in its place
    float MaxDistance = 0;  // not heard beyond, when played at a position

    void Fields(Archive& a) override
    {
        a("Id", Id)("AssetName", AssetName)("Priority", Priority)("Loop", Loop)("Volume", Volume);
        a("SpatialBlend", SpatialBlend)("MaxDistance", MaxDistance);
    }
};

struct DRGameEffect : DataRow {
    static constexpr const char* Missing = "游戏特效表.xlsx 中没找到id={0}的数据！请检查！";

    std::string AssetName;
    bool IsRingBuff = false; // one for all: shown again, it moves

    void Fields(Archive& a) override { a("Id", Id)("AssetName", AssetName)("IsRingBuff", IsRingBuff); }
};

struct DRUIEffect : DataRow {
    static constexpr const char* Missing = "UI特效数据表中没有：{0}";

    std::string AssetName;

    void Fields(Archive& a) override { a("Id", Id)("AssetName", AssetName); }
};

// The game's constants, all in row 10000. An …Unlock column is met by [player level] or by
// [difficulty, chapter, stage]; empty is locked for good.
struct DRGameBasic : DataRow {
    static constexpr const char* Missing = "游戏基础表.xlsx中找不到id={0}的数据！";

    IntLists InitialBackpPack; // [kind, id, count], given once; heroes join the team
    Ints FirstChargeUnlock;
    Ints RecruitUnlock; // opens the relics
    Ints ShopUnlock, RoleUnlock, WeaponUnlock, HardModeUnlock, AdventureUnlock, AdBoxUnlock;
    Ints RolePlaceUnlock; // the fifth place of the team
    Ints AdGiftUnlock, OffLineUnLock, SigninUnlock, TaskUnlock, DaricGiftUnlock;
    Ints PermanentAdFreeGiftUnlock, MonsterManualUnlock, SidebarUnlock, OmegaGiftUnlock;
    Ints JarrowGiftUnlock, SurviveWayUnlock, TrialLandShopUnLock;
    int RecruitSmallGuarant = 0, RecruitBigGuarant = 0;
    int RecruitFreeCd = 0;       // seconds
    int AdBoxRefresh = 0;        // seconds
    int AdBoxTime = 0;           // boxes a day
    std::string FunctionRefresh; // time of day at which the day begins
    Ints VipUnlock, StarWarorderunlock, Fundunlock, BreakWarorderunlock, SkillWarorderunlock;

    void Fields(Archive& a) override
    {
        a("Id", Id)("InitialBackpPack", Naming(InitialBackpPack, AnyReward))("FirstChargeUnlock", FirstChargeUnlock);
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

// One step of the guide.
struct DRNewGuide : DataRow {
    static constexpr const char* Missing = "New新手引导表.xlsx找不到对应id={0}的数据！";

    int Group = 0;
    NewGuideType GuideType = {};
    TextLists StartGuideCondition;    // [NewGuideStartConditionTypeEnum, arguments], all of them
    TextLists CompleteGuideCondition; // [NewGuideCompleteConditionTypeEnum, arguments], all of them
    int PrevGuideId = 0, NextGuideId = 0;
    int ResetGuideId = 0;       // where a new start begins again; 0: here
    Texts GuideShowTargetPath;  // [UIFormId, child, child …]
    Texts GuideValidTargetPath; // likewise: what must be pressed
    Texts CompleteAction;       // [CloseForm, UIFormId] or nothing
    bool IsShowDialog = false;
    int DialogRoleId = 0;
    Ints DialogPosition;
    enum { Mirrored, Unmirrored };
    int DialogRoleDirection = Mirrored;
    Ints RolePosition;
    int TextId = 0; // the text is "plot" + this
    int ShowType = 0;
    Ints ShowSize, ShowOffset;
    float DelayShowTime = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("Group", Group)("GuideType", Naming(GuideType, "NewGuideType"));
        a("StartGuideCondition",
          Naming(StartGuideCondition, "none or ['OpenForm', UIForm.AssetName] or ['CloseForm', UIForm.AssetName] or "
                                      "['MenuIndex', MenuPanelIndexEnum] or ['StagePass', chapter, ChapterStage]"));
        a("CompleteGuideCondition",
          Naming(CompleteGuideCondition,
                 "none or ['ClickTarget'] or ['RoleLevel', NewRoleBase, level] or ['PlayerLevel'] or "
                 "['OpenForm', UIForm.AssetName]"));
        a("PrevGuideId", Naming(PrevGuideId, "none or NewGuide"));
        a("NextGuideId", Naming(NextGuideId, "none or NewGuide"));
        a("ResetGuideId", Naming(ResetGuideId, "none or NewGuide"));
        a("GuideShowTargetPath", Naming(GuideShowTargetPath, "none or [UIForm.AssetName, child, ...]"));
        a("GuideValidTargetPath", Naming(GuideValidTargetPath, "none or [UIForm.AssetName, child, ...]"));
        a("CompleteAction", Naming(CompleteAction, "none or ['CloseForm', UIForm.AssetName]"))("IsShowDialog",
                                                                                               IsShowDialog);
        a("DialogRoleId", Naming(DialogRoleId, "none or NewRoleBase"))("DialogPosition",
                                                                       Naming(DialogPosition, "none or [x, y]"));
        a("DialogRoleDirection", DialogRoleDirection)("RolePosition", Naming(RolePosition, "none or [x, y]"));
        a("TextId", Naming(TextId, "none or plot{0}"))("ShowType", ShowType)(
            "ShowSize", Naming(ShowSize, "none or [width, height]"));
        a("ShowOffset", Naming(ShowOffset, "none or [x, y]"))("DelayShowTime", DelayShowTime);
    }
};

// A node of the tree of red dots. From 10000 on it stands for one node of each hero.
struct DRRedTag : DataRow {
    Ints ParentId; // 0 is skipped; none: a root

    void Fields(Archive& a) override { a("Id", Id)("ParentId", Naming(ParentId, "none or RedTag")); }
};

}
