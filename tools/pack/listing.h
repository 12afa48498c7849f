#pragma once
#include <filesystem>
#include <string>

// Lists of names from the game's code, for people who write content.
namespace pack {

std::string ListTasks();                                      // for behaviour trees, with fields
std::string ListNames();                                      // for tables
std::string ListUnused(const std::filesystem::path& content); // classes that no file in `content` names

}
