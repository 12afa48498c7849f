#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Talon's skills count.
namespace game {

struct HandleWithCare : WeaponSkill {
    static constexpr int Skill = 10111;
    float Range = 0; // of each blast
    void Read(SkillNumbers& row)
    {
        row("range", Range);
        ReadBonus(row);
    }
};

struct BulkDelivery {
    static constexpr int Skill = 10112;
    int Missiles = 0, Missile = 0, Blast = 0; // how many; their effects
    float Interval = 0, Range = 0, Distance = 0;
    void Read(SkillNumbers& row)
    {
        row("Missiles", Missiles, ChipType::Tyrone_10112_AddRocketMissileNum, TalentTypeEnum::AddRocketNumber_1011);
        row("Interval", Interval)("Missile", Missile)("Blast", Blast)("distance", Distance);
        row("range", Range, {}, TalentTypeEnum::AddSkillScope_1011);
    }
};

struct LunchBreak {
    static constexpr int Skill = 10113;
    Percent Heal, First, Second, Third; // the shares of his health at which he has one
    void Read(SkillNumbers& row) { row("at", Heal)("First", First)("Second", Second)("Third", Third); }
};

struct ReturnToSender {
    static constexpr int Skill = 10114;
    int Ground = 0, Marked = 0, Burst = 0; // what the last missile leaves; how many keep a ring; how hard that bursts
    float Reach = 0;
    void Read(SkillNumbers& row) { row("Ground", Ground)("Marked", Marked)("Reach", Reach)("Burst", Burst); }
};

struct Overtime : LowHealth {
    static constexpr int Skill = 10115;
    Percent Sooner, Harder; // by his chips
    void Read(SkillNumbers& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, Sooner)(ChipType::AttackPercent, Harder);
    }
};

}
