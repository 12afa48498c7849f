#pragma once
#include "game/core/enums/heroes.h"
#include "game/data/rows/column_rules.h"

// Relics that heroes wear.
namespace game {

// A relic at one star level.
struct DRRelicStarLevelLib : DataRow {
    static constexpr const char* Missing = "遗物星级表.xlsx 中没有找到 ID= {0}的数据! 请检查";

    int RelicType = 0, RelicQuality = 0, RelicStar = 0;
    IntLists RelicProperties; // [attribute, per mille]
    int RelicRisingstar = 0;  // copies needed for the next star level
    int Reliccombatpower = 0; // per mille added to the hero's combat power
    Ints Relicctalent;
    int RelicRole = 0; // the only hero who can wear the relic
    int Previouslevel = 0, Nextlevel = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RelicType", WithRule(RelicType, "Ui_RelicWear/relicicon_{0} and text_RelicEquipment_{0}"));
        a("RelicQuality", WithRule(RelicQuality, "Ui_RelicWear/relicbg_{0} and text_Atlas_{0}"));
        a("RelicStar", RelicStar)("RelicProperties",
                                  WithRule(RelicProperties, "[text_RelicProperties_{0}, per mille]"));
        a("RelicRisingstar", RelicRisingstar)("Reliccombatpower", Reliccombatpower)(
            "Relicctalent", WithRule(Relicctalent, "RelicTalentLib.Talenttype"));
        a("RelicRole", WithRule(RelicRole, "NewRoleBase"));
        a("Previouslevel", WithRule(Previouslevel, "none or RelicStarLevelLib"));
        a("Nextlevel", WithRule(Nextlevel, "none or RelicStarLevelLib"));
    }
};

// A slot for a relic. Every hero has all slots in this table.
struct DRRelicGridLib : DataRow {
    static constexpr const char* Missing = "遗物格子表.xlsx 中没有找到 ID= {0}的数据! 请检查";

    int RelicOrder = 0;
    int UnlockLevel = 0;   // hero level that unlocks the slot
    int UnlockDiamond = 0; // diamonds for unlocking the slot earlier

    void Fields(Archive& a) override
    {
        a("Id", Id)("RelicOrder", RelicOrder)("UnlockLevel", UnlockLevel)("UnlockDiamond", UnlockDiamond);
    }
};

// Rewards for opening many relic boxes.
struct DRRelicBoxLevelLib : DataRow {
    static constexpr const char* Missing = "遗物抽取等级奖励表.xlsx 中没有找到 ID= {0} 的数据! 请检查";

    int RelicChestlevel = 0;
    IntLists RelicLevelreward;
    int BoxExp = 0; // points needed to raise the relic box from the previous level to this one

    void Fields(Archive& a) override
    {
        a("Id", Id)("RelicChestlevel", RelicChestlevel)("RelicLevelreward", WithRule(RelicLevelreward, AnyReward));
        a("BoxExp", BoxExp);
    }
};

// One step of a relic talent. The last step reached is used.
struct DRRelicTalentLib : DataRow {
    static constexpr const char* Missing = "遗物天赋库表.xlsx 中没有找到 ID= {0}的数据! 请检查";

    int Talentunlocked = 0; // required number of worn relics with this talent
    RelicTalentTypeEnum Talenttype = {};
    enum { Percentage = 1 };
    int TalentNumericType = 0; // Percentage: Talentvalue is shown as percent
    int Talentvalue = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("Talentunlocked", Talentunlocked);
        a("Talenttype",
          WithRule(Talenttype,
                   "RelicTalentTypeEnum and Ui_RelicWear/relictalent_{0} and text_RelicTalentTitle_{0} and "
                   "text_RelicTalentDescription_{0} and text_Numericalvalue_{0}"));
        a("TalentNumericType", TalentNumericType)("Talentvalue", Talentvalue);
    }
};

}
