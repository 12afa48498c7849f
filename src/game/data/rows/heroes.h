#pragma once
#include "game/core/enums/heroes.h"
#include "game/data/rows/row.h"

// Heroes and how they grow.
namespace game {

struct DRNewRoleBase : DataRow {
    static constexpr const char* Missing = "New角色基础表.xlsx 中没找到id={0}的数据！请检查！";

    int RoleFragment = 0;       // item that raises the stars
    int RolePieceUnlock = 0;    // diamonds; 0: not for diamonds
    int RoleTransformPiece = 0; // fragments in place of a second hero
    int RoleProfession = 0;
    Ints RoleLevel;       // [lowest, highest]
    Ints RoleStar;        // [lowest, highest]
    Ints RoleSkill;       // in the order of the slots
    Ints RoleSkillUnlock; // the level that the prompt names, for each skill
    int RoleWeapon = 0;
    Ints RoleScore; // grades: attack, HP, defence, attack speed, crit rate, crit boost
    int RoleBasesort = 0;
    IntLists GetWay; // [text, form, area]

    void Fields(Archive& a) override
    {
        a("Id", Id)("RoleFragment", RoleFragment)("RolePieceUnlock", RolePieceUnlock);
        a("RoleTransformPiece", RoleTransformPiece)("RoleProfession", RoleProfession)("RoleLevel", RoleLevel);
        a("RoleStar", RoleStar)("RoleSkill", RoleSkill)("RoleSkillUnlock", RoleSkillUnlock)("RoleWeapon", RoleWeapon);
        a("RoleScore", RoleScore)("RoleBasesort", RoleBasesort)("GetWay", GetWay);
    }
};

// A hero at one level, and the step to the next.
struct DRNewRoleLevel : DataRow {
    int RoleId = 0, RoleLevel = 0, Attack = 0;
    float AttackSpeed = 0; // seconds from attack to attack
    int Hp = 0, Defense = 0, Shield = 0;
    float CritRate = 0; // percent
    int CritBoost = 0;  // percent
    int CritResist = 0;
    float MoveSpeed = 0;
    int LevelWay = 0;       // 2 is a breakthrough
    int SkillGroup = 0;     // opened by this breakthrough; 0: none
    IntLists RoleLevelCost; // [_, item, count]
    int RoleCE = 0;         // combat power

    void Fields(Archive& a) override
    {
        a("Id", Id)("RoleId", RoleId)("RoleLevel", RoleLevel)("Attack", Attack)("AttackSpeed", AttackSpeed)("Hp", Hp);
        a("Defense", Defense)("Shield", Shield)("CritRate", CritRate)("CritBoost", CritBoost);
        a("CritResist", CritResist)("MoveSpeed", MoveSpeed)("LevelWay", LevelWay)("SkillGroup", SkillGroup);
        a("RoleLevelCost", RoleLevelCost)("RoleCE", RoleCE);
    }
};

// A hero at one phase of a star, and the step to the next.
struct DRNewRoleStar : DataRow {
    int RoleId = 0, RoleStar = 0, RoleStarPhase = 0;
    float RoleStarFactor = 0; // on attributes and combat power
    Ints RoleStarFactorAdd;
    int RoleLeveLimit = 0;       // highest level at this step
    int RoleStarCostFirst = 0;   // fragments
    IntLists RoleStarCostSecond; // [_, item, count]

    void Fields(Archive& a) override
    {
        a("Id", Id)("RoleId", RoleId)("RoleStar", RoleStar)("RoleStarPhase", RoleStarPhase);
        a("RoleStarFactor", RoleStarFactor)("RoleStarFactorAdd", RoleStarFactorAdd)("RoleLeveLimit", RoleLeveLimit);
        a("RoleStarCostFirst", RoleStarCostFirst)("RoleStarCostSecond", RoleStarCostSecond);
    }
};

// One level of a hero's or weapon's skill. The levels of a group stand in order, without gaps.
struct DRNewRoleSkill : DataRow {
    int SkillGroup = 0; // hero × 10 + number of the skill; 1 is the weapon's
    int SkillType = 0;  // 2 is the ultimate
    int SkillLevel = 0;
    int SkillTrigger = 0; // 1 seconds, 2 chance, 3 a value below SkillTriggerValue
    float SkillTriggerValue = 0;
    Ints SkillObject;
    float SkillRange = 0, SkillCastDistance = 0;
    float SkillDuration = 0;  // seconds
    Texts SkillValue;         // texts, read by the skill itself
    float ObsDamageValue = 0; // on things of the scene
    Ints SkillBuff;
    Ints SkillBuffAddRate;            // percent, one for each buff
    FloatLists SkillAttrAdd;          // [AttributeTypeEnum, value]
    Ints UpgradeConsumption;          // [_, item, count] for reaching this level
    int Upgradetounlock = 0;          // relics that the hero must wear
    int SkillCE = 0;                  // combat power
    bool IsUnlockSpecialAttr = false; // listed in the skill panel
    bool IsOtherlevel = false;        // beyond the regular levels, and so all that follow
    Texts OtherParams;                // as SkillValue
    Texts SkillBuffValue;             // filled into the description

    void Fields(Archive& a) override
    {
        a("Id", Id)("SkillGroup", SkillGroup)("SkillType", SkillType)("SkillLevel", SkillLevel);
        a("SkillTrigger", SkillTrigger)("SkillTriggerValue", SkillTriggerValue)("SkillObject", SkillObject);
        a("SkillRange", SkillRange)("SkillCastDistance", SkillCastDistance)("SkillDuration", SkillDuration);
        a("SkillValue", SkillValue)("ObsDamageValue", ObsDamageValue)("SkillBuff", SkillBuff);
        a("SkillBuffAddRate", SkillBuffAddRate)("SkillAttrAdd", SkillAttrAdd);
        a("UpgradeConsumption", UpgradeConsumption)("Upgradetounlock", Upgradetounlock)("SkillCE", SkillCE);
        a("IsUnlockSpecialAttr", IsUnlockSpecialAttr)("IsOtherlevel", IsOtherlevel)("OtherParams", OtherParams);
        a("SkillBuffValue", SkillBuffValue);
    }
};

// A chip that changes one skill.
struct DRSkillChipLib : DataRow {
    static constexpr const char* Missing = "技能芯片库表.xlsx 中没有找到 ID= {0} 的数据! 请检查";

    int Roleid = 0, SkillId = 0, Chipsequencing = 0;
    ChipType Chiptype = {};
    int CalculationType = 0; // 1: Chipvalue is shown as it is, else a tenth of it
    float Chipvalue = 0;
    int UnlockDiamonds = 0;
    int UnlockLevel = 0; // of the skill
    int ChipIcon = 0;
    int ChipCE = 0;       // combat power
    std::string Name;     // empty: text_Chiptitle_{id}
    std::string Describe; // empty: text_Chipdescription_{id}

    void Fields(Archive& a) override
    {
        a("Id", Id)("Roleid", Roleid)("SkillId", SkillId)("Chipsequencing", Chipsequencing)("Chiptype", Chiptype);
        a("CalculationType", CalculationType)("Chipvalue", Chipvalue)("UnlockDiamonds", UnlockDiamonds);
        a("UnlockLevel", UnlockLevel)("ChipIcon", ChipIcon)("ChipCE", ChipCE)("Name", Name)("Describe", Describe);
    }
};

}
