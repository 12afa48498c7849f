#pragma once

// New players play from the first stage to the last, or to the stage `last`: first with the guide, then with the
// lobby's own buttons. They repeat each lost stage. Half of them are careful, and half of each group watch adverts.
// Prints for each stage the number of fights, its new enemies and lent heroes, and what the players had then. With
// `isSafe`, enemies are harmless: a run takes a minute and only shows what players earn, spend and lack. Returns
// false if a player was stuck or an error was logged.
//
// Careful players follow all red dots, train their whole team and step back from close enemies. Careless players
// train only their first hero, use lent heroes, and wait until they are hit. After a defeat each player follows the
// advice of the defeat page, with a full and trained team, and fights this stage more carefully until it is won:
// leaves red ground, looks for gaps in the crowd, and collects crates and recruits.
bool Journey(int players, int last = 0, bool isSafe = false);
