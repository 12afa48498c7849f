#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Carl's skills count; one with a source of its own counts there.
namespace game {

struct NeighbourhoodWatch : SkillOf<NeighbourhoodWatch, 10081>, WeaponSkill {
    int Shots = 0; // from one taunt to the next
    float Range = 0, Seconds = 0;
    void Read(SkillNumbers& row) { row("at", Shots)("range", Range)("seconds", Seconds), ReadBonus(row); }
};

struct LoadBearing : SkillOf<LoadBearing, 10083> {
    Percent Less, Step, Each, Most; // of each blow; for each step of lost health
    void Read(SkillNumbers& row) { row("at", Less)("Step", Step)("Each", Each)("Most", Most); }
};

struct Extension : SkillOf<Extension, 10085> {
    float Blast = 0; // 0: he throws none
    int Bombs = 0, Stuns = 0;
    float Longer = 0;           // seconds that they stun beyond their buff's own
    float Sight = 0, Lasts = 0; // in which he looks for somebody to throw at; his other form
    Percent Faster, Less;       // in it, by his chips
    void Read(SkillNumbers& row)
    {
        row("Blast", Blast)("Bombs", Bombs, ChipType::Karl_10085_GrenadeNum)("Stuns", Stuns);
        row(ChipType::Karl_10085_GrenadeParalysisTime, Longer)("distance", Sight);
        row("seconds", Lasts, ChipType::AddKeepTime, TalentTypeEnum::AddSkillDuration_1008);
        row(ChipType::AddAttackSpeedPercent, Faster)(ChipType::ReduceDamagePercent, Less);
    }
};

struct ThickWalls : SkillOf<ThickWalls, 10086>, LowHealth {
    Percent LessStill, Healed; // by his chips
    void Read(SkillNumbers& row)
    {
        LowHealth::Read(row);
        row(ChipType::ReduceDamagePercent, LessStill)(ChipType::TreatUpPercent, Healed);
    }
};

}
