/*
 * Holds the numbers of one hero's skills, a struct for each; Read fills the fields by column name
 * and passes along the chips and talents that belong to them.
 */
#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Daric's skills count.
namespace game {

struct LuckyBolt : WeaponSkill {
    static constexpr int Skill = 10011;
    Percent Heal; // of all his health
    // The comma joins both reads into one statement, with Heal read first.
    void Read(SkillNumbers& row) { row("Heal", Heal), ReadBonus(row); }
};

struct WeatherReport {
    static constexpr int Skill = 10012;
    float Volleys = 0, Interval = 0;
    void Read(SkillNumbers& row)
    {
        row("Volleys", Volleys, ChipType::Daric_10012_AddArrowNum, TalentTypeEnum::AddSkillArrowNum_1001);
        row("Interval", Interval);
    }
};

struct TheBigOne {
    static constexpr int Skill = 10013;
    static constexpr auto Takes = AttackOf::Now;
    int Bolts = 1; // that turn up at a time
    void Read(SkillNumbers& row) { row("Bolts", Bolts, ChipType::Daric_10013_AddRefreshArrowNum); }
};

struct ThickCoat {
    static constexpr int Skill = 10014;
    Percent Most; // of his health
    // The column "at" fills Most; renaming the field must not change this text.
    void Read(SkillNumbers& row) { row("at", Most, ChipType::Daric_10014_AddShieldHpPercent); }
};

}
