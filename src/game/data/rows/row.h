#pragma once
#include "engine/base/fields.h"
#include "game/core/enums.h"

namespace game {

using engine::Archive;
using engine::DataRow;
using engine::DateTime;

using Ints = std::vector<int>;
using Floats = std::vector<float>;
using Texts = std::vector<std::string>;
using IntLists = std::vector<Ints>;
using FloatLists = std::vector<Floats>;
using TextLists = std::vector<Texts>;

}
