#pragma once
#include <string>
#include <vector>

std::vector<int> AllStages(); // in the order of play: the normal ones, then the hard ones
std::string Title(int stage); // "1-10 hard"
