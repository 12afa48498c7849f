#pragma once

// Damages the game's own tables and configurations, one after the other: emptied, filled with zeros, without their
// last rows, and `bits` times with one wrong bit. Starts the game of an advanced player with each, then with whole
// files. True: the game named each damaged table, and the player kept everything.
bool Content(int bits);
