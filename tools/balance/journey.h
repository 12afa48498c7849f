#pragma once

// New players go from the first stage to the last, or to this one, led by the guide and then by the lobby's own
// buttons, and again wherever they lose: careful and careless ones, with and without adverts. Prints what each stage
// took, what was new in it and what they had by then. Safe: nobody can lose, so it is soon seen what they earn, spend
// and lack. False: somebody was stuck, or something was wrong.
//
// What they do is what a player can. Careful ones follow each red dot, train their whole team and step back from
// whoever comes close. Careless ones train their first hero alone, with him take whoever is lent, and wait until they
// are struck. Whoever has lost a street comes back as the page after the defeat tells him: with a full team that is
// trained, and he has seen what waits there: he leaves red ground, looks for gaps in the crowd and fetches crates and
// friends, until he has won it. In the next street he is as he was.
bool Journey(int players, int last = 0, bool isSafe = false);
