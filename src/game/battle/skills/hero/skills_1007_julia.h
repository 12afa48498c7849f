#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Julia's skills count; one with a source of its own counts there.
namespace game {

struct CleanBarrel : SkillOf<CleanBarrel, 10071>, WeaponSkill {
    void Read(SkillNumbers& row) { ReadBonus(row); }
};

struct SoftSpot : SkillOf<SoftSpot, 10073> {
    Percent Chance, OnTop; // to find it; of the attack, at shields
    void Read(SkillNumbers& row) { row("chance", Chance, ChipType::GetBuffPercent)(ChipType::AttackPercent, OnTop); }
};

}
