#pragma once
#include "players/game.h"

// Prints one fight of `balance stages` second by second: the leader's position, the heroes' health, enemies nearby,
// and items on the ground. `tactic`: how the simulated player fights. `number`: number of the fight, from 1.
void Watch(int stage, Tactic tactic, int number);
