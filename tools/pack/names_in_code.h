#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace pack {

// Checks that all texts, sounds, pieces of music and effects that the game's code uses exist. Each "text_…" must be
// the key of a text, or the beginning of one if it ends in "_" or contains {0}. Each constant of a type like
// GameSoundId, and each number in a call about music, sounds or effects, must be the Id of a row. Returns the errors.
std::vector<std::string> CheckNamesInCode(const std::filesystem::path& code, const std::filesystem::path& assets);

}
