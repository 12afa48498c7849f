#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Omega's skills. Skills with their own source file define their values there.
namespace game {

struct UpYouGo : SkillValues<UpYouGo, 10051>, WeaponBonus {
    int Held = 0;
    Percent Harder; // maximum extra damage, share of Omega's attack
    void Read(SkillReader& row)
    {
        row("Held", Held)("Harder", Harder);
        ReadBonus(row);
    }
};

struct Rising : SkillValues<Rising, 10053> {
    // chance that a kill adds a bonus; from chips: attack and attack speed per bonus
    Percent Chance, ExtraAttack, ExtraAttackSpeed;
    int Most = 0;
    void Read(SkillReader& row)
    {
        row("at", Chance, ChipType::GetBuffPercent)("Most", Most, ChipType::BuffOverlayNun);
        row(ChipType::AttackPercent, ExtraAttack)(ChipType::AddAttackSpeedPercent, ExtraAttackSpeed);
    }
};

}
