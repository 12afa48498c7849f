#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Jarrow's skills count; one with a source of its own counts there.
namespace game {

struct CoinToss : SkillOf<CoinToss, 10021>, WeaponSkill {
    void Read(SkillNumbers& row) { ReadBonus(row); }
};

struct Thorns : SkillOf<Thorns, 10023> {
    Percent Chance, More; // to leave a mark; what each mark adds besides its buff
    void Read(SkillNumbers& row) { row("at", Chance, ChipType::GetBuffPercent)(ChipType::AttackPercent, More); }
};

struct LastOrders : SkillOf<LastOrders, 10024> {
    Percent Damage, Sooner; // more; at how much more health
    void Read(SkillNumbers& row)
    {
        row("damage", Damage, ChipType::AttackPercent)(ChipType::HpTriggerPercent, Sooner);
    }
};

}
