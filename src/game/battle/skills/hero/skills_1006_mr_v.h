#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Mr. V's skills count; one with a source of its own counts there.
namespace game {

struct SlowHands : SkillOf<SlowHands, 10061>, WeaponSkill {
    void Read(SkillNumbers& row) { ReadBonus(row); }
};

struct TimeFlies : SkillOf<TimeFlies, 10063> {
    int Fairies = 0;    // at most
    float Window = 0;   // seconds in which losses count, and until there is one more fairy
    float Sooner = 0;   // that she comes, by his chips
    Percent Lost, Heal; // of somebody's health: what calls her, what she brings
    void Read(SkillNumbers& row)
    {
        row("Fairies", Fairies)("Window", Window)("Lost", Lost);
        row("Heal", Heal, ChipType::MrV_10063_AddTreatHpPercent)(ChipType::MrV_10063_ReduceRechargeTime, Sooner);
    }
};

}
