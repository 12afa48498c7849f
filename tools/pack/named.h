#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace pack {

// What the game's code names must be there: each "text_…" a key (or the beginning of some, if it ends in "_" or has
// places), each number in a call about music, sounds or effects a row. Mistakes have the place in the code.
std::vector<std::string> CheckNamed(const std::filesystem::path& code, const std::filesystem::path& assets);

}
