#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Daric's skills. Skills with their own source file define their values there.
namespace game {

struct LuckyBolt : SkillValues<LuckyBolt, 10011>, WeaponBonus {
    Percent Heal; // HP that Daric gets, share of his maximum HP
    void Read(SkillReader& row)
    {
        row("Heal", Heal);
        ReadBonus(row);
    }
};

struct TheBigOne : SkillValues<TheBigOne, 10013> {
    static constexpr auto UsedAttack = AttackKind::Current;
    int Bolts = 1; // number of crossbow bolts that appear at the same time
    void Read(SkillReader& row) { row("Bolts", Bolts, ChipType::Daric_10013_AddRefreshArrowNum); }
};

struct ThickCoat : SkillValues<ThickCoat, 10014> {
    Percent MaxShield; // maximum strength of the shield, share of Daric's maximum HP
    void Read(SkillReader& row) { row("at", MaxShield, ChipType::Daric_10014_AddShieldHpPercent); }
};

}
