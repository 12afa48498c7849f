#pragma once
#include "game/data/rows/column_rules.h"

// Weapons, their levels and stars, and how they shoot.
namespace game {

struct DRNewWeaponBase : DataRow {
    static constexpr const char* Missing = "New武器基础表.xlsx 中没找到id={0}的数据！请检查！";

    Ints WeaponLevel;       // [lowest, highest] level of the weapon
    Ints WeaponStar;        // [lowest, highest] number of stars
    int WeaponFragment = 0; // item needed for raising stars
    int SkillGroup = 0;     // the weapon's skill in NewRoleSkill

    void Fields(Archive& a) override
    {
        a("Id",
          WithRule(Id, "NewWeaponLevel.WeaponId and text_name_weapon_{0} and Icon_Equip/icon_piece_weapon_{0}_5"));
        a("WeaponLevel", WithRule(WeaponLevel, "[lowest>0, highest>0]"));
        a("WeaponStar", WithRule(WeaponStar, "[lowest, highest]"))("WeaponFragment",
                                                                   WithRule(WeaponFragment, "Item"));
        a("SkillGroup", WithRule(SkillGroup, "NewRoleSkill.SkillGroup"));
    }
};

// Attributes that a weapon at one level adds to its hero, and the cost of the next level.
struct DRNewWeaponLevel : DataRow {
    int WeaponId = 0, WeaponLevel = 0, Attack = 0;
    float AttackSpeed = 0; // added to the hero's value; always 0
    int Hp = 0, Defense = 0, Shield = 0;
    float CritRate = 0; // percent: chance of a critical hit
    int CritBoost = 0;  // percent of the normal damage for a critical hit
    int CritResist = 0;
    float MoveSpeed = 0;      // added to the hero's value; always 0
    int LevelWay = 0;         // values: see enum LevelWay
    IntLists WeaponLevelCost; // [unused, item, count]
    int WeaponCE = 0;         // combat power of the weapon

    void Fields(Archive& a) override
    {
        a("Id", Id)("WeaponId", WeaponId)("WeaponLevel", WeaponLevel)("Attack", Attack)("AttackSpeed", AttackSpeed);
        a("Hp", Hp)("Defense", Defense)("Shield", Shield)("CritRate", CritRate)("CritBoost", CritBoost);
        a("CritResist", CritResist)("MoveSpeed", MoveSpeed)("LevelWay", LevelWay)("WeaponLevelCost", WeaponLevelCost);
        a("WeaponCE", WeaponCE);
    }
};

struct DRNewWeaponStar : DataRow {
    int WeaponId = 0;
    Ints WeaponAssetId; // model ids, one per hand
    int WeaponStar = 0, WeaponStarPhase = 0;
    float WeaponStarFactor = 0;
    Ints WeaponStarFactorAdd;
    int WeaponLeveLimit = 0; // highest weapon level with this star and phase
    int SkillLevel = 0;
    int WeaponStarCostFirst = 0;   // fragments needed for the next phase of the star
    IntLists WeaponStarCostSecond; // [unused, item, count]

    void Fields(Archive& a) override
    {
        a("Id", Id)("WeaponId", WeaponId)("WeaponAssetId", WithRule(WeaponAssetId, "objects/Weapon/Weapon{0}.json"));
        a("WeaponStar", WeaponStar)("WeaponStarPhase", WeaponStarPhase)("WeaponStarFactor", WeaponStarFactor);
        a("WeaponStarFactorAdd", WeaponStarFactorAdd)("WeaponLeveLimit", WeaponLeveLimit)("SkillLevel", SkillLevel);
        a("WeaponStarCostFirst", WeaponStarCostFirst)("WeaponStarCostSecond", WeaponStarCostSecond);
    }
};

// How a weapon shoots at one skill level.
struct DRNewWeaponFeature : DataRow {
    int SkillGroup = 0, SkillLevel = 0;
    float Attack = 0; // shot damage of Daisy, Talon and Rosalia, in percent of their attack
    float Range = 0;
    int BulletNum = 0, BulletRow = 0;
    float Angle = 0;
    int Penetrate = 0;        // targets that one shot passes through
    float Repel = 0;          // metres by which a hit pushes the target back
    float ExplosionRange = 0; // metres: half the width of the hit rectangle, for weapons that hit a rectangle

    void Fields(Archive& a) override
    {
        a("Id", Id)("SkillGroup", SkillGroup)("SkillLevel", SkillLevel)("Attack", Attack)("Range", Range);
        a("BulletNum", BulletNum)("BulletRow", BulletRow)("Angle", Angle)("Penetrate", Penetrate)("Repel", Repel);
        a("ExplosionRange", ExplosionRange);
    }
};

}
