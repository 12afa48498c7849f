#pragma once
#include <string>

namespace game {

// A player who was written by hand, as files that the game loads: `from` holds MODULE.json with a record each.
void WriteSamplePlayer(const std::string& from, const std::string& dataFolder);

}
