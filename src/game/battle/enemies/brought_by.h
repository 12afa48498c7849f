#pragma once
#include <vector>

namespace game {

int ChildOf(int monsterId); // into whom it splits; 0: nobody

// All whom a monster brings into the battle: it splits into them or calls them.
std::vector<int> BroughtBy(int monsterId);

}
