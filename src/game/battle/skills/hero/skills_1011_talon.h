#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Talon's skills. Skills with their own source file define their values there.
namespace game {

struct HandleWithCare : SkillValues<HandleWithCare, 10111>, WeaponBonus {
    float Range = 0; // metres: explosion range of each missile
    void Read(SkillReader& row)
    {
        row("range", Range);
        ReadBonus(row);
    }
};

struct LunchBreak : SkillValues<LunchBreak, 10113> {
    Percent Heal, First, Second, Third; // healing, share of Talon's HP; three HP limits at which he heals himself
    void Read(SkillReader& row) { row("at", Heal)("First", First)("Second", Second)("Third", Third); }
};

struct ReturnToSender : SkillValues<ReturnToSender, 10114> {
    int Ground = 0, Marked = 0, Burst = 0; // id of the ground residue; maximum number of exploding rings; ring damage
    float Reach = 0;
    void Read(SkillReader& row) { row("Ground", Ground)("Marked", Marked)("Reach", Reach)("Burst", Burst); }
};

struct Overtime : SkillValues<Overtime, 10115>, LowHealth {
    Percent ExtraHpLimit, ExtraAttack; // from chips: added to the HP limit at which the skill begins; extra attack
    void Read(SkillReader& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, ExtraHpLimit)(ChipType::AttackPercent, ExtraAttack);
    }
};

}
