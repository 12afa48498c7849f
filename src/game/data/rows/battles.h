#pragma once
#include "game/data/rows/waves.h"

// Battles of each mode: enemies, drops and goals.
namespace game {

// A battle of a chapter.
struct DRBattleBase : WaveRow {
    static constexpr const char* Missing = "战斗配置表.xlsx 中没找到id={0}的数据！请检查！";

    int NaturalRefreshLibBoss = 0; // the boss, an id in MonsterBase; 0: no boss
    // [trigger, number of enemies, seconds in which they spawn]. Of several entries for a trigger, the last is used.
    TextLists TriggerRefresh;
    // [monster, weight] for each trigger, in the order in which the triggers fire. The last entry is not used.
    std::vector<IntLists> TriggerRefreshLib;

    void Fields(Archive& a) override
    {
        WaveFields(a)("NaturalRefreshLibBoss", WithRule(NaturalRefreshLibBoss, "none or MonsterBase"));
        a("TriggerRefresh", WithRule(TriggerRefresh, "none or [trigger, enemies, seconds]"))(
            "TriggerRefreshLib", WithRule(TriggerRefreshLib, AnyEnemyOrNone));
    }
};

// A battle in which the team defends a barricade with a turret.
struct DRBattleBaseMiniGun : WaveRow {
    static constexpr const char* Missing = "战斗配置表-机枪守卫.xlsx 中没找到id={0}的数据！请检查！";

    int ObstructionsHp = 0;

    void Fields(Archive& a) override { WaveFields(a)("ObstructionsHp", WithRule(ObstructionsHp, "health>0")); }
};

// A battle in which the team must kill a number of enemies in time and avoid poison traps.
struct DRBattleBaseSpider : WaveRow {
    static constexpr const char* Missing = "战斗配置表-蜘蛛领地.xlsx 中没找到id={0}的数据！请检查！";

    int NaturalRefreshLibBoss = 0, SpiderCocoonNumber = 0, AdditionRoleNumber = 0;
    IntLists AdditionRoleLib;
    int TrapNumber = 0;
    int TrapResidue = 0; // id of the poisonous area that a trap leaves on the ground when it is triggered
    int StageTime = 0;   // seconds to reach the goal
    int TargetKillNumber = 0;
    int DropBattleItemRate = 0; // percent chance that a killed enemy drops a battle item
    IntLists DropBattlItemLib;  // [battle item, maximum per battle]

    void Fields(Archive& a) override
    {
        WaveFields(a)("NaturalRefreshLibBoss", NaturalRefreshLibBoss)("SpiderCocoonNumber", SpiderCocoonNumber);
        a("AdditionRoleNumber", AdditionRoleNumber)("AdditionRoleLib", AdditionRoleLib)("TrapNumber", TrapNumber);
        a("TrapResidue", WithRule(TrapResidue, "none or Residue"))("StageTime", WithRule(StageTime, "seconds>0"));
        a("TargetKillNumber", TargetKillNumber)("DropBattleItemRate", DropBattleItemRate);
        a("DropBattlItemLib", WithRule(DropBattlItemLib, "none or [BattleItem, most]"));
    }
};

// A battle in which the team must reach the exit at the end of the scene.
struct DRBattleBaseRunaway : DataRow {
    static constexpr const char* Missing = "战斗配置表-逃出生天.xlsx 中没找到id={0}的数据！请检查！";

    TextLists TriggerStackGroup;                 // [trigger, enemies per spawn group, elites per spawn group]
    std::vector<IntLists> TriggerStackNormalLib; // for each entry of TriggerStackGroup: [monster, weight]
    std::vector<IntLists> TriggerStackEliteLib;  // for each entry of TriggerStackGroup: [elite, weight]
    // [trigger, number of enemies, seconds in which they spawn]. Of several entries for a trigger, the first is used.
    TextLists TriggerRefresh;
    std::vector<IntLists> TriggerRefreshLib; // [monster, weight]; the first entry is for the trigger that fires first
    TextLists PickThingConfig;               // [name of a point in the scene, id in RunawayPickItem]
    int DropBattleItemRate = 0;              // percent chance that a killed enemy drops a battle item
    IntLists DropBattlItemLib;               // [battle item, maximum per battle]
    // Groups of points. One group is chosen at random; its points get the items of DropBattlItemLib in order.
    Texts DropBattleItemPointGroup;

    void Fields(Archive& a) override
    {
        a("Id", Id)("TriggerStackGroup", WithRule(TriggerStackGroup, "[trigger, normal, elite]"));
        a("TriggerStackNormalLib", WithRule(TriggerStackNormalLib, AnyEnemy));
        a("TriggerStackEliteLib", WithRule(TriggerStackEliteLib, AnyEnemy));
        a("TriggerRefresh", WithRule(TriggerRefresh, "[trigger, enemies, seconds]"));
        a("TriggerRefreshLib", WithRule(TriggerRefreshLib, AnyEnemyOrNone));
        a("PickThingConfig",
          WithRule(PickThingConfig, "[point, RunawayPickItem and objects/RunawayMode/PickThing/PickThing_{0}.json]"));
        a("DropBattleItemRate", DropBattleItemRate);
        a("DropBattlItemLib", WithRule(DropBattlItemLib, "none or [BattleItem, most]"));
        a("DropBattleItemPointGroup", DropBattleItemPointGroup);
    }
};

// One round of a story battle: the team guards a car, then searches for things. A stage lists its rounds.
struct DRBattleBaseStory : WaveRow {
    static constexpr const char* Missing = "战斗配置表-剧情副本.xlsx 中没找到id={0}的数据！请检查！";

    int CarHp = 0;              // health of the car; only the value of the first round is used
    int DropBattleItemRate = 0; // percent chance that a killed enemy drops a battle item
    IntLists DropBattleItemLib; // [battle item, maximum per battle]
    // [trigger, number of enemies, seconds in which they spawn]. Of several entries for a trigger, the last is used.
    TextLists TriggerRefresh;
    std::vector<IntLists> TriggerRefreshLib; // libraries of [monster, weight]; all triggers use the first library
    int TargetGearNumber = 0;                // gears to find; read only from the row of the battle's first round
    int TimeLimit = 0;                       // seconds to find the gears
    int RefreshGearUpperLimit = 0;           // maximum number of gears that appear in one round of the battle
    Ints CollectSort;                        // order in which the collection points are used
    Ints MonsterNumber;                      // [min, max] enemies in a group
    IntLists MonsterType;                    // [monster, weight]
    int MonsterNumberLimit = 0;              // maximum of living enemies

    void Fields(Archive& a) override
    {
        WaveFields(a)("CarHp", CarHp)("DropBattleItemRate", DropBattleItemRate);
        a("DropBattleItemLib", WithRule(DropBattleItemLib, "none or [BattleItem, most]"))(
            "TriggerRefresh", WithRule(TriggerRefresh, "none or [trigger, enemies, seconds]"));
        a("TriggerRefreshLib", WithRule(TriggerRefreshLib, AnyEnemyOrNone))("TargetGearNumber", TargetGearNumber);
        a("TimeLimit", WithRule(TimeLimit, "seconds>0"))("RefreshGearUpperLimit", RefreshGearUpperLimit);
        a("CollectSort", CollectSort)("MonsterNumber", WithRule(MonsterNumber, "[least, most]"));
        a("MonsterType", WithRule(MonsterType, AnyEnemy));
        a("MonsterNumberLimit", MonsterNumberLimit);
    }
};

// A layer of the tower.
struct DRBattleBaseRoadOfTrial : DataRow {
    static constexpr const char* Missing = "战斗配置表-试炼之路.xlsx 中没找到 id={0}的数据！请检查！";

    int PushTowerdifficulty = 0;
    int PushTowerlayers = 0;    // number of the layer; continues across difficulties
    Ints PushTowermonstergroup; // monster groups to choose from, by ascending Monsterdifficulty
    int PushTowertalent = 0;    // 0: this layer offers no talents
    Ints Talentrefresh;         // price of each redraw of the talents. Above 0: diamonds, 0: free, below 0: an advert
    int DoubletalentWay = 0;    // price for taking a talent twice. Above 0: diamonds, otherwise an advert
    int DifficultyId = 0;
    int SceneConfigId = 0;
    int DropBattleItemRate = 0; // percent chance that a killed enemy drops a battle item
    IntLists DropBattlItemLib;  // [battle item, maximum per battle]
    Texts SceneConfig;          // [CameraPosType, weather, thunder, style, weather preset]
    float IntegralAdd = 0, CombatPowerAdd = 0;
    int Difficultyunlocked = 0; // stage that must be won before this difficulty opens

    void Fields(Archive& a) override
    {
        a("Id", Id)("PushTowerdifficulty", PushTowerdifficulty)("PushTowerlayers", PushTowerlayers);
        a("PushTowermonstergroup", WithRule(PushTowermonstergroup, "RoadOfTrialStrategy"));
        a("PushTowertalent", WithRule(PushTowertalent, "none or RoadOfTrialTalentStrategy"));
        a("Talentrefresh", Talentrefresh)("DoubletalentWay", DoubletalentWay);
        a("DifficultyId", WithRule(DifficultyId, "StageDifficulty"));
        a("SceneConfigId", WithRule(SceneConfigId, "config/RoadOfTrialMode/{0}.json"));
        a("DropBattleItemRate", DropBattleItemRate);
        a("DropBattlItemLib", WithRule(DropBattlItemLib, "none or [BattleItem, most]"))("SceneConfig", SceneConfig);
        a("IntegralAdd", IntegralAdd)("CombatPowerAdd", CombatPowerAdd);
        a("Difficultyunlocked", WithRule(Difficultyunlocked, "PushTowerdifficulty=1 none or ChapterStage"));
    }
};

// Factors for the attributes in MonsterBase. They apply to the stage with the same id.
struct DRStageDifficulty : DataRow {
    static constexpr const char* Missing = "关卡难度表.xlsx 中没找到id={0}的数据！请检查！";

    int ChapterStageId = 0;
    float AttackAdd = 0, HpAdd = 0;
    float AttackSpeedAdd = 0; // multiplies the seconds between two attacks; 1: unchanged
    float DefenseAdd = 0, ShieldAdd = 0, CritRateAdd = 0, CritBoostAdd = 0, CritResistAdd = 0;
    float MoveSpeedAdd = 0; // added to the multiplier of the movement speed; 0: unchanged
    float MoneyDropAdd = 0; // despite its name, a factor for the bills from a battle; 1: unchanged

    void Fields(Archive& a) override
    {
        a("Id", Id)("ChapterStageId", ChapterStageId)("AttackAdd", AttackAdd)("HpAdd", WithRule(HpAdd, "factor>0"));
        a("AttackSpeedAdd", WithRule(AttackSpeedAdd, "factor>0"))("DefenseAdd", DefenseAdd)("ShieldAdd", ShieldAdd);
        a("CritRateAdd", CritRateAdd)("CritBoostAdd", CritBoostAdd)("CritResistAdd", CritResistAdd);
        a("MoveSpeedAdd", MoveSpeedAdd)("MoneyDropAdd", MoneyDropAdd);
    }
};

// A line of a dialogue.
struct DRPlot : DataRow {
    static constexpr const char* Missing = "剧情表.xlsx 中没找到id={0}的数据！请检查！";

    int PlotGroup = 0;
    int RoleId = 0; // speaker: hero id. 0 to 10: position in the team, below 0: no speaker
    bool RoleIsFlip = false;
    std::string PlotContent; // text key without the prefix "plot"
    int PlotPosition = 0;    // 0: the speaker is on the left

    void Fields(Archive& a) override
    {
        a("Id", Id)("PlotGroup", PlotGroup)("RoleId", WithRule(RoleId, "none or 1-10 or NewRoleBase"));
        a("RoleIsFlip", RoleIsFlip)("PlotContent", WithRule(PlotContent, "plot{0}"))("PlotPosition", PlotPosition);
    }
};

}
