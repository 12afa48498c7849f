#pragma once
#include "game/battle/skills/skill_reader.h"

// Values that skills of several heroes have in common.
namespace game {

// The last three values in the row of each weapon's skill are bonuses for its hero: attack, HP, and extra damage
// while the hero has more than half of his HP.
struct WeaponBonus {
    Percent Attack, Health, Healthy;
    void ReadBonus(SkillReader& row) { row("Attack", Attack)("Health", Health)("Healthy", Healthy); }
};

// Values of skills that begin when the hero's HP fall below a percentage and grow with each further step of lost HP.
struct LowHealth {
    Percent HpLimit, More, Step, Each, Most;
    void Read(SkillReader& row) { row("at", HpLimit)("More", More)("Step", Step)("Each", Each)("Most", Most); }
};

}
