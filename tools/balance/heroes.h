#pragma once
#include <vector>

// Fights with each hero beside Daric, all with the same level and all skills. Prints what each hero achieves.
bool CompareHeroes(int fights, std::vector<int> heroes); // heroes: ids; empty: all heroes that can fight
