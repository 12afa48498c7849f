#pragma once
#include "balance/game.h"

// One fight of the table that `balance` prints, second by second: where the leader is, how his heroes fare, who is
// near and what lies there. Players are numbered from 0, fights from 1.
void Watch(int stage, Tactic tactic, int number);
