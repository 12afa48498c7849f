#pragma once
#include <vector>

// Each hero beside Daric, equally grown and with all his skills: how they fare, and what he is good for.
bool Heroes(int fights, std::vector<int> heroes); // none: all that can fight
