#pragma once
#include "balance/game.h"

// One fight, second by second: where the leader is, how his heroes fare, who is near and what lies there.
void Watch(int stage, Player player, int seed);
