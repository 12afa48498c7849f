#pragma once
#include <string>

namespace game {

// Writes the saves of a hand-written player. `from` contains a file MODULE.json with the record of each module.
void WriteSamplePlayer(const std::string& from, const std::string& dataFolder);

}
