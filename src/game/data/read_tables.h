#pragma once
#include <initializer_list>

namespace game {

// At once, for tools and tests that start no game.
void ReadTables(std::initializer_list<const char*> tables);
void ReadTexts();

}
