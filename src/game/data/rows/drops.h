#pragma once
#include "game/core/enums/battles.h"
#include "game/data/rows/names.h"

// What falls on a battlefield.
namespace game {

// What dead monsters drop for the backpack.
struct DRDropLib : DataRow {
    static constexpr const char* Missing = "掉落库表.xlsx找不到对应id={0}的数据！";

    IntLists Reward; // [kind, item, least, most, weight]; one is drawn

    void Fields(Archive& a) override { a("Id", Id)("Reward", Naming(Reward, "[kind, Item, least, most, weight]")); }
};

// What dead monsters drop for use in the same battle.
struct DRBattleItem : DataRow {
    static constexpr const char* Missing = "战斗道具表.xlsx中找不到id={0}的数据！";

    std::string AssetName;
    std::string EntityLogic; // its class, which says what it does
    IntLists DropMonster;    // [monster, weight]
    int ValidCount = 0;
    int ValidValue = 0; // percent healed or charged
    Ints BuffList;

    void Fields(Archive& a) override
    {
        a("Id", Id)("AssetName", Naming(AssetName, "objects/{0}.json"));
        a("EntityLogic", Naming(EntityLogic, "ItemEffect"))("DropMonster", Naming(DropMonster, AnyEnemy));
        a("ValidCount", ValidCount)("ValidValue", ValidValue)("BuffList", Naming(BuffList, "none or Buff"));
    }
};

// What a parachuted box can hold.
struct DRAirDropBase : DataRow {
    static constexpr const char* Missing = "空投基础表.xlsx中找不到id={0}的数据！";

    AirDropItemTypeEnum ItemType = {};
    std::string AssetName;   // below AirDropObjects/Item/
    std::string EntityClass; // its class

    void Fields(Archive& a) override
    {
        a("Id", Id)("ItemType", Naming(ItemType, "AirDropItemTypeEnum"));
        a("AssetName", Naming(AssetName, "objects/AirDropObjects/Item/{0}.json"));
        a("EntityClass", Naming(EntityClass, "AirDrop"));
    }
};

// A schedule of boxes, started by a wave.
struct DRAirDropStrategy : DataRow {
    static constexpr const char* Missing = "空投策略表.xlsx中找不到id={0}的数据！";

    std::vector<IntLists> AirDropRefreshLib; // for each drop [prop, weight]
    Floats IntervalTime;                     // seconds before each drop; as many as drops
    Ints DropDistance;                       // [least, most] from the leader
    int BoxType = 0;                         // 1 opens when a hero stays, 2 by itself

    void Fields(Archive& a) override
    {
        a("Id", Id)("AirDropRefreshLib", Naming(AirDropRefreshLib, "[AirDropBase, weight]"));
        a("IntervalTime", IntervalTime)("DropDistance", Naming(DropDistance, "[least, most]"));
        a("BoxType", Naming(BoxType, "1-2"));
    }
};

// A schedule of parachuted heroes, started by a wave.
struct DRBattleRoleComposeStrategy : DataRow {
    static constexpr const char* Missing = "战斗角色合成策略表.xlsx中找不到id={0}的数据！";

    std::vector<IntLists> RefreshLib; // for each hero [_, _, weight]
    Floats IntervalTime;              // seconds before each; as many as heroes
    Ints DropDistance;                // [least, most] from the leader

    void Fields(Archive& a) override
    {
        a("Id", Id)("RefreshLib", Naming(RefreshLib, "[_, _, weight]"))("IntervalTime", IntervalTime);
        a("DropDistance", Naming(DropDistance, "[least, most]"));
    }
};

// What strength adds to a hero in battle. These are additions: 0 changes nothing.
struct DRRoleComposeLevel : DataRow {
    int RoleId = 0;
    int RankId = 0; // strength: 0 to BATTLE_ATTR_STRENGTH_MAX_LEVEL
    float AttackAdd = 0, HpAdd = 0, AttackSpeedAdd = 0, DefenseAdd = 0, ShieldAdd = 0;
    float CritRateAdd = 0, CritBoostAdd = 0, CritResistAdd = 0, MoveSpeedAdd = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RoleId", RoleId)("RankId", RankId)("AttackAdd", AttackAdd)("HpAdd", HpAdd);
        a("AttackSpeedAdd", AttackSpeedAdd)("DefenseAdd", DefenseAdd)("ShieldAdd", ShieldAdd);
        a("CritRateAdd", CritRateAdd)("CritBoostAdd", CritBoostAdd)("CritResistAdd", CritResistAdd);
        a("MoveSpeedAdd", MoveSpeedAdd);
    }
};

struct DRRunawayPickItem : DataRow {
    static constexpr const char* Missing = "逃出生天模式-拾取表.xlsx 中没找到id={0}的数据！请检查！";

    IntLists Reward; // [kind, item, least, most], all of them

    void Fields(Archive& a) override
    {
        a("Id", Id)("Reward", Naming(Reward, "[1, Item, least, most] or [2, NewRoleBase, least, most]"));
    }
};

}
