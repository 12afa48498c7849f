#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Lycuris's skills. Skills with their own source file define their values there.
namespace game {

struct MindYourStep : SkillOf<MindYourStep, 10171>, WeaponSkill {
    float Range = 0; // metres: explosion range of each toy
    void Read(SkillNumbers& row)
    {
        row("range", Range);
        ReadBonus(row);
    }
};

struct SomeAssembly : SkillOf<SomeAssembly, 10173> {
    Percent Chance, More; // probability that a toy splits; extra damage of its pieces
    int Pieces = 0;
    float Range = 0;
    void Read(SkillNumbers& row) { row("at", Chance)("damage", More)("Pieces", Pieces)("range", Range); }
};

struct Tantrum : SkillOf<Tantrum, 10175>, LowHealth {
    Percent Sooner, Harder; // from chips: added to the share of HP at which Lycuris begins this skill; extra attack
    void Read(SkillNumbers& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, Sooner)(ChipType::AttackPercent, Harder);
    }
};

}
