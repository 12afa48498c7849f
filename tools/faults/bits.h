#pragma once

// Changes one random bit in the save of an advanced player and starts the game three times; repeated `times` times.
// True: the game always started without lost progress, and informed the player when it used the backup.
bool Bits(int times);
