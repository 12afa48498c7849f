#pragma once
#include "game/core/enums/heroes.h"
#include "game/data/rows/waves.h"

// Monsters and talents that the layers of the tower offer.
namespace game {

// A group of monsters that the player can choose in a layer.
struct DRRoadOfTrialStrategy : DataRow {
    static constexpr const char* Missing = "试炼之路怪物策略表.xlsx 中没找到id={0}的数据！请检查！";

    enum { InSpecialArea = 1 };    // value of Monsterdifficulty: the battle uses the scene's special spawn points
    int Monsterdifficulty = 0;     // also the position of this group in the layer's PushTowermonstergroup
    IntLists MonsterConfiguration; // [row of RoadOfTrialEnemyLib, weight]
    int Integral = 0;              // gold for winning the layer
    int CombatPower = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id).SkipToCell(2)("Monsterdifficulty", Monsterdifficulty);
        a("MonsterConfiguration", WithRule(MonsterConfiguration, "[RoadOfTrialEnemyLib, weight]"))("Integral",
                                                                                                   Integral);
        a("CombatPower", CombatPower);
    }
};

// The waves of one group of monsters.
struct DRRoadOfTrialEnemyLib : WaveRow {
    static constexpr const char* Missing = "试炼之路怪物配置表.xlsx 中没找到id={0}的数据！请检查！";

    IntLists MonsterInfo; // [monster, count], shown when the player chooses between groups of enemies

    void Fields(Archive& a) override { WaveFields(a)("MonsterInfo", WithRule(MonsterInfo, "[MonsterBase, number]")); }
};

// Lists of talents. The talents that the player is offered are chosen from them at random.
struct DRRoadOfTrialTalentStrategy : DataRow {
    static constexpr const char* Missing = "试炼之路天赋策略表.xlsx 中没找到id={0}的数据！请检查！";

    Ints TalentWeights; // [weight of ordinary talents, weight of rare talents]
    Ints Talentordinary, Talentrare;

    void Fields(Archive& a) override
    {
        a("Id", Id)("TalentWeights", WithRule(TalentWeights, "[ordinary, rare]"));
        a("Talentordinary", WithRule(Talentordinary, "RoadOfTrialTalentLib"));
        a("Talentrare", WithRule(Talentrare, "RoadOfTrialTalentLib"));
    }
};

struct DRRoadOfTrialTalentLib : DataRow {
    static constexpr const char* Missing = "试炼之路天赋库表.xlsx 中没找到id={0}的数据！请检查！";

    int Talentquality = 0;
    TalentTypeEnum TalentType = {};
    int TalentRole = 0; // values: see enum TalentRole
    enum { Percentage = 1 };
    int TalentValueType = 0; // Percentage: Talentvalue is shown as percent
    float Talentvalue = 0;
    int CalculationType = 0, TalentWeights = 0;
    int Talentaddition = 0; // per mille added to the team power that TrialLandMonsterSelectForm shows, not in battle
    int TakeEffect = 0, TalentIcon = 0, Doubletalent = 0;

    void Fields(Archive& a) override
    {
        a("Id", WithRule(Id, "text_name_talent_{0} and text_des_talent_{0}"))("Talentquality", Talentquality)(
            "TalentType", WithRule(TalentType, "TalentTypeEnum and type>0"));
        a("TalentRole", WithRule(TalentRole, "none or 1 or NewRoleBase"))("TalentValueType", TalentValueType);
        a("Talentvalue", Talentvalue)("CalculationType", CalculationType)("TalentWeights", TalentWeights);
        a("Talentaddition", Talentaddition)("TakeEffect", TakeEffect);
        a("TalentIcon", WithRule(TalentIcon, "ui/signs/TalentIcon_{0}.svg"));
        a("Doubletalent", Doubletalent);
    }
};

}
