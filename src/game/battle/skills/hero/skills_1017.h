#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Lycuris's skills count.
namespace game {

struct MindYourStep : WeaponSkill {
    static constexpr int Skill = 10171;
    float Range = 0; // of each toy's burst
    void Read(SkillNumbers& row) { row("range", Range), ReadBonus(row); }
};

struct ToySoldiers {
    static constexpr int Skill = 10172;
    static constexpr auto Takes = AttackOf::Now;
    int Soldiers = 0;
    float Range = 0;
    Percent More; // of the attack, by his chips
    void Read(SkillNumbers& row)
    {
        row("Soldiers", Soldiers, ChipType::Licorice_10172_AddMinesNum, TalentTypeEnum::AddSkillMinesNumber_1017);
        row("range", Range, {}, TalentTypeEnum::AddSkillMinesScope_1017)(ChipType::AttackPercent, More);
    }
};

struct SomeAssembly {
    static constexpr int Skill = 10173;
    Percent Chance, More; // that a toy comes apart; what its pieces do more
    int Pieces = 0;
    float Range = 0;
    void Read(SkillNumbers& row) { row("at", Chance)("damage", More)("Pieces", Pieces)("range", Range); }
};

struct Birthday {
    static constexpr int Skill = 10174;
    static constexpr auto Takes = AttackOf::Now;
    float Range = 0; // of each slice
    void Read(SkillNumbers& row) { row("range", Range); }
};

struct Tantrum : LowHealth {
    static constexpr int Skill = 10175;
    Percent Sooner, Harder; // by his chips
    void Read(SkillNumbers& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, Sooner)(ChipType::AttackPercent, Harder);
    }
};

}
