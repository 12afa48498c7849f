#pragma once
#include "game/core/enums/heroes.h"
#include "game/data/rows/names.h"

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
    Ints RoleScore; // grades: attack, health, defence, attack speed, crit rate, crit boost
    int RoleBasesort = 0;
    IntLists GetWay; // [text, form, area]

    void Fields(Archive& a) override
    {
        a("Id",
          Naming(
              Id,
              "NewRoleLevel.RoleId and objects/Role/Role{0}.json and text_name_role_{0} and text_career_role_{0} and "
              "Icon_Role/icon_role_{0}1 and Icon_Prop/icon_piece_role_{0} and Icon_Prop/icon_piece_weapon_{0}1"));
        a("RoleFragment", Naming(RoleFragment, "Item"))("RolePieceUnlock", RolePieceUnlock);
        a("RoleTransformPiece", RoleTransformPiece)("RoleProfession", RoleProfession);
        a("RoleLevel", Naming(RoleLevel, "[lowest>0, highest>0]"))("RoleStar", Naming(RoleStar, "[lowest, highest]"));
        a("RoleSkill", Naming(RoleSkill, "NewRoleSkill.SkillGroup"))("RoleSkillUnlock", RoleSkillUnlock);
        a("RoleWeapon", Naming(RoleWeapon, "NewWeaponBase"));
        a("RoleScore", Naming(RoleScore, "[attack, health, defence, attack speed, crit rate, crit boost]"));
        a("RoleBasesort", RoleBasesort)("GetWay", Naming(GetWay, "none or [text_role_jump_{0}, UIFormId, area]"));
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
    int LevelWay = 0;       // see LevelWay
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
        a("Id", Id)("RoleId", RoleId)("RoleStar", Naming(RoleStar, "text_des_weapon_{RoleId}_{0}"));
        a("RoleStarPhase", RoleStarPhase)("RoleStarFactor", RoleStarFactor)("RoleStarFactorAdd", RoleStarFactorAdd);
        a("RoleLeveLimit", RoleLeveLimit)("RoleStarCostFirst", RoleStarCostFirst);
        a("RoleStarCostSecond", RoleStarCostSecond);
    }
};

// One level of a hero's or weapon's skill. The levels of a group stand in order, without gaps.
struct DRNewRoleSkill : DataRow {
    int SkillGroup = 0; // hero × 10 + number of the skill; 1 is the weapon's
    int SkillType = 0;  // see SkillType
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
        a("Id", Id)("SkillGroup", Naming(SkillGroup, "text_name_skill_{0} and text_des_skill_{0}_0 and "
                                                     "ui/signs/SkillGroup_{0}.svg or Icon_Skill/icon_skill_{0}"));
        a("SkillType", SkillType)("SkillLevel", SkillLevel)("SkillTrigger", SkillTrigger);
        a("SkillTriggerValue", SkillTriggerValue)("SkillObject", SkillObject)("SkillRange", SkillRange);
        a("SkillCastDistance", SkillCastDistance)("SkillDuration", SkillDuration)("SkillValue", SkillValue);
        a("ObsDamageValue", ObsDamageValue)("SkillBuff", Naming(SkillBuff, "none or Buff"));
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
    enum { ShownAsItIs = 1 }; // else a tenth of it
    int CalculationType = 0;  // of Chipvalue
    float Chipvalue = 0;
    int UnlockDiamonds = 0;
    int UnlockLevel = 0; // of the skill
    int ChipIcon = 0;
    int ChipCE = 0;       // combat power
    std::string Name;     // empty: text_Chiptitle_{id}
    std::string Describe; // empty: text_Chipdescription_{id}

    void Fields(Archive& a) override
    {
        a("Id", Id)("Roleid", Roleid)("SkillId", Naming(SkillId, "NewRoleSkill.SkillGroup"));
        a("Chipsequencing", Chipsequencing)("Chiptype", Chiptype)("CalculationType", CalculationType);
        a("Chipvalue", Chipvalue)("UnlockDiamonds", UnlockDiamonds)("UnlockLevel", UnlockLevel);
        a("ChipIcon", Naming(ChipIcon, "ui/signs/ChipIcon_{0}.svg"));
        a("ChipCE", ChipCE)("Name", Naming(Name, "none or {0}"))("Describe", Naming(Describe, "none or {0}"));
    }
};

}
