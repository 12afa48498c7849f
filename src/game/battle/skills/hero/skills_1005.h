#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Omega's skills count.
namespace game {

struct UpYouGo : WeaponSkill {
    static constexpr int Skill = 10051;
    int Held = 0;
    Percent Harder; // of his attack, in the end
    void Read(SkillNumbers& row) { row("Held", Held)("Harder", Harder), ReadBonus(row); }
};

struct PersonalSpace {
    static constexpr int Skill = 10052;
    float Sight = 0; // nobody so near: he keeps it
    void Read(SkillNumbers& row) { row("distance", Sight); }
};

struct Rising {
    static constexpr int Skill = 10053;
    Percent Chance, Harder, Faster; // for each kill; with each step, by his chips
    int Most = 0;
    void Read(SkillNumbers& row)
    {
        row("at", Chance, ChipType::GetBuffPercent)("Most", Most, ChipType::BuffOverlayNun);
        row(ChipType::AttackPercent, Harder)(ChipType::AddAttackSpeedPercent, Faster);
    }
};

struct MovingService {
    static constexpr int Skill = 10054;
    float Range = 0, Sight = 0; // of the impact; in which he looks for weak ones
    void Read(SkillNumbers& row) { row("range", Range, ChipType::AttackRound)("distance", Sight); }
};

}
