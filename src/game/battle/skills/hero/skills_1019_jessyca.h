#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Jessyca's skills. Skills with their own source file define their values there.
namespace game {

struct NextStop : SkillValues<NextStop, 10191>, WeaponBonus {
    Percent Chance; // probability that a beam jumps to more enemies
    int Jumps = 0;
    void Read(SkillReader& row)
    {
        row("at", Chance)("Jumps", Jumps);
        ReadBonus(row);
    }
};

struct JumpStart : SkillValues<JumpStart, 10192> {
    int Friends = 0;
    Percent Heal; // HP that a healed hero gets, share of the hero's maximum HP
    void Read(SkillReader& row)
    {
        row("Friends", Friends, ChipType::Jessica_10192_AddTreatNum);
        row("Heal", Heal, ChipType::Jessica_10192_AddRevertHpPercent, TalentTypeEnum::AddSkillReplyHPEffect_1019);
    }
};

struct SpareCharge : SkillValues<SpareCharge, 10193> {
    int Shots = 0;    // number of shots between two uses of this skill
    float Sooner = 0; // seconds by which this skill shortens the waiting time of the skill "Jump Start"
    Percent More;     // extra healing of Jump Start
    void Read(SkillReader& row) { row("at", Shots)("Sooner", Sooner)("More", More); }
};

struct LowBattery : SkillValues<LowBattery, 10196>, LowHealth {
    Percent ExtraHpLimit, ExtraHealing; // from chips: added to the HP limit at which the skill begins; extra healing
    void Read(SkillReader& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, ExtraHpLimit)(ChipType::TreatUpPercent, ExtraHealing);
    }
};

}
