#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Jarrow's skills. Skills with their own source file define their values there.
namespace game {

struct CoinToss : SkillValues<CoinToss, 10021>, WeaponBonus {
    void Read(SkillReader& row) { ReadBonus(row); }
};

struct Thorns : SkillValues<Thorns, 10023> {
    Percent Chance, ExtraDamage; // probability of leaving a mark; extra damage per mark
    void Read(SkillReader& row) { row("at", Chance, ChipType::GetBuffPercent)(ChipType::AttackPercent, ExtraDamage); }
};

struct LastOrders : SkillValues<LastOrders, 10024> {
    Percent Damage, ExtraHpLimit; // extra damage; increase of the target's HP limit below which it applies
    void Read(SkillReader& row)
    {
        row("damage", Damage, ChipType::AttackPercent)(ChipType::HpTriggerPercent, ExtraHpLimit);
    }
};

}
