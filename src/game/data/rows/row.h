#pragma once
#include "engine/base/fields.h"
#include "engine/base/type_names.h"
#include "game/data/cell_types.h"

namespace game {

using engine::Archive;
using engine::DataRow;
using engine::DateTime;

}
