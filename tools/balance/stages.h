#pragma once
#include <string>
#include <vector>

std::vector<int> AllStages();    // in the order of play: the normal ones, then the hard ones
std::string Title(int stage);    // "1-10 hard"
int RecommendedPower(int stage); // of a mission, by its page; 0: it is none
