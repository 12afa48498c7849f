#pragma once
#include "game/core/enums/buffs.h"
#include "game/core/enums/fighting.h"
#include "game/data/rows/column_rules.h"

// Enemies, the turret, buffs and areas on the ground.
namespace game {

// A type of enemy.
struct DRMonsterBase : DataRow {
    static constexpr const char* Missing = "怪物基础表.xlsx 中没找到id={0}的数据！请检查！";

    std::string ClassName;
    std::string AssetName; // file in objects/Enemy
    enum { OwnTree, AtCar, AtBarricade };
    int BehaviorType = OwnTree; // the enemy's behaviour tree: its own, or one for battles at a car or a barricade
    EnemyType MonsterType = {};
    bool IsShowTimeLine = false; // true: a boss with its own entrance cutscene
    bool IsCanKnockDown = false;
    float ShapeFactor = 0; // size factor of effects on the enemy's body
    int Attack = 0;
    float AttackSpeed = 0; // not a speed: seconds between two attacks
    int Hp = 0, Defense = 0, Shield = 0;
    int CritRate = 0;  // percent: chance of a critical hit
    int CritBoost = 0; // percent of the normal damage for a critical hit
    int CritResist = 0;
    float MoveSpeed = 0;      // metres per second while the enemy wanders
    float MoveSpeed1 = 0;     // metres per second while the enemy chases heroes
    float SensingRange = 0;   // metres: the enemy notices heroes within this distance
    float AttackDistance = 0; // metres: the enemy attacks heroes within this distance
    float DamageDistance = 0; // metres: range of the enemy's hit
    Ints Skill;               // ids in MonsterSkill; 0 is ignored
    IntLists DropReward;      // [drop library, percent]; each entry has its own chance
    float BodyHight = 0;      // metres above the ground: effects of body hits appear here
    float HeadHight = 0;      // metres above the ground: effects of head hits appear here

    void Fields(Archive& a) override
    {
        a("Id", WithRule(Id, "text_name_monster_{0} and text_des_monster_{0} and Icon_Monster/icon_monster_{0}_01"));
        a("ClassName", WithRule(ClassName, "Enemy"));
        a("AssetName", WithRule(AssetName, "objects/Enemy/{0}.json"))("BehaviorType", BehaviorType);
        a("MonsterType", WithRule(MonsterType, "EnemyType"))("IsShowTimeLine", IsShowTimeLine);
        a("IsCanKnockDown", IsCanKnockDown)("ShapeFactor", ShapeFactor)("Attack", Attack);
        a("AttackSpeed", WithRule(AttackSpeed, "seconds>0"))("Hp", WithRule(Hp, "health>0"))("Defense", Defense);
        a("Shield", Shield)("CritRate", CritRate)("CritBoost", CritBoost)("CritResist", CritResist);
        a("MoveSpeed", MoveSpeed)("MoveSpeed1", MoveSpeed1)("SensingRange", SensingRange);
        a("AttackDistance", AttackDistance)("DamageDistance", DamageDistance);
        a("Skill", WithRule(Skill, "none or MonsterSkill"))("DropReward", WithRule(DropReward, "[DropLib, percent]"));
        a("BodyHight", BodyHight)("HeadHight", HeadHight);
    }
};

// A skill of an elite enemy or a boss.
struct DRMonsterSkill : DataRow {
    static constexpr const char* Missing = "怪物技能表.xlsx 中没找到id={0}的数据！请检查！";

    int SkillEffectType = 0;
    int SkillPriority = 0; // the ready skill with the lowest number is used; 100: cast by other code instead
    // When the skill is ready. 1: after TriggerValue seconds, 2: with a chance of TriggerValue percent, 3: always, if
    // TriggerValue is above 0.
    int SkillTrigger = 0;
    int TriggerValue = 0;
    float HpTriggerValue = 0; // share of the enemy's health (0–1) at or below which the skill can be used; 1: always
    Floats ReleaseDis;        // [min, max] metres to the target
    Ints SkillObject;       // targets that the skill damages. 1, 2: ordinary zombies, 3: elites, 4: bosses, 5: heroes
    int SkillRangeType = 0; // 1: sector, 2: rectangle
    Floats SkillRange;      // [radius, degrees] or [length, width]
    float SkillCd = 0;
    float SkillDuration = 0; // seconds that the effect lasts
    int SkillApplyValue = 0; // usually the damage, in percent of the enemy's attack
    Ints SkillBuff;
    Texts OtherParams;        // arguments for the code of this skill
    float ObsDamageValue = 0; // damage to scene objects

    void Fields(Archive& a) override
    {
        a("Id", Id)("SkillEffectType", SkillEffectType)("SkillPriority", SkillPriority);
        a("SkillTrigger", WithRule(SkillTrigger, "1-3"))("TriggerValue", TriggerValue)("HpTriggerValue",
                                                                                       HpTriggerValue);
        a("ReleaseDis", WithRule(ReleaseDis, "[least, most]"))("SkillObject", WithRule(SkillObject, "1-5"));
        a("SkillRangeType", SkillRangeType)("SkillRange", WithRule(SkillRange, "[radius, degrees]"));
        a("SkillCd", SkillCd)("SkillDuration", SkillDuration);
        a("SkillApplyValue", SkillApplyValue)("SkillBuff", WithRule(SkillBuff, "none or Buff"));
        a("OtherParams", OtherParams)("ObsDamageValue", ObsDamageValue);
    }
};

// The turret of the machine gun mode. Its id is 10000 + the average level of the team.
struct DRMiniGun : DataRow {
    static constexpr const char* Missing = "机枪守卫模式-机枪表.xlsx 中没找到id={0}的数据！请检查！";

    int GunLevel = 0, Attack = 0;
    float AttackSpeed = 0; // not a speed: seconds between two attacks
    int Hp = 0, Defense = 0;
    float CritRate = 0; // percent: chance of a critical hit
    int CritBoost = 0;  // percent of the normal damage for a critical hit

    void Fields(Archive& a) override
    {
        a("Id", Id)("GunLevel", GunLevel)("Attack", Attack);
        a("AttackSpeed", WithRule(AttackSpeed, "seconds>0"))("Hp", WithRule(Hp, "health>0"))("Defense", Defense);
        a("CritRate", CritRate)("CritBoost", CritBoost);
    }
};

struct DRBuff : DataRow {
    static constexpr const char* Missing = "Buff表.xlsx中找不到id={0}的数据！";

    std::string BuffName;
    game::BuffType BuffType = {};
    int BuffStorey = 0;
    float BuffFigureType = 0;
    Floats BuffFigureList; // percentages; BuffType defines their meaning
    float BuffSec = 0;     // seconds that the buff lasts
    float BuffDot = 0;     // seconds between two applications of the buff; 0: applied once
    int BuffDamage = 0;
    std::string BuffCategory; // BUFF, DEBUFF or None
    Ints BuffExclusiveList;   // an active buff of these types blocks this buff; the list ends at the first 0
    Ints BuffWeedOutList;

    void Fields(Archive& a) override
    {
        a("Id", Id)("BuffName", BuffName)("BuffType", WithRule(BuffType, "BuffType"))("BuffStorey", BuffStorey);
        a("BuffFigureType", BuffFigureType)("BuffFigureList", BuffFigureList)("BuffSec", BuffSec)("BuffDot", BuffDot);
        a("BuffDamage", BuffDamage)("BuffCategory", WithRule(BuffCategory, "BuffCategory"));
        a("BuffExclusiveList",
          WithRule(BuffExclusiveList, "BuffType"))("BuffWeedOutList", WithRule(BuffWeedOutList, "none or BuffType"));
    }
};

// An area on the ground, such as fire or poison, that repeatedly applies buffs.
struct DRResidue : DataRow {
    static constexpr const char* Missing = "残留物表.xlsx中找不到id={0}的数据！";

    float DurationTime = 0; // seconds that the area stays; 0 or less: stays for the whole battle and applies no buffs
    float DamageRange = 0;
    float DamageRate = 0; // seconds between two applications of the buffs
    Ints BuffList;
    std::string AssetName;
    int SoundId = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("DurationTime", DurationTime)("DamageRange", DamageRange)("DamageRate", DamageRate);
        a("BuffList", WithRule(BuffList, "none or Buff"));
        a("AssetName", WithRule(AssetName, "objects/Skill/Residue/{0}.json"));
        a("SoundId", WithRule(SoundId, "none or GameSound"));
    }
};

}
