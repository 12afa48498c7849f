#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Jessyca's skills count.
namespace game {

struct NextStop : WeaponSkill {
    static constexpr int Skill = 10191;
    Percent Chance; // that a beam goes on
    int Jumps = 0;
    void Read(SkillNumbers& row) { row("at", Chance)("Jumps", Jumps), ReadBonus(row); }
};

struct JumpStart {
    static constexpr int Skill = 10192;
    int Friends = 0;
    Percent Heal; // of each one's health
    void Read(SkillNumbers& row)
    {
        row("Friends", Friends, ChipType::Jessica_10192_AddTreatNum);
        row("Heal", Heal, ChipType::Jessica_10192_AddRevertHpPercent, TalentTypeEnum::AddSkillReplyHPEffect_1019);
    }
};

struct SpareCharge {
    static constexpr int Skill = 10193;
    int Shots = 0;    // from one to the next
    float Sooner = 0; // seconds that her Jump Start is nearer
    Percent More;     // that it heals
    void Read(SkillNumbers& row) { row("at", Shots)("Sooner", Sooner)("More", More); }
};

struct DoubleEspresso {
    static constexpr int Skill = 10194;
    int Friends = 0;
    void Read(SkillNumbers& row) { row("Friends", Friends); }
};

struct Insulation {
    static constexpr int Skill = 10195;
    float Lasts = 0;
    Percent Shield, Heal; // of her attack; of her health, when it breaks
    void Read(SkillNumbers& row)
    {
        row("seconds", Lasts, ChipType::Jessica_10195_AddShieldTime);
        row("Shield", Shield, ChipType::Jessica_10195_AddShieldHpPercent, TalentTypeEnum::AddSkillShieldValue_1019);
        row("Heal", Heal);
    }
};

struct LowBattery : LowHealth {
    static constexpr int Skill = 10196;
    Percent Sooner, Better; // by her chips
    void Read(SkillNumbers& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, Sooner)(ChipType::TreatUpPercent, Better);
    }
};

}
