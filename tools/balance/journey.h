#pragma once
#include "balance/game.h"

// New players go from the first stage to the last, or to this one, led by the guide and then by the lobby's own
// buttons, and again wherever they lose. Prints what each stage took and what they had by then. False: somebody was
// stuck, or something was wrong.
bool Journey(int players, Player player, int last = 0);
