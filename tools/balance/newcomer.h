#pragma once

// So many players who have never played, from the first start until 1-10 is won. They read: 5, 15 or 60 seconds at
// each hint, card and dialogue. Wherever they are led they tap twice, and they go back once: from a page to which the
// guide has led them, or out of a fight. Prints who is stuck, where, and what was lost first. False: somebody was
// stuck, or something was wrong.
bool Newcomers(int players);
