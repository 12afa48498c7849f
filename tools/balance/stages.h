#pragma once
#include <string>
#include <vector>

namespace game {
struct DRStageDifficulty;
}

std::vector<int> AllStages();                   // in the order of play: the normal ones, then the hard ones
bool IsMission(int stage);                      // of a day, not of a chapter
bool IsLesson(int stage);                       // one of the first seven, in which nobody loses twice
std::string Title(int stage);                   // "1-10 hard"
int RecommendedPower(int stage);                // of a mission, by its page; 0: it is none
game::DRStageDifficulty& Difficulty(int stage); // to be changed for this run of the game
