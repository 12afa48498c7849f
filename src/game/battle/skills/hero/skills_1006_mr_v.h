#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Mr. V's skills. Skills with their own source file define their values there.
namespace game {

struct SlowHands : SkillValues<SlowHands, 10061>, WeaponBonus {
    void Read(SkillReader& row) { ReadBonus(row); }
};

struct TimeFlies : SkillValues<TimeFlies, 10063> {
    int Fairies = 0;             // maximum number of fairies
    float Window = 0;            // seconds in which lost HP are added up; also seconds between two fairies
    float IntervalReduction = 0; // seconds by which the next fairy appears earlier, from chips
    Percent Lost, Heal;          // shares of a hero's HP: loss that calls a fairy; HP that the fairy heals
    void Read(SkillReader& row)
    {
        row("Fairies", Fairies)("Window", Window)("Lost", Lost);
        row("Heal", Heal, ChipType::MrV_10063_AddTreatHpPercent)(ChipType::MrV_10063_ReduceRechargeTime,
                                                                 IntervalReduction);
    }
};

}
