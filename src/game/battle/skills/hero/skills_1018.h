#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Orissa's skills count.
namespace game {

struct RoadWorks : WeaponSkill {
    static constexpr int Skill = 10181;
    int Between = 0; // sweeps from one whirl to the next
    void Read(SkillNumbers& row)
    {
        row("at", Between);
        ReadBonus(row);
    }
};

struct BehindMe {
    static constexpr int Skill = 10182;
    float Seconds = 0;
    Percent Shield; // of her health
    void Read(SkillNumbers& row)
    {
        row("seconds", Seconds);
        row("Shield", Shield, ChipType::Otulissa_10182_AddShieldHp, TalentTypeEnum::AddSkillShieldValue_1018);
    }
};

struct Bookkeeping {
    static constexpr int Skill = 10183;
    float Window = 0, Guard = 0; // seconds in which the hits count; that she stands there
    int Hits = 0;
    Percent Share; // of what others are dealt
    void Read(SkillNumbers& row)
    {
        row("Window", Window)("Hits", Hits)("Guard", Guard, ChipType::Otulissa_10183_AddShieldTime);
        row("Share", Share, ChipType::Otulissa_10183_AddDefPercent);
    }
};

struct Interest {
    static constexpr int Skill = 10184;
    void Read(SkillNumbers& row)
    {
        Percent damage;
        row("damage", damage, ChipType::AttackPercent);
    }
};

}
