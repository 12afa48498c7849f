#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Daric's skills count; one with a source of its own counts there.
namespace game {

struct LuckyBolt : SkillOf<LuckyBolt, 10011>, WeaponSkill {
    Percent Heal; // of all his health
    void Read(SkillNumbers& row) { row("Heal", Heal), ReadBonus(row); }
};

struct TheBigOne : SkillOf<TheBigOne, 10013> {
    static constexpr auto Takes = AttackOf::Now;
    int Bolts = 1; // that turn up at a time
    void Read(SkillNumbers& row) { row("Bolts", Bolts, ChipType::Daric_10013_AddRefreshArrowNum); }
};

struct ThickCoat : SkillOf<ThickCoat, 10014> {
    Percent Most; // of his health
    void Read(SkillNumbers& row) { row("at", Most, ChipType::Daric_10014_AddShieldHpPercent); }
};

}
