#pragma once

// Three players press random buttons, `presses` in all: a new player, an advanced one, and one who owns everything.
// Prints the buttons that never did anything. False: a button did nothing, a battle could not be started at the end,
// or an error was logged. If the environment variable FINGER is set, prints each press.
bool Finger(int presses);
