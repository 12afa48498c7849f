#pragma once
#include "game/core/enums/heroes.h"
#include "game/data/rows/waves.h"

// What a layer of the tower offers.
namespace game {

// A group of monsters that a layer offers.
struct DRRoadOfTrialStrategy : DataRow {
    static constexpr const char* Missing = "试炼之路怪物策略表.xlsx 中没找到id={0}的数据！请检查！";

    enum { InSpecialArea = 1 };    // fights there
    int Monsterdifficulty = 0;     // also its place in the layer's list
    IntLists MonsterConfiguration; // [row of RoadOfTrialEnemyLib, weight]
    int Integral = 0;              // gold for the layer
    int CombatPower = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id).Cell(2)("Monsterdifficulty", Monsterdifficulty);
        a("MonsterConfiguration", Naming(MonsterConfiguration, "[RoadOfTrialEnemyLib, weight]"))("Integral",
                                                                                                 Integral);
        a("CombatPower", CombatPower);
    }
};

// The waves of such a group.
struct DRRoadOfTrialEnemyLib : WaveRow {
    static constexpr const char* Missing = "试炼之路怪物配置表.xlsx 中没找到id={0}的数据！请检查！";

    IntLists MonsterInfo; // [monster, number], as the offer shows them

    void Fields(Archive& a) override { WaveFields(a)("MonsterInfo", Naming(MonsterInfo, "[MonsterBase, number]")); }
};

// What an offer of talents draws from.
struct DRRoadOfTrialTalentStrategy : DataRow {
    static constexpr const char* Missing = "试炼之路天赋策略表.xlsx 中没找到id={0}的数据！请检查！";

    Ints TalentWeights; // [ordinary, rare]
    Ints Talentordinary, Talentrare;

    void Fields(Archive& a) override
    {
        a("Id", Id)("TalentWeights", Naming(TalentWeights, "[ordinary, rare]"));
        a("Talentordinary", Naming(Talentordinary, "RoadOfTrialTalentLib"));
        a("Talentrare", Naming(Talentrare, "RoadOfTrialTalentLib"));
    }
};

struct DRRoadOfTrialTalentLib : DataRow {
    static constexpr const char* Missing = "试炼之路天赋库表.xlsx 中没找到id={0}的数据！请检查！";

    int Talentquality = 0;
    TalentTypeEnum TalentType = {};
    int TalentRole = 0; // see TalentRole
    enum { Percentage = 1 };
    int TalentValueType = 0; // how Talentvalue is shown
    float Talentvalue = 0;
    int CalculationType = 0, TalentWeights = 0;
    int Talentaddition = 0; // per mille of attack, for the estimate that is shown
    int TakeEffect = 0, TalentIcon = 0, Doubletalent = 0;

    void Fields(Archive& a) override
    {
        a("Id", Naming(Id, "text_name_talent_{0} and text_des_talent_{0}"))("Talentquality", Talentquality)(
            "TalentType", Naming(TalentType, "TalentTypeEnum"));
        a("TalentRole", Naming(TalentRole, "none or 1 or NewRoleBase"))("TalentValueType", TalentValueType);
        a("Talentvalue", Talentvalue)("CalculationType", CalculationType)("TalentWeights", TalentWeights);
        a("Talentaddition", Talentaddition)("TakeEffect", TakeEffect);
        a("TalentIcon", Naming(TalentIcon, "ui/signs/TalentIcon_{0}.svg"));
        a("Doubletalent", Doubletalent);
    }
};

}
