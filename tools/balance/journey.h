#pragma once

// New players go from the first stage to the last, or to this one, led by the guide and then by the lobby's own
// buttons, and again wherever they lose: careful and careless ones, with and without adverts. Prints what each stage
// took, what was new in it and what they had by then. Safe: nobody can lose, so it is soon seen what they earn, spend
// and lack. False: somebody was stuck, or something was wrong.
bool Journey(int players, int last = 0, bool isSafe = false);
