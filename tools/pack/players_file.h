#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace pack {

// Returns the names of the test settings in content/config/test.json that differ from their defaults. The file for
// players must not contain them.
std::vector<std::string> ChangedTestSettings(const std::filesystem::path& assets);

}
