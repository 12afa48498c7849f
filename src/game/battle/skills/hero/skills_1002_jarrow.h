#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Jarrow's skills. Skills with their own source file define their values there.
namespace game {

struct CoinToss : SkillOf<CoinToss, 10021>, WeaponSkill {
    void Read(SkillNumbers& row) { ReadBonus(row); }
};

struct Thorns : SkillOf<Thorns, 10023> {
    Percent Chance, More; // probability of leaving a mark; extra damage per mark
    void Read(SkillNumbers& row) { row("at", Chance, ChipType::GetBuffPercent)(ChipType::AttackPercent, More); }
};

struct LastOrders : SkillOf<LastOrders, 10024> {
    Percent Damage, Sooner; // extra damage; increase of the target's HP limit below which it applies
    void Read(SkillNumbers& row)
    {
        row("damage", Damage, ChipType::AttackPercent)(ChipType::HpTriggerPercent, Sooner);
    }
};

}
