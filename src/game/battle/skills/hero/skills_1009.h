/*
 * Holds the numbers of one hero's skills; each Read fills its struct from columns, from chips and
 * talents, or from both.
 */
#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Jero's skills count.
namespace game {

struct Both : WeaponSkill {
    static constexpr int Skill = 10091;
    static constexpr auto Takes = AttackOf::Now;
    float Between = 0; // attacks from one wave to the next
    void Read(SkillNumbers& row) { row("at", Between), ReadBonus(row); }
};

struct OutToLunch {
    static constexpr int Skill = 10092;
    int Storms = 0, Blades = 0; // blades of each
    float Interval = 0;
    void Read(SkillNumbers& row)
    {
        // The empty braces fill the chip's place with a zero ChipType, so that the talent can
        // follow as the next argument.
        row("Storms", Storms, {}, TalentTypeEnum::AddSkillAttackNumber_1009)("Interval", Interval);
        row("Blades", Blades, ChipType::Jero_10092_AttackCount);
    }
};

struct WarmedUp {
    static constexpr int Skill = 10093;
    float Longer = 0; // seconds
    Percent CritRate, CritBoost;
    void Read(SkillNumbers& row)
    {
        // No column is named in this Read: all three values come from chips alone.
        row(ChipType::AddKeepTime, Longer)(ChipType::Jero_10093_CritRatio, CritRate);
        row(ChipType::Jero_10093_CritDamage, CritBoost);
    }
};

struct Fetch {
    static constexpr int Skill = 10094;
    float Whirls = 0; // seconds
    void Read(SkillNumbers& row) { row("Whirls", Whirls); }
};

}
