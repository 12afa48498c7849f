#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Julia's skills. Skills with their own source file define their values there.
namespace game {

struct CleanBarrel : SkillValues<CleanBarrel, 10071>, WeaponBonus {
    void Read(SkillReader& row) { ReadBonus(row); }
};

struct SoftSpot : SkillValues<SoftSpot, 10073> {
    Percent Chance, ExtraDamage; // chance to ignore defence; damage that chips add against shields
    void Read(SkillReader& row)
    {
        row("chance", Chance, ChipType::GetBuffPercent)(ChipType::AttackPercent, ExtraDamage);
    }
};

}
