#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace pack {

// What developers have switched on and players must not get, by its name in content/config/test.json.
std::vector<std::string> SwitchesLeftOn(const std::filesystem::path& assets);

}
