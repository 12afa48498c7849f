#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Carl's skills count.
namespace game {

struct NeighbourhoodWatch : WeaponSkill {
    static constexpr int Skill = 10081;
    int Shots = 0; // from one taunt to the next
    float Range = 0, Seconds = 0;
    void Read(SkillNumbers& row) { row("at", Shots)("range", Range)("seconds", Seconds), ReadBonus(row); }
};

struct Potluck {
    static constexpr int Skill = 10082;
    float Push = 0, Range = 0, Bombs = 0;
    void Read(SkillNumbers& row) { row("Push", Push)("Bombs", Bombs)("range", Range); }
};

struct LoadBearing {
    static constexpr int Skill = 10083;
    Percent Less, Step, Each, Most; // of each blow; for each step of lost health
    void Read(SkillNumbers& row) { row("at", Less)("Step", Step)("Each", Each)("Most", Most); }
};

struct Extension {
    static constexpr int Skill = 10085;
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

struct ThickWalls : LowHealth {
    static constexpr int Skill = 10086;
    Percent LessStill, Healed; // by his chips
    void Read(SkillNumbers& row)
    {
        LowHealth::Read(row);
        row(ChipType::ReduceDamagePercent, LessStill)(ChipType::TreatUpPercent, Healed);
    }
};

}
