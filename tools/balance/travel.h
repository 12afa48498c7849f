#pragma once
#include <string>
#include <vector>

// Careful players go from the first street until they have been at all of these (none: to the last), with enemies
// that cannot stop them, and train their teams on the way; a last one never trains anybody. What they had when they
// set out for each is kept in `saves`. Gives the streets in the order in which they came there; none when something
// was wrong.
std::vector<int> Travel(const std::string& saves, std::vector<int> to = {});

// The folder in there. Each fight is that of another, for no two have met the same heroes.
std::string SavesOf(const std::string& saves, int stage, int fight, bool isTrained = true);
