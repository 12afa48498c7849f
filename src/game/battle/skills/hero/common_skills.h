#pragma once
#include "game/battle/skills/skill_numbers.h"

// What several heroes' skills count alike.
namespace game {

// Each weapon's skill ends with what it gives its hero: attack, health, and damage while he is more than half
// healthy.
struct WeaponSkill {
    Percent Attack, Health, Healthy;
    void ReadBonus(SkillNumbers& row) { row("Attack", Attack)("Health", Health)("Healthy", Healthy); }
};

// Wakes when his health falls below a share, and grows with each further step that it falls.
struct LowHealth {
    Percent Below, More, Step, Each, Most;
    void Read(SkillNumbers& row) { row("at", Below)("More", More)("Step", Step)("Each", Each)("Most", Most); }
};

}
