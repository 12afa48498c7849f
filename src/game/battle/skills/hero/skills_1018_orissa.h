#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Orissa's skills. Skills with their own source file define their values there.
namespace game {

struct RoadWorks : SkillValues<RoadWorks, 10181>, WeaponBonus {
    int AttacksBetween = 0; // number of attacks between two spinning attacks
    void Read(SkillReader& row)
    {
        row("at", AttacksBetween);
        ReadBonus(row);
    }
};

struct Bookkeeping : SkillValues<Bookkeeping, 10183> {
    float Window = 0, Guard = 0; // seconds in which hits are counted; seconds that Orissa is on guard
    int Hits = 0;
    Percent Share; // share of the damage to other heroes that Orissa takes for them
    void Read(SkillReader& row)
    {
        row("Window", Window)("Hits", Hits)("Guard", Guard, ChipType::Otulissa_10183_AddShieldTime);
        row("Share", Share, ChipType::Otulissa_10183_AddDefPercent);
    }
};

struct Interest : SkillValues<Interest, 10184> {
    void Read(SkillReader& row)
    {
        Percent damage; // only read so that the packer checks the row; DamageOf calculates the damage
        row("damage", damage, ChipType::AttackPercent);
    }
};

}
