#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Talon's skills count; one with a source of its own counts there.
namespace game {

struct HandleWithCare : SkillOf<HandleWithCare, 10111>, WeaponSkill {
    float Range = 0; // of each blast
    void Read(SkillNumbers& row)
    {
        row("range", Range);
        ReadBonus(row);
    }
};

struct LunchBreak : SkillOf<LunchBreak, 10113> {
    Percent Heal, First, Second, Third; // the shares of his health at which he has one
    void Read(SkillNumbers& row) { row("at", Heal)("First", First)("Second", Second)("Third", Third); }
};

struct ReturnToSender : SkillOf<ReturnToSender, 10114> {
    int Ground = 0, Marked = 0, Burst = 0; // what the last missile leaves; how many keep a ring; how hard that bursts
    float Reach = 0;
    void Read(SkillNumbers& row) { row("Ground", Ground)("Marked", Marked)("Reach", Reach)("Burst", Burst); }
};

struct Overtime : SkillOf<Overtime, 10115>, LowHealth {
    Percent Sooner, Harder; // by his chips
    void Read(SkillNumbers& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, Sooner)(ChipType::AttackPercent, Harder);
    }
};

}
