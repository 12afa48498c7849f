#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Lycuris's skills count; one with a source of its own counts there.
namespace game {

struct MindYourStep : SkillOf<MindYourStep, 10171>, WeaponSkill {
    float Range = 0; // of each toy's burst
    void Read(SkillNumbers& row) { row("range", Range), ReadBonus(row); }
};

struct SomeAssembly : SkillOf<SomeAssembly, 10173> {
    Percent Chance, More; // that a toy comes apart; what its pieces do more
    int Pieces = 0;
    float Range = 0;
    void Read(SkillNumbers& row) { row("at", Chance)("damage", More)("Pieces", Pieces)("range", Range); }
};

struct Tantrum : SkillOf<Tantrum, 10175>, LowHealth {
    Percent Sooner, Harder; // by his chips
    void Read(SkillNumbers& row)
    {
        LowHealth::Read(row);
        row(ChipType::HpTriggerPercent, Sooner)(ChipType::AttackPercent, Harder);
    }
};

}
