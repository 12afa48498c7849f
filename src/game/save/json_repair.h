#pragma once
#include "engine/base/json.h"

#include <functional>
#include <string>

// Reads the undamaged parts of a saved module when its file and the previous version are both damaged.
namespace game {

// Returns the readable parts of a module's text: for a truncated text, everything before the cut.
engine::Json ParseDamagedJson(std::string text, bool isPlainJson);

// Returns as much of `whole` as `isAccepted` accepts. Lists and maps lose only complete entries; other records can
// lose single fields.
engine::Json RepairJson(const engine::Json& whole, const std::function<bool(const engine::Json&)>& isAccepted);

}
