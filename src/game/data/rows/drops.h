#pragma once
#include "game/core/enums/battles.h"
#include "game/data/rows/column_rules.h"

// Drops and supplies in a battle.
namespace game {

// Items that killed monsters drop for the player's backpack.
struct DRDropLib : DataRow {
    static constexpr const char* Missing = "掉落库表.xlsx找不到对应id={0}的数据！";

    IntLists Reward; // [kind, item, min, max, weight]; one entry is chosen at random

    void Fields(Archive& a) override { a("Id", Id)("Reward", WithRule(Reward, "[kind, Item, least, most, weight]")); }
};

// An item that killed monsters drop and that works only in the same battle.
struct DRBattleItem : DataRow {
    static constexpr const char* Missing = "战斗道具表.xlsx中找不到id={0}的数据！";

    std::string AssetName;
    std::string EntityLogic; // C++ class that defines the effect
    IntLists DropMonster;    // [monster, weight]: monsters that drop the item
    int ValidCount = 0;
    int ValidValue = 0; // percent of the heroes' health, or of their skills' charge, that the item restores
    Ints BuffList;

    void Fields(Archive& a) override
    {
        a("Id", Id)("AssetName", WithRule(AssetName, "objects/{0}.json"));
        a("EntityLogic", WithRule(EntityLogic, "ItemEffect"))("DropMonster", WithRule(DropMonster, AnyEnemy));
        a("ValidCount", ValidCount)("ValidValue", ValidValue)("BuffList", WithRule(BuffList, "none or Buff"));
    }
};

// A possible content of a supply box that falls by parachute.
struct DRAirDropBase : DataRow {
    static constexpr const char* Missing = "空投基础表.xlsx中找不到id={0}的数据！";

    AirDropItemTypeEnum ItemType = {};
    std::string AssetName;   // file in objects/AirDropObjects/Item
    std::string EntityClass; // C++ class of the object

    void Fields(Archive& a) override
    {
        a("Id", Id)("ItemType", WithRule(ItemType, "AirDropItemTypeEnum"));
        a("AssetName", WithRule(AssetName, "objects/AirDropObjects/Item/{0}.json"));
        a("EntityClass", WithRule(EntityClass, "AirDrop"));
    }
};

// A series of crates that parachutes drop near the leader. The series starts when a wave of enemies begins.
struct DRAirDropStrategy : DataRow {
    static constexpr const char* Missing = "空投策略表.xlsx中找不到id={0}的数据！";

    std::vector<IntLists> AirDropRefreshLib; // for each box: [AirDropBase, weight]
    Floats IntervalTime;                     // seconds before each box; one number per box
    Ints DropDistance;                       // [min, max] metres from the leader
    int BoxType = 0;                         // 1: the box opens while a hero stands beside it, 2: it opens by itself

    void Fields(Archive& a) override
    {
        a("Id", Id)("AirDropRefreshLib", WithRule(AirDropRefreshLib, "[AirDropBase, weight]"));
        a("IntervalTime", IntervalTime)("DropDistance", WithRule(DropDistance, "[least, most]"));
        a("BoxType", WithRule(BoxType, "1-2"));
    }
};

// A series of recruits that arrive by parachute, one after the other. A wave of enemies starts the series.
struct DRBattleRoleComposeStrategy : DataRow {
    static constexpr const char* Missing = "战斗角色合成策略表.xlsx中找不到id={0}的数据！";

    std::vector<IntLists> RefreshLib; // has one entry per recruit; what the entries contain is not used
    Floats IntervalTime;              // seconds to wait before each recruit; one number per recruit
    Ints DropDistance;                // [min, max] metres from the leader

    void Fields(Archive& a) override
    {
        a("Id", Id)("RefreshLib", WithRule(RefreshLib, "[_, _, weight]"))("IntervalTime", IntervalTime);
        a("DropDistance", WithRule(DropDistance, "[least, most]"));
    }
};

// Attributes that a strength level adds to a hero in battle. All values are added; 0: unchanged.
struct DRRoleComposeLevel : DataRow {
    int RoleId = 0;
    int RankId = 0; // strength level, 0 to BATTLE_ATTR_STRENGTH_MAX_LEVEL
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

    IntLists Reward; // [kind, item, min, max]; the player gets every entry

    void Fields(Archive& a) override
    {
        a("Id", Id)("Reward", WithRule(Reward, "[1, Item, least, most] or [2, NewRoleBase, least, most]"));
    }
};

}
