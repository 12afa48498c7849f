#pragma once
#include "game/core/enums/heroes.h"
#include "game/data/rows/names.h"

// Relics, worn by heroes.
namespace game {

// A relic at one star level.
struct DRRelicStarLevelLib : DataRow {
    static constexpr const char* Missing = "遗物星级表.xlsx 中没有找到 ID= {0}的数据! 请检查";

    int RelicType = 0, RelicQuality = 0, RelicStar = 0;
    IntLists RelicProperties; // [attribute, per mille]
    int RelicRisingstar = 0;  // copies for the next level
    int Reliccombatpower = 0; // per mille
    Ints Relicctalent;
    int RelicRole = 0; // the only hero who wears it
    int Previouslevel = 0, Nextlevel = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RelicType", Naming(RelicType, "Ui_RelicWear/relicicon_{0} and text_RelicEquipment_{0}"));
        a("RelicQuality", Naming(RelicQuality, "Ui_RelicWear/relicbg_{0} and text_Atlas_{0}"));
        a("RelicStar", RelicStar)("RelicProperties",
                                  Naming(RelicProperties, "[text_RelicProperties_{0}, per mille]"));
        a("RelicRisingstar", RelicRisingstar)("Reliccombatpower", Reliccombatpower)(
            "Relicctalent", Naming(Relicctalent, "RelicTalentLib.Talenttype"));
        a("RelicRole", Naming(RelicRole, "NewRoleBase"));
        a("Previouslevel", Naming(Previouslevel, "none or RelicStarLevelLib"));
        a("Nextlevel", Naming(Nextlevel, "none or RelicStarLevelLib"));
    }
};

// A place for a relic; each hero has one for each row.
struct DRRelicGridLib : DataRow {
    static constexpr const char* Missing = "遗物格子表.xlsx 中没有找到 ID= {0}的数据! 请检查";

    int RelicOrder = 0;
    int UnlockLevel = 0;   // of the hero
    int UnlockDiamond = 0; // before that level

    void Fields(Archive& a) override
    {
        a("Id", Id)("RelicOrder", RelicOrder)("UnlockLevel", UnlockLevel)("UnlockDiamond", UnlockDiamond);
    }
};

// What opening many boxes earns.
struct DRRelicBoxLevelLib : DataRow {
    static constexpr const char* Missing = "遗物抽取等级奖励表.xlsx 中没有找到 ID= {0} 的数据! 请检查";

    int RelicChestlevel = 0;
    IntLists RelicLevelreward;
    int BoxExp = 0; // from the level below

    void Fields(Archive& a) override
    {
        a("Id", Id)("RelicChestlevel", RelicChestlevel)("RelicLevelreward", Naming(RelicLevelreward, AnyReward));
        a("BoxExp", BoxExp);
    }
};

// One step of a talent. The last one that is reached counts.
struct DRRelicTalentLib : DataRow {
    static constexpr const char* Missing = "遗物天赋库表.xlsx 中没有找到 ID= {0}的数据! 请检查";

    int Talentunlocked = 0; // worn relics that carry it
    RelicTalentTypeEnum Talenttype = {};
    enum { Percentage = 1 };
    int TalentNumericType = 0; // how Talentvalue is shown
    int Talentvalue = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("Talentunlocked", Talentunlocked);
        a("Talenttype",
          Naming(Talenttype, "RelicTalentTypeEnum and Ui_RelicWear/relictalent_{0} and text_RelicTalentTitle_{0} and "
                             "text_RelicTalentDescription_{0} and text_Numericalvalue_{0}"));
        a("TalentNumericType", TalentNumericType)("Talentvalue", Talentvalue);
    }
};

}
