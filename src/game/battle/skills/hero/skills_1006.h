#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Mr. V's skills count.
namespace game {

struct SlowHands : WeaponSkill {
    static constexpr int Skill = 10061;
    void Read(SkillNumbers& row) { ReadBonus(row); }
};

struct Intermission {
    static constexpr int Skill = 10062;
    float Lasts = 0;
    void Read(SkillNumbers& row)
    {
        row("seconds", Lasts, ChipType::AddKeepTime, TalentTypeEnum::AddSkillDuration_1006);
    }
};

struct TimeFlies {
    static constexpr int Skill = 10063;
    int Fairies = 0;    // at most
    float Window = 0;   // seconds in which losses count, and until there is one more fairy
    float Sooner = 0;   // that she comes, by his chips
    Percent Lost, Heal; // of somebody's health: what calls her, what she brings
    void Read(SkillNumbers& row)
    {
        row("Fairies", Fairies)("Window", Window)("Lost", Lost);
        row("Heal", Heal, ChipType::MrV_10063_AddTreatHpPercent)(ChipType::MrV_10063_ReduceRechargeTime, Sooner);
    }
};

struct AheadOfSchedule {
    static constexpr int Skill = 10064;
    int Friends = 0;
    Percent Charge; // of their ultimates
    void Read(SkillNumbers& row)
    {
        row("Friends", Friends, ChipType::MrV_10064_AddTragetNum, TalentTypeEnum::AddSkillTargetNumber);
        row("Charge", Charge, ChipType::MrV_10063_AddTreatHpPercent);
    }
};

}
