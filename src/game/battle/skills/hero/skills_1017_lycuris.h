#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Lycuris's skills. Skills with their own source file define their values there.
namespace game {

struct MindYourStep : SkillValues<MindYourStep, 10171>, WeaponBonus {
    float Range = 0; // metres: explosion range of each toy
    void Read(SkillReader& row)
    {
        row("range", Range);
        ReadBonus(row);
    }
};

struct SomeAssembly : SkillValues<SomeAssembly, 10173> {
    Percent Chance, ExtraDamage; // probability that a toy splits; extra damage of its pieces
    int Pieces = 0;
    float Range = 0;
    void Read(SkillReader& row) { row("at", Chance)("damage", ExtraDamage)("Pieces", Pieces)("range", Range); }
};

struct Tantrum : SkillValues<Tantrum, 10175>, LowHealth {
    // from chips: added to the share of HP at which Lycuris begins this skill; extra attack
    Percent ExtraHpLimit, ExtraAttack;
    void Read(SkillReader& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, ExtraHpLimit)(ChipType::AttackPercent, ExtraAttack);
    }
};

}
