#pragma once
#include <initializer_list>

namespace game {

// ReadTables and ReadTexts read the files immediately. Only for tools and tests that run without the game.
void ReadTables(std::initializer_list<const char*> tables);
void ReadTexts();

}
