#pragma once
#include "engine/base/json.h"

#include <functional>
#include <string>

// What can still be had of a save that is damaged, and so is its copy.
namespace game {

// What can be read of a module's text: of a file that was cut, all before the cut.
engine::Json SavedPart(std::string text, bool isBare);

// As much of it as `isBorne` bears. Lists and maps lose single entries, each as a whole; other records lose single
// fields.
engine::Json Mend(const engine::Json& whole, const std::function<bool(const engine::Json&)>& isBorne);

}
