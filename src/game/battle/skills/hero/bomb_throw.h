#pragma once
#include "game/battle/combat/damage.h"
#include "game/core/engine_names.h"

namespace game {

class Enemy;
class Role1008;

// Bombs that Carl throws, one after another. Each bursts where it comes down, and does half as much 3 m away.
struct BombThrow {
    float Bombs = 0;
    float Rest = 0; // seconds after each
    float Range = 0;
    Hit Damage;
};
Enemy* FindParty(const Role1008& role, float range); // around whom most of them stand
Routine ThrowBombs(Role1008& role, Ref<Enemy> target, BombThrow what);

}
