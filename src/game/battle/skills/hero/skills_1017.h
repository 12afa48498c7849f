#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Lycuris's skills count.
namespace game {

struct SomeAssembly {
    static constexpr int Skill = 10173;
    Percent Chance, More; // that a toy comes apart; what its pieces do more
    int Pieces = 0;
    float Range = 0;
    void Read(SkillNumbers& row) { row("at", Chance)("damage", More)("Pieces", Pieces)("range", Range); }
};

}
