#pragma once
#include "game/battle/combat/damage.h"
#include "game/core/engine_names.h"

namespace game {

class Enemy;
class Role1008;

// Bombs that Carl throws one after another. Each explodes where it lands. Targets at least 3 m from the explosion
// take half the damage.
struct BombThrow {
    float Bombs = 0;
    float PauseSeconds = 0; // seconds to wait after each bomb
    float Range = 0;
    Hit Damage;
};
Enemy* FindGroupCentre(const Role1008& role, float range); // the enemy with the most others around it; null: no enemy
Routine ThrowBombs(Role1008& role, Ref<Enemy> target, BombThrow bombThrow);

}
