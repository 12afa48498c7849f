#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Orissa's skills count; one with a source of its own counts there.
namespace game {

struct RoadWorks : SkillOf<RoadWorks, 10181>, WeaponSkill {
    int Between = 0; // sweeps from one whirl to the next
    void Read(SkillNumbers& row)
    {
        row("at", Between);
        ReadBonus(row);
    }
};

struct Bookkeeping : SkillOf<Bookkeeping, 10183> {
    float Window = 0, Guard = 0; // seconds in which the hits count; that she stands there
    int Hits = 0;
    Percent Share; // of what others are dealt
    void Read(SkillNumbers& row)
    {
        row("Window", Window)("Hits", Hits)("Guard", Guard, ChipType::Otulissa_10183_AddShieldTime);
        row("Share", Share, ChipType::Otulissa_10183_AddDefPercent);
    }
};

struct Interest : SkillOf<Interest, 10184> {
    void Read(SkillNumbers& row)
    {
        Percent damage;
        row("damage", damage, ChipType::AttackPercent);
    }
};

}
