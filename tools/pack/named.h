#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace pack {

// Checks that what the game's code names exists in the content: each "text_…" is a key (or the beginning of one, if
// it ends in "_" or contains {0}), each constant of a type like GameSoundId and each number in a call about music,
// sounds or effects is a row. Returns the errors with file and line.
std::vector<std::string> CheckNamed(const std::filesystem::path& code, const std::filesystem::path& assets);

}
