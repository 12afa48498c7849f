#pragma once

// Finds the strength of the enemies of each stage from 1-8 on, so that trained players lose their first fight there
// one time in three. Prints the values for StageDifficulty, and who wins with them: players who have lost there
// before should win; players who stand still or have not trained since 1-8 should lose. False: an error was logged.
bool Tune(int fights);
