#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Omega's skills count; one with a source of its own counts there.
namespace game {

struct UpYouGo : SkillOf<UpYouGo, 10051>, WeaponSkill {
    int Held = 0;
    Percent Harder; // of his attack, in the end
    void Read(SkillNumbers& row) { row("Held", Held)("Harder", Harder), ReadBonus(row); }
};

struct Rising : SkillOf<Rising, 10053> {
    Percent Chance, Harder, Faster; // for each kill; with each step, by his chips
    int Most = 0;
    void Read(SkillNumbers& row)
    {
        row("at", Chance, ChipType::GetBuffPercent)("Most", Most, ChipType::BuffOverlayNun);
        row(ChipType::AttackPercent, Harder)(ChipType::AddAttackSpeedPercent, Faster);
    }
};

}
