#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Rosalia's skills. Skills with their own source file define their values there.
namespace game {

struct ReadingLight : SkillValues<ReadingLight, 10101>, WeaponBonus {
    void Read(SkillReader& row) { ReadBonus(row); }
};

struct DoctorsOrders : SkillValues<DoctorsOrders, 10102> {
    float Seconds = 0, ExtraSeconds = 0;
    void Read(SkillReader& row) { row("seconds", Seconds)(ChipType::AddKeepTime, ExtraSeconds); }
};

struct BrightSide : SkillValues<BrightSide, 10103> {
    int AttacksBetween = 0; // number of normal attacks between two strong attacks
    Percent Strong;
    void Read(SkillReader& row) { row("at", AttacksBetween)("Strong", Strong); }
};

struct Rounds : SkillValues<Rounds, 10105> {
    int Friends = 0;
    float Interval = 0, Lasts = 0;
    Percent Heal; // HP that Rosalia restores per interval, as share of the healed hero's maximum HP
    void Read(SkillReader& row)
    {
        row("Friends", Friends, ChipType::Rosalia_10105_TreatNum)("Interval", Interval);
        row("Lasts", Lasts, ChipType::AddKeepTime, TalentTypeEnum::AddSkillDuration_1010);
        row("Heal", Heal, ChipType::Rosalia_10105_TreatValue, TalentTypeEnum::AddSkillReplyHp_1010);
    }
};

struct NightShift : SkillValues<NightShift, 10106>, LowHealth {
    Percent ExtraHpLimit, ExtraHealing; // from chips: added to the HP limit at which the skill begins; extra healing
    void Read(SkillReader& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, ExtraHpLimit)(ChipType::TreatUpPercent, ExtraHealing);
    }
};

}
