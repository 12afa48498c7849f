#pragma once
#include <filesystem>
#include <string>

// Lists of names from the game's code, for people who write content.
namespace pack {

std::string ListTasks();                                      // returns all behaviour tree tasks with their fields
std::string ListNames();                                      // returns the names that tables can use
std::string ListUnused(const std::filesystem::path& content); // returns the classes that no file in `content` names

}
