#pragma once
#include <initializer_list>

namespace game {

// For tools and tests that run without the game: both read the files immediately.
void ReadTables(std::initializer_list<const char*> tables);
void ReadTexts();

}
