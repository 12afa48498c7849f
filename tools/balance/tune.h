#pragma once
#include <vector>

// Finds the strength of the enemies of each stage from 1-8 on, or of the stages `only`, so that trained players lose
// their first fight there one time in three, and players who stand still lose three of four. Prints
// the values for StageDifficulty, and who wins with them: players who have lost there before should win; players who
// have not trained since 1-8 should lose. False: an error was logged.
bool Tune(int fights, const std::vector<int>& only);
