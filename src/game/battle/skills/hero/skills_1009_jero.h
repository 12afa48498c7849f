#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Jero's skills. Skills with their own source file define their values there.
namespace game {

struct Both : SkillValues<Both, 10091>, WeaponBonus {
    static constexpr auto UsedAttack = AttackKind::Current;
    float AttacksBetween = 0; // number of attacks between two waves of swords
    void Read(SkillReader& row)
    {
        row("at", AttacksBetween);
        ReadBonus(row);
    }
};

struct WarmedUp : SkillValues<WarmedUp, 10093> {
    float ExtraSeconds = 0; // seconds added to the buff that Jero gets
    Percent CritRate, CritBoost;
    void Read(SkillReader& row)
    {
        row(ChipType::AddKeepTime, ExtraSeconds)(ChipType::Jero_10093_CritRatio, CritRate);
        row(ChipType::Jero_10093_CritDamage, CritBoost);
    }
};

}
