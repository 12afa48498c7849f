#pragma once
#include "game/core/enums/tasks.h"
#include "game/core/names.h"

#include <functional>
#include <vector>

namespace game {

struct Deed { // something that the player did, for tasks to count
    TaskEnum Kind = TaskEnum::Normal;
    float Value = 1;
    int Target = -1;    // a hero, a mission, the index of a chapter, a quality …
    bool IsSet = false; // the count is now Value
};
using Deeds = std::vector<Deed>;

// From what all features tell: one call for each event that holds a deed, so that it is saved once.
void HearDeeds(Scope& scope, std::function<void(const Deeds&)> done);

}
