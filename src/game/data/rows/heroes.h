#pragma once
#include "game/core/enums/heroes.h"
#include "game/data/rows/column_rules.h"

// Heroes, their levels, stars, skills and chips.
namespace game {

struct DRNewRoleBase : DataRow {
    static constexpr const char* Missing = "New角色基础表.xlsx 中没找到id={0}的数据！请检查！";

    int RoleFragment = 0;       // item needed for raising stars
    int RolePieceUnlock = 0;    // price of the hero in diamonds, not in fragments; 0: cannot be bought with diamonds
    int RoleTransformPiece = 0; // fragments given instead of a hero that the player already owns
    int RoleProfession = 0;
    Ints RoleLevel;       // [lowest, highest] level of the hero
    Ints RoleStar;        // [lowest, highest] number of stars
    Ints RoleSkill;       // skill groups in the order of the skill slots
    Ints RoleSkillUnlock; // for each skill: hero level shown as the requirement
    int RoleWeapon = 0;
    Ints RoleScore; // grades of attack, health, defence, attack speed, critical rate and critical damage
    int RoleBasesort = 0;
    IntLists GetWay; // where to get the hero: [text id, UIFormId, shop page]

    void Fields(Archive& a) override
    {
        a("Id",
          WithRule(
              Id,
              "NewRoleLevel.RoleId and objects/Role/Role{0}.json and text_name_role_{0} and text_career_role_{0} and "
              "Icon_Role/icon_role_{0}1 and Icon_Prop/icon_piece_role_{0} and Icon_Prop/icon_piece_weapon_{0}1"));
        a("RoleFragment", WithRule(RoleFragment, "Item"))("RolePieceUnlock", RolePieceUnlock);
        a("RoleTransformPiece", RoleTransformPiece)("RoleProfession", RoleProfession);
        a("RoleLevel", WithRule(RoleLevel, "[lowest>0, highest>0]"))("RoleStar",
                                                                     WithRule(RoleStar, "[lowest, highest]"));
        a("RoleSkill", WithRule(RoleSkill, "NewRoleSkill.SkillGroup"))("RoleSkillUnlock", RoleSkillUnlock);
        a("RoleWeapon", WithRule(RoleWeapon, "NewWeaponBase"));
        a("RoleScore", WithRule(RoleScore, "[attack, health, defence, attack speed, crit rate, crit boost]"));
        a("RoleBasesort", RoleBasesort)("GetWay", WithRule(GetWay, "none or [text_role_jump_{0}, UIFormId, area]"));
    }
};

// Attributes of a hero at one level, and the cost of the next level.
struct DRNewRoleLevel : DataRow {
    int RoleId = 0, RoleLevel = 0, Attack = 0;
    float AttackSpeed = 0; // seconds between two attacks
    int Hp = 0, Defense = 0, Shield = 0;
    float CritRate = 0; // percent: chance of a critical hit
    int CritBoost = 0;  // percent of the normal damage for a critical hit
    int CritResist = 0;
    float MoveSpeed = 0;
    int LevelWay = 0;       // values: see enum LevelWay
    int SkillGroup = 0;     // skill unlocked by this breakthrough; 0: unlocks nothing
    IntLists RoleLevelCost; // [unused, item, count]
    int RoleCE = 0;         // combat power of the hero at this level

    void Fields(Archive& a) override
    {
        a("Id", Id)("RoleId", RoleId)("RoleLevel", RoleLevel)("Attack", Attack)("AttackSpeed", AttackSpeed)("Hp", Hp);
        a("Defense", Defense)("Shield", Shield)("CritRate", CritRate)("CritBoost", CritBoost);
        a("CritResist", CritResist)("MoveSpeed", MoveSpeed)("LevelWay", LevelWay)("SkillGroup", SkillGroup);
        a("RoleLevelCost", RoleLevelCost)("RoleCE", RoleCE);
    }
};

// Attributes of a hero at one phase of a star, and the cost of the next phase.
struct DRNewRoleStar : DataRow {
    int RoleId = 0, RoleStar = 0, RoleStarPhase = 0;
    float RoleStarFactor = 0; // factor for attributes and combat power
    Ints RoleStarFactorAdd;
    int RoleLeveLimit = 0;       // highest hero level at this phase of the star
    int RoleStarCostFirst = 0;   // fragments that the next phase of the star costs, besides RoleStarCostSecond
    IntLists RoleStarCostSecond; // [unused, item, count]

    void Fields(Archive& a) override
    {
        a("Id", Id)("RoleId", RoleId)("RoleStar", WithRule(RoleStar, "text_des_weapon_{RoleId}_{0}"));
        a("RoleStarPhase", RoleStarPhase)("RoleStarFactor", RoleStarFactor)("RoleStarFactorAdd", RoleStarFactorAdd);
        a("RoleLeveLimit", RoleLeveLimit)("RoleStarCostFirst", RoleStarCostFirst);
        a("RoleStarCostSecond", RoleStarCostSecond);
    }
};

// One level of a hero's or weapon's skill. The levels of a skill group follow each other without gaps.
struct DRNewRoleSkill : DataRow {
    int SkillGroup = 0; // hero id × 10 + number of the skill; number 1 is the weapon's skill
    int SkillType = 0;  // values: see enum SkillType
    int SkillLevel = 0;
    // When the skill is ready. 1: after SkillTriggerValue seconds, 2: with a chance of SkillTriggerValue percent, 3:
    // always, if SkillTriggerValue is above 0.
    int SkillTrigger = 0;
    float SkillTriggerValue = 0;
    Ints SkillObject;
    float SkillRange = 0, SkillCastDistance = 0;
    float SkillDuration = 0;  // seconds that the effect lasts
    Texts SkillValue;         // numbers as text; the skill's code defines their meaning
    float ObsDamageValue = 0; // damage to scene objects
    Ints SkillBuff;
    Ints SkillBuffAddRate;            // percent chance of each buff in SkillBuff
    FloatLists SkillAttrAdd;          // [AttributeTypeEnum, value]
    Ints UpgradeConsumption;          // cost of this level: [unused, item, count]
    int Upgradetounlock = 0;          // number of relics that the hero must wear to reach this skill level
    int SkillCE = 0;                  // combat power of the skill
    bool IsUnlockSpecialAttr = false; // despite the name, true: the skill panel lists this skill level
    bool IsOtherlevel = false;        // true: heroes cannot reach this level or any later one
    Texts OtherParams;                // more numbers as text; the skill's code defines their meaning
    Texts SkillBuffValue;             // numbers inserted into the description

    void Fields(Archive& a) override
    {
        a("Id", Id)("SkillGroup", WithRule(SkillGroup, "text_name_skill_{0} and text_des_skill_{0}_0 and "
                                                       "ui/signs/SkillGroup_{0}.svg or Icon_Skill/icon_skill_{0}"));
        a("SkillType", SkillType)("SkillLevel", SkillLevel)("SkillTrigger", SkillTrigger);
        a("SkillTriggerValue", SkillTriggerValue)("SkillObject", SkillObject)("SkillRange", SkillRange);
        a("SkillCastDistance", SkillCastDistance)("SkillDuration", SkillDuration)("SkillValue", SkillValue);
        a("ObsDamageValue", ObsDamageValue)("SkillBuff", WithRule(SkillBuff, "none or Buff"));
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
    enum { ShownAsItIs = 1 }; // value of CalculationType; with any other value, pages show Chipvalue / 10
    int CalculationType = 0;  // ShownAsItIs: Chipvalue is shown unchanged
    float Chipvalue = 0;
    int UnlockDiamonds = 0;
    int UnlockLevel = 0; // skill level from which the chip is available
    int ChipIcon = 0;
    int ChipCE = 0;       // combat power of the chip
    std::string Name;     // text key; if empty, the key is text_Chiptitle_{Id}
    std::string Describe; // text key; if empty, the key is text_Chipdescription_{Id}

    void Fields(Archive& a) override
    {
        a("Id", Id)("Roleid", Roleid)("SkillId", WithRule(SkillId, "NewRoleSkill.SkillGroup"));
        a("Chipsequencing", Chipsequencing)("Chiptype", Chiptype)("CalculationType", CalculationType);
        a("Chipvalue", Chipvalue)("UnlockDiamonds", UnlockDiamonds)("UnlockLevel", UnlockLevel);
        a("ChipIcon", WithRule(ChipIcon, "ui/signs/ChipIcon_{0}.svg"));
        a("ChipCE", ChipCE)("Name", WithRule(Name, "none or {0}"))("Describe", WithRule(Describe, "none or {0}"));
    }
};

}
