#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Julia's skills count.
namespace game {

struct CleanBarrel : WeaponSkill {
    static constexpr int Skill = 10071;
    void Read(SkillNumbers& row) { ReadBonus(row); }
};

struct RollCall {
    static constexpr int Skill = 10072;
    static constexpr auto Takes = AttackOf::Now;
    int Shots = 0, More = 0; // percent that each does more than the one before
    Percent Damage, OnTop;   // of the first; of each
    void Read(SkillNumbers& row)
    {
        row("Shots", Shots, ChipType::Yulia_10072_AddAttackNum)("More", More)("damage", Damage);
        row(ChipType::AttackPercent, OnTop);
    }
};

struct SoftSpot {
    static constexpr int Skill = 10073;
    Percent Chance, OnTop; // to find it; of the attack, at shields
    void Read(SkillNumbers& row) { row("chance", Chance, ChipType::GetBuffPercent)(ChipType::AttackPercent, OnTop); }
};

struct WrongJulia {
    static constexpr int Skill = 10074;
    static constexpr auto Takes = AttackOf::Base;
    float Stays = 0, Wider = 0; // seconds; metres more than its line says
    void Read(SkillNumbers& row)
    {
        row("Stays", Stays, ChipType::AddKeepTime, TalentTypeEnum::AddSkillDuration_1007);
        row(ChipType{}, Wider, TalentTypeEnum::AddSkillScope_1007);
    }
};

}
