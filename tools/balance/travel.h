#pragma once
#include <functional>
#include <string>
#include <vector>

class Game;
enum class Tactic;

// Careful players go from the first street until they have been at all of these (none: to the last), with enemies
// that cannot stop them, and train their teams on the way; a last one never trains anybody. What they had when they
// set out for each is kept in `saves`. Gives the streets in the order in which they came there; none when something
// was wrong.
std::vector<int> Travel(const std::string& saves, std::vector<int> to = {});

// One of the fights in this street, begun with the heroes whom such a player had by then. Each fight is that of
// another, for no two have met the same heroes. Missions of a day are fought with the team that `Game::ToBattle`
// makes.
void InFight(const std::string& saves, int stage, int fight, Tactic tactic, const std::function<void(Game&)>& then);

std::string SavesOf(const std::string& saves, int stage, int fight, Tactic tactic); // the folder in there
