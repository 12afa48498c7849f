#pragma once
#include <vector>

class Game;
namespace game {
class Enemy;
}

// Into the battle that runs, awake: 8 m from where the team began, so many degrees to the right. None when nobody
// came.
game::Enemy* CallEnemy(Game& game, int kind, float angle = 0);

// Each kind with ten Shamblers, against the team of the stage in which it is first met: how long it stands, how far
// away, and what it does to a leader who stands still and to one who leaves red ground.
bool MeetEnemies(int fights, std::vector<int> kinds); // none: all of the album
