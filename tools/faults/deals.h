#pragma once

// Kills the game before each single file operation of each purchase and reward, then starts it again. True: no price
// was paid without its goods, and no reward was lost.
bool Deals();
