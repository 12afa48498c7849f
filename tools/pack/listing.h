#pragma once
#include <filesystem>
#include <string>

// For whoever writes content: what there is to name.
namespace pack {

std::string ListTasks();
std::string ListNames(); // that tables can use
std::string ListUnused(const std::filesystem::path& content);

}
