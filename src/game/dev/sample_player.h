#pragma once
#include <string>

namespace game {

// Writes saves for a player whose data was written by hand as JSON. `from`: folder with a file MODULE.json for each
// saved module.
void WriteSamplePlayer(const std::string& from, const std::string& dataFolder);

}
