#pragma once
#include <vector>

class Game;
namespace game {
class Enemy;
}

// Creates an active enemy 8 m from the start position of the team, `angle` degrees to the right. Null: the enemy did
// not appear.
game::Enemy* SpawnEnemy(Game& game, int kind, float angle = 0);

// Lets each kind of enemy, together with ten Shamblers, fight the usual team of the first stage that has this kind.
// Prints how long the enemy survives, how far from the leader it stays, and its damage to a leader who stands still
// and to one who leaves red ground.
bool CompareEnemies(int fights, std::vector<int> kinds); // kinds: ids; empty: all enemies of the album
