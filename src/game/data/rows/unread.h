/*
 * Describes table rows as plain structs that hold their columns as members and hand them, by name,
 * to an archive in their Fields override. The archive takes the members by reference, so one list
 * of columns serves a row whatever the archive does with it. Numbers start at 0 and texts and
 * lists start empty, which is what a member keeps if the archive leaves it alone. No column here
 * carries a WithRule text, so ids that point to other rows are passed on as bare numbers.
 */
#pragma once
#include "game/data/rows/row.h"

// Tables that the packer checks but that the game does not use.
namespace game {

struct DRRoleBuffValue : DataRow { // which numbers of a skill belong to its buffs
    int SkillGroup = 0;
    Ints PropertyOvBuff, BuffIdList;
    Texts PropertyFieldList;

    // Chained calls run from left to right and the next statement goes on with the same archive,
    // so the columns arrive in the written order, Id first.
    void Fields(Archive& a) override
    {
        a("Id", Id)("SkillGroup", SkillGroup)("PropertyOvBuff", PropertyOvBuff)("BuffIdList", BuffIdList);
        a("PropertyFieldList", PropertyFieldList);
    }
};

// Has all columns of DRNewWeaponFeature, plus SkillName, SkillDesc and OtherParams.
struct DRNewWeaponSkill : DataRow {
    std::string SkillName, SkillDesc;
    int SkillGroup = 0, SkillLevel = 0;
    float Attack = 0, Range = 0;
    int BulletNum = 0, BulletRow = 0;
    float Angle = 0;
    int Penetrate = 0;
    float Repel = 0, ExplosionRange = 0;
    Texts OtherParams;

    void Fields(Archive& a) override
    {
        a("Id", Id)("SkillName", SkillName)("SkillDesc", SkillDesc)("SkillGroup", SkillGroup);
        a("SkillLevel", SkillLevel)("Attack", Attack)("Range", Range)("BulletNum", BulletNum)("BulletRow", BulletRow);
        a("Angle", Angle)("Penetrate", Penetrate)("Repel", Repel)("ExplosionRange", ExplosionRange);
        a("OtherParams", OtherParams);
    }
};

struct DREquipBase : DataRow {
    std::string EquipName;
    int EquipUnlock = 0, EquipType = 0;
    // Both lists are empty until filled, so check the size before reading index 1; {1, 60} would
    // mean levels 1 to 60.
    Ints EquipLevel, EquipStar; // each list: [lowest, highest]
    int EquipFragment = 0;
    std::string EquipStory;
    int SkillGroup = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("EquipName", EquipName)("EquipUnlock", EquipUnlock)("EquipType", EquipType);
        a("EquipLevel", EquipLevel)("EquipStar", EquipStar)("EquipFragment", EquipFragment);
        a("EquipStory", EquipStory)("SkillGroup", SkillGroup);
    }
};

struct DREquipLevel : DataRow {
    int EquipId = 0, EquipLevel = 0, Attack = 0;
    float AttackSpeed = 0;
    // CritRate is whole here but a float in DRNewWeaponLevel, so 2.5 would not fit.
    int Hp = 0, Defense = 0, Shield = 0, CritRate = 0, CritBoost = 0, CritResist = 0;
    float MoveSpeed = 0;
    int EquipLevelCostFirst = 0, EquipLevelCostSecond = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("EquipId", EquipId)("EquipLevel", EquipLevel)("Attack", Attack)("AttackSpeed", AttackSpeed);
        a("Hp", Hp)("Defense", Defense)("Shield", Shield)("CritRate", CritRate)("CritBoost", CritBoost);
        a("CritResist", CritResist)("MoveSpeed", MoveSpeed)("EquipLevelCostFirst", EquipLevelCostFirst);
        a("EquipLevelCostSecond", EquipLevelCostSecond);
    }
};

struct DREquipStar : DataRow {
    int EquipId = 0, EquipStar = 0, EquipStarPhase = 0;
    float EquipStarFactor = 0;
    Ints EquipStarFactorAdd;
    int EquipLeveLimit = 0, SkillLevel = 0, EquipStarCostFirst = 0;
    // A flat list, unlike the nested WeaponStarCostSecond of DRNewWeaponStar.
    Ints EquipStarCostSecond;

    void Fields(Archive& a) override
    {
        a("Id", Id)("EquipId", EquipId)("EquipStar", EquipStar)("EquipStarPhase", EquipStarPhase);
        a("EquipStarFactor", EquipStarFactor)("EquipStarFactorAdd", EquipStarFactorAdd);
        a("EquipLeveLimit", EquipLeveLimit)("SkillLevel", SkillLevel)("EquipStarCostFirst", EquipStarCostFirst);
        a("EquipStarCostSecond", EquipStarCostSecond);
    }
};

struct DRNewRedTag : DataRow { // an unused second tree of red dots
    // A list, so one node can name several parents.
    Ints ParentId;
    void Fields(Archive& a) override { a("Id", Id)("ParentId", ParentId); }
};

}
