#pragma once
#include <string>

namespace game {

// Writes the saves of a hand-written player. `from`: folder with a file MODULE.json for each saved module.
void WriteSamplePlayer(const std::string& from, const std::string& dataFolder);

}
