#pragma once
#include "engine/base/fields.h"
#include "engine/base/spelled.h"
#include "game/data/cell_types.h"

namespace game {

using engine::Archive;
using engine::DataRow;
using engine::DateTime;

}
