#pragma once

// New players play from the first start until 1-10 is won. They read each hint, card and dialogue for 5, 15 or 60
// seconds, tap twice wherever the guide leads them, and go back once, from a page or out of a fight. Prints which
// players are stuck, where and why, and which stages were lost. False: a player was stuck, or an error was logged.
bool Newcomers(int players);
