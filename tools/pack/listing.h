#pragma once
#include <filesystem>
#include <string>

// Lists of names from the game's code, for people who write content.
namespace pack {

std::string ListTasks();                                      // returns all behaviour tree tasks with their fields
std::string ListNames();                                      // returns the names from the code for use in tables
std::string ListUnused(const std::filesystem::path& content); // returns the classes that no file in `content` names

}
