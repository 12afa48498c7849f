#pragma once

// One bit of a grown player's save turns over, and the game starts three times. True: it always came up, with all
// that he had, and told him when it had to take the copy.
bool Bits(int times);
