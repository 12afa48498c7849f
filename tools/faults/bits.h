#pragma once

// Changes one random bit in the save of an advanced player and starts the game three times; repeated `times` times.
// True: the game always started with the whole progress, and told the player whenever it used the backup.
bool Bits(int times);
