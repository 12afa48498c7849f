#pragma once
#include <string>
#include <vector>

namespace game {
struct DRStageDifficulty;
}

std::vector<int> StagesInPlayOrder();           // in the order of play: normal stages, then hard ones
bool IsMission(int stage);                      // true: a daily mission, not a stage of a chapter
bool IsLesson(int stage);                       // true: one of the first seven stages, which teach the game
std::string Title(int stage);                   // returns a title such as "1-10 hard"
int RecommendedPower(int stage);                // recommended power of a mission; 0: not a mission
game::DRStageDifficulty& Difficulty(int stage); // row of the stage; changes apply to this process only
