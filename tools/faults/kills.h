#pragma once

// Kills the game at random moments while new players play. True: the game always started again without errors, and
// nothing owned or paid for was lost.
bool Kills(int times);
