#pragma once
#include "pack/job.h"

#include <set>

namespace pack {

using TextKeys = std::set<std::string, std::less<>>;
void AddTextKeys(std::string_view lines, TextKeys& keys); // of a file of texts/
TextKeys ReadTextKeys(Job& job);                          // of all of them

}
