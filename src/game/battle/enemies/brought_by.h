#pragma once
#include <vector>

namespace game {

int ChildOf(int monsterId); // returns the monster into which `monsterId` splits; 0: does not split

// Returns the ids of all monsters that `monsterId` adds to the battle, by splitting or by summoning.
std::vector<int> BroughtBy(int monsterId);

}
