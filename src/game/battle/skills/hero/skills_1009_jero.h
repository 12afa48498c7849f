#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Jero's skills count; one with a source of its own counts there.
namespace game {

struct Both : SkillOf<Both, 10091>, WeaponSkill {
    static constexpr auto Takes = AttackOf::Now;
    float Between = 0; // attacks from one wave to the next
    void Read(SkillNumbers& row) { row("at", Between), ReadBonus(row); }
};

struct WarmedUp : SkillOf<WarmedUp, 10093> {
    float Longer = 0; // seconds
    Percent CritRate, CritBoost;
    void Read(SkillNumbers& row)
    {
        row(ChipType::AddKeepTime, Longer)(ChipType::Jero_10093_CritRatio, CritRate);
        row(ChipType::Jero_10093_CritDamage, CritBoost);
    }
};

}
