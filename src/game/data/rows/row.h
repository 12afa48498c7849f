#pragma once
#include "engine/base/fields.h"
#include "engine/base/spelled.h"
#include "game/data/lists.h"

namespace game {

using engine::Archive;
using engine::DataRow;
using engine::DateTime;

}
