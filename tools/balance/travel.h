#pragma once
#include <string>
#include <vector>

// A careful player goes from the first street until he has been at all of these (none: to the last), with enemies
// that cannot stop him, and trains his team on the way. What he had when he set out for each is kept in `saves`.
// Gives the streets in the order in which he came there; none when something was wrong.
std::vector<int> Travel(const std::string& saves, std::vector<int> to = {});

std::string SavesOf(const std::string& saves, int stage); // the folder in there
