#pragma once
#include <string>
#include <vector>

// Types of the cells in tables and configurations.
namespace game {

using Ints = std::vector<int>;
using Floats = std::vector<float>;
using Texts = std::vector<std::string>;
using IntLists = std::vector<Ints>;
using FloatLists = std::vector<Floats>;
using TextLists = std::vector<Texts>;

}
