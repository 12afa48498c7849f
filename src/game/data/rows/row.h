#pragma once
#include "engine/base/fields.h"
#include "game/core/enums.h"
#include "game/data/lists.h"

namespace game {

using engine::Archive;
using engine::DataRow;
using engine::DateTime;

}
