#pragma once
#include "game/data/rows/waves.h"

// What happens in one battle of each mode.
namespace game {

// A chapter battle.
struct DRBattleBase : WaveRow {
    static constexpr const char* Missing = "战斗配置表.xlsx 中没找到id={0}的数据！请检查！";

    int NaturalRefreshLibBoss = 0;           // 0: none
    TextLists TriggerRefresh;                // [trigger, enemies, seconds]; the last one of a name counts
    std::vector<IntLists> TriggerRefreshLib; // for the first, second … trigger that fires: [monster, weight]

    void Fields(Archive& a) override
    {
        WaveFields(a)("NaturalRefreshLibBoss", Naming(NaturalRefreshLibBoss, "none or MonsterBase"));
        a("TriggerRefresh", Naming(TriggerRefresh, "none or [trigger, enemies, seconds]"))(
            "TriggerRefreshLib", Naming(TriggerRefreshLib, AnyEnemyOrNone));
    }
};

// A turret holds an obstacle.
struct DRBattleBaseMiniGun : WaveRow {
    static constexpr const char* Missing = "战斗配置表-机枪守卫.xlsx 中没找到id={0}的数据！请检查！";

    int ObstructionsHp = 0;

    void Fields(Archive& a) override { WaveFields(a)("ObstructionsHp", Naming(ObstructionsHp, "health>0")); }
};

// Kill a number of enemies in time, among poison traps.
struct DRBattleBaseSpider : WaveRow {
    static constexpr const char* Missing = "战斗配置表-蜘蛛领地.xlsx 中没找到id={0}的数据！请检查！";

    int NaturalRefreshLibBoss = 0, SpiderCocoonNumber = 0, AdditionRoleNumber = 0;
    IntLists AdditionRoleLib;
    int TrapNumber = 0;
    int TrapResidue = 0; // what the traps leave
    int StageTime = 0;   // seconds
    int TargetKillNumber = 0;
    int DropBattleItemRate = 0; // percent for each kill
    IntLists DropBattlItemLib;  // [battle item, most in one battle]

    void Fields(Archive& a) override
    {
        WaveFields(a)("NaturalRefreshLibBoss", NaturalRefreshLibBoss)("SpiderCocoonNumber", SpiderCocoonNumber);
        a("AdditionRoleNumber", AdditionRoleNumber)("AdditionRoleLib", AdditionRoleLib)("TrapNumber", TrapNumber);
        a("TrapResidue", Naming(TrapResidue, "none or Residue"))("StageTime", Naming(StageTime, "seconds>0"));
        a("TargetKillNumber", TargetKillNumber)("DropBattleItemRate", DropBattleItemRate);
        a("DropBattlItemLib", Naming(DropBattlItemLib, "none or [BattleItem, most]"));
    }
};

// Reach the end of the street.
struct DRBattleBaseRunaway : DataRow {
    static constexpr const char* Missing = "战斗配置表-逃出生天.xlsx 中没找到id={0}的数据！请检查！";

    TextLists TriggerStackGroup;                 // [trigger, normal, elite] for each of its born groups
    std::vector<IntLists> TriggerStackNormalLib; // for each entry above: [monster, weight]
    std::vector<IntLists> TriggerStackEliteLib;  // likewise
    TextLists TriggerRefresh;                    // [trigger, enemies, seconds]; here the first one of a name counts
    std::vector<IntLists> TriggerRefreshLib;     // for the first, second … trigger that fires: [monster, weight]
    TextLists PickThingConfig;                   // [point, pick-up]
    int DropBattleItemRate = 0;                  // percent for each kill
    IntLists DropBattlItemLib;                   // [battle item, most in one battle]
    Texts DropBattleItemPointGroup;              // one group is drawn, its points get the library's items in order

    void Fields(Archive& a) override
    {
        a("Id", Id)("TriggerStackGroup", Naming(TriggerStackGroup, "[trigger, normal, elite]"));
        a("TriggerStackNormalLib", Naming(TriggerStackNormalLib, AnyEnemy));
        a("TriggerStackEliteLib", Naming(TriggerStackEliteLib, AnyEnemy));
        a("TriggerRefresh", Naming(TriggerRefresh, "[trigger, enemies, seconds]"));
        a("TriggerRefreshLib", Naming(TriggerRefreshLib, AnyEnemyOrNone));
        a("PickThingConfig",
          Naming(PickThingConfig, "[point, RunawayPickItem and objects/RunawayMode/PickThing/PickThing_{0}.json]"));
        a("DropBattleItemRate", DropBattleItemRate);
        a("DropBattlItemLib", Naming(DropBattlItemLib, "none or [BattleItem, most]"));
        a("DropBattleItemPointGroup", DropBattleItemPointGroup);
    }
};

// One round of guarding the car, then searching. A stage lists its rounds.
struct DRBattleBaseStory : WaveRow {
    static constexpr const char* Missing = "战斗配置表-剧情副本.xlsx 中没找到id={0}的数据！请检查！";

    int CarHp = 0;                           // of the first round's row, as TargetGearNumber
    int DropBattleItemRate = 0;              // percent for each kill
    IntLists DropBattleItemLib;              // [battle item, most in one battle]
    TextLists TriggerRefresh;                // as in BattleBase
    std::vector<IntLists> TriggerRefreshLib; // the first serves all triggers
    int TargetGearNumber = 0;                // things to find
    int TimeLimit = 0;                       // seconds of a search
    int RefreshGearUpperLimit = 0;           // most things laid out in one round
    Ints CollectSort;                        // order of the collection points
    Ints MonsterNumber;                      // [least, most] of a group
    IntLists MonsterType;                    // [monster, weight]
    int MonsterNumberLimit = 0;              // alive at once

    void Fields(Archive& a) override
    {
        WaveFields(a)("CarHp", CarHp)("DropBattleItemRate", DropBattleItemRate);
        a("DropBattleItemLib", Naming(DropBattleItemLib, "none or [BattleItem, most]"))(
            "TriggerRefresh", Naming(TriggerRefresh, "none or [trigger, enemies, seconds]"));
        a("TriggerRefreshLib", Naming(TriggerRefreshLib, AnyEnemyOrNone))("TargetGearNumber", TargetGearNumber);
        a("TimeLimit", Naming(TimeLimit, "seconds>0"))("RefreshGearUpperLimit", RefreshGearUpperLimit);
        a("CollectSort", CollectSort)("MonsterNumber", Naming(MonsterNumber, "[least, most]"));
        a("MonsterType", Naming(MonsterType, AnyEnemy));
        a("MonsterNumberLimit", MonsterNumberLimit);
    }
};

// One layer of the tower.
struct DRBattleBaseRoadOfTrial : DataRow {
    static constexpr const char* Missing = "战斗配置表-试炼之路.xlsx 中没找到 id={0}的数据！请检查！";

    int PushTowerdifficulty = 0;
    int PushTowerlayers = 0;    // runs on across difficulties
    Ints PushTowermonstergroup; // in the order of their Monsterdifficulty
    int PushTowertalent = 0;    // 0: no talents before this layer
    Ints Talentrefresh;         // price of each redraw: diamonds, 0 free, below 0 an advert
    int DoubletalentWay = 0;    // diamonds for taking a talent twice; below 1 an advert
    int DifficultyId = 0;
    int SceneConfigId = 0;
    int DropBattleItemRate = 0; // percent for each kill
    IntLists DropBattlItemLib;  // [battle item, most in one battle]
    Texts SceneConfig;          // [CameraPosType, weather, thunder, style, weather preset]
    float IntegralAdd = 0, CombatPowerAdd = 0;
    int Difficultyunlocked = 0; // chapter stage that must be passed first

    void Fields(Archive& a) override
    {
        a("Id", Id)("PushTowerdifficulty", PushTowerdifficulty)("PushTowerlayers", PushTowerlayers);
        a("PushTowermonstergroup", Naming(PushTowermonstergroup, "RoadOfTrialStrategy"));
        a("PushTowertalent", Naming(PushTowertalent, "none or RoadOfTrialTalentStrategy"));
        a("Talentrefresh", Talentrefresh)("DoubletalentWay", DoubletalentWay);
        a("DifficultyId", Naming(DifficultyId, "StageDifficulty"));
        a("SceneConfigId", Naming(SceneConfigId, "config/RoadOfTrialMode/{0}.json"));
        a("DropBattleItemRate", DropBattleItemRate);
        a("DropBattlItemLib", Naming(DropBattlItemLib, "none or [BattleItem, most]"))("SceneConfig", SceneConfig);
        a("IntegralAdd", IntegralAdd)("CombatPowerAdd", CombatPowerAdd);
        a("Difficultyunlocked", Naming(Difficultyunlocked, "PushTowerdifficulty=1 none or ChapterStage"));
    }
};

// Factors on what MonsterBase says, for the stage of the same id.
struct DRStageDifficulty : DataRow {
    static constexpr const char* Missing = "关卡难度表.xlsx 中没找到id={0}的数据！请检查！";

    int ChapterStageId = 0;
    float AttackAdd = 0, HpAdd = 0;
    float AttackSpeedAdd = 0; // on the seconds from attack to attack
    float DefenseAdd = 0, ShieldAdd = 0, CritRateAdd = 0, CritBoostAdd = 0, CritResistAdd = 0;
    float MoveSpeedAdd = 0; // an addition, unlike its neighbours: 0 changes nothing
    float MoneyDropAdd = 0; // on the bills found

    void Fields(Archive& a) override
    {
        a("Id", Id)("ChapterStageId", ChapterStageId)("AttackAdd", AttackAdd)("HpAdd", Naming(HpAdd, "factor>0"));
        a("AttackSpeedAdd", Naming(AttackSpeedAdd, "factor>0"))("DefenseAdd", DefenseAdd)("ShieldAdd", ShieldAdd);
        a("CritRateAdd", CritRateAdd)("CritBoostAdd", CritBoostAdd)("CritResistAdd", CritResistAdd);
        a("MoveSpeedAdd", MoveSpeedAdd)("MoneyDropAdd", MoneyDropAdd);
    }
};

// One line of a dialogue.
struct DRPlot : DataRow {
    static constexpr const char* Missing = "剧情表.xlsx 中没找到id={0}的数据！请检查！";

    int PlotGroup = 0;
    int RoleId = 0; // a hero, 0 to 10 a place in the team, below 0 nobody
    bool RoleIsFlip = false;
    std::string PlotContent; // the text is "plot" + this
    int PlotPosition = 0;    // 0 left

    void Fields(Archive& a) override
    {
        a("Id", Id)("PlotGroup", PlotGroup)("RoleId", Naming(RoleId, "none or 1-10 or NewRoleBase"));
        a("RoleIsFlip", RoleIsFlip)("PlotContent", Naming(PlotContent, "plot{0}"))("PlotPosition", PlotPosition);
    }
};

}
