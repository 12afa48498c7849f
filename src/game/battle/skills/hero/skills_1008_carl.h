#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Carl's skills. Skills with their own source file define their values there.
namespace game {

struct NeighbourhoodWatch : SkillOf<NeighbourhoodWatch, 10081>, WeaponSkill {
    int Shots = 0; // number of shots between two taunts
    float Range = 0, Seconds = 0;
    void Read(SkillNumbers& row)
    {
        row("at", Shots)("range", Range)("seconds", Seconds);
        ReadBonus(row);
    }
};

struct LoadBearing : SkillOf<LoadBearing, 10083> {
    Percent Less, Step, Each, Most; // DamageReduction always, plus Each for every Step of lost HP, at most Most
    void Read(SkillNumbers& row) { row("at", Less)("Step", Step)("Each", Each)("Most", Most); }
};

struct Extension : SkillOf<Extension, 10085> {
    float Blast = 0; // metres: explosion range of Carl's bombs; 0: no bombs
    int Bombs = 0, Stuns = 0;
    float Longer = 0;           // seconds added to the stun of Carl's bombs
    float Sight = 0, Lasts = 0; // metres in which Carl searches for targets; seconds in his larger form
    Percent Faster, Less;       // from chips, in Carl's larger form: extra attack speed, damage reduction
    void Read(SkillNumbers& row)
    {
        row("Blast", Blast)("Bombs", Bombs, ChipType::Karl_10085_GrenadeNum)("Stuns", Stuns);
        row(ChipType::Karl_10085_GrenadeParalysisTime, Longer)("distance", Sight);
        row("seconds", Lasts, ChipType::AddKeepTime, TalentTypeEnum::AddSkillDuration_1008);
        row(ChipType::AddAttackSpeedPercent, Faster)(ChipType::ReduceDamagePercent, Less);
    }
};

struct ThickWalls : SkillOf<ThickWalls, 10086>, LowHealth {
    Percent LessStill, Healed; // from chips: extra damage reduction, extra healing
    void Read(SkillNumbers& row)
    {
        LowHealth::Read(row);
        row(ChipType::ReduceDamagePercent, LessStill)(ChipType::TreatUpPercent, Healed);
    }
};

}
