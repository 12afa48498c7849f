#pragma once

// Players who press whatever they can reach, without reading, so many times altogether: one has just begun, one is
// half-way, one owns everything. Prints which buttons never answered, and whether each could begin a battle at the
// end. False: one could not, a button was dumb, or something was wrong. With FINGER set, each press is told.
bool Finger(int presses);
