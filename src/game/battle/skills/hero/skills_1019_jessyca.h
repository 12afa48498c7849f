#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Jessyca's skills count; one with a source of its own counts there.
namespace game {

struct NextStop : SkillOf<NextStop, 10191>, WeaponSkill {
    Percent Chance; // that a beam goes on
    int Jumps = 0;
    void Read(SkillNumbers& row) { row("at", Chance)("Jumps", Jumps), ReadBonus(row); }
};

struct JumpStart : SkillOf<JumpStart, 10192> {
    int Friends = 0;
    Percent Heal; // of each one's health
    void Read(SkillNumbers& row)
    {
        row("Friends", Friends, ChipType::Jessica_10192_AddTreatNum);
        row("Heal", Heal, ChipType::Jessica_10192_AddRevertHpPercent, TalentTypeEnum::AddSkillReplyHPEffect_1019);
    }
};

struct SpareCharge : SkillOf<SpareCharge, 10193> {
    int Shots = 0;    // from one to the next
    float Sooner = 0; // seconds that her Jump Start is nearer
    Percent More;     // that it heals
    void Read(SkillNumbers& row) { row("at", Shots)("Sooner", Sooner)("More", More); }
};

struct LowBattery : SkillOf<LowBattery, 10196>, LowHealth {
    Percent Sooner, Better; // by her chips
    void Read(SkillNumbers& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, Sooner)(ChipType::TreatUpPercent, Better);
    }
};

}
