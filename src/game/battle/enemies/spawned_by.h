#pragma once
#include <vector>

namespace game {

int SplitsInto(int monsterId); // returns the monster into which `monsterId` splits; 0: does not split

// Returns the ids of all monsters that `monsterId` adds to the battle, by splitting or by summoning.
std::vector<int> SpawnedBy(int monsterId);

}
