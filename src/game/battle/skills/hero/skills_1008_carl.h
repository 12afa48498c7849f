#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Carl's skills. Skills with their own source file define their values there.
namespace game {

struct NeighbourhoodWatch : SkillValues<NeighbourhoodWatch, 10081>, WeaponBonus {
    int Shots = 0; // number of shots between two taunts
    float Range = 0, Seconds = 0;
    void Read(SkillReader& row)
    {
        row("at", Shots)("range", Range)("seconds", Seconds);
        ReadBonus(row);
    }
};

struct LoadBearing : SkillValues<LoadBearing, 10083> {
    // DamageReduction always, plus Each for every Step of lost HP, at most Most
    Percent DamageReduction, Step, Each, Most;
    void Read(SkillReader& row) { row("at", DamageReduction)("Step", Step)("Each", Each)("Most", Most); }
};

struct Extension : SkillValues<Extension, 10085> {
    float Blast = 0; // metres: explosion range of Carl's bombs; 0: no bombs
    int Bombs = 0, Stuns = 0;
    float ExtraSeconds = 0;              // seconds added to the stun of Carl's bombs
    float SearchRange = 0, Duration = 0; // metres in which Carl searches for targets; seconds in his larger form
    // from chips, in Carl's larger form: extra attack speed, damage reduction
    Percent ExtraAttackSpeed, DamageReduction;
    void Read(SkillReader& row)
    {
        row("Blast", Blast)("Bombs", Bombs, ChipType::Karl_10085_GrenadeNum)("Stuns", Stuns);
        row(ChipType::Karl_10085_GrenadeParalysisTime, ExtraSeconds)("distance", SearchRange);
        row("seconds", Duration, ChipType::AddKeepTime, TalentTypeEnum::AddSkillDuration_1008);
        row(ChipType::AddAttackSpeedPercent, ExtraAttackSpeed)(ChipType::ReduceDamagePercent, DamageReduction);
    }
};

struct ThickWalls : SkillValues<ThickWalls, 10086>, LowHealth {
    Percent ExtraDamageReduction, ExtraHealing; // from chips: extra damage reduction, extra healing
    void Read(SkillReader& row)
    {
        LowHealth::Read(row);
        row(ChipType::ReduceDamagePercent, ExtraDamageReduction)(ChipType::TreatUpPercent, ExtraHealing);
    }
};

}
