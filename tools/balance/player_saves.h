#pragma once
#include <functional>
#include <string>
#include <vector>

class Game;
enum class Tactic;

// Simulated players visit the stages `targetStages` in the order of play (empty: all stages): careful players, who
// train their teams on the way, and one who never trains. Enemies cannot defeat them. Stores their saves before each
// stage in the folder `saves`. Returns the stages in the order of the visits; empty: an error was logged.
std::vector<int> CreateSaves(const std::string& saves, const std::vector<int>& targetStages = {});

// Starts a battle in `stage`, then calls `then`. Uses the saves that CreateSaves has stored before this stage for one
// of the simulated players. `fight` selects the player, so that several fights have different teams. Daily missions
// use no saves, but the team of `Game::ToBattle`.
void StartFight(const std::string& saves, int stage, int fight, Tactic tactic,
                const std::function<void(Game&)>& then);

// Returns the subfolder of `saves` for this fight.
std::string SavesFolder(const std::string& saves, int stage, int fight, Tactic tactic);
