#pragma once
#include "game/core/engine_names.h"
#include "game/core/enums/tasks.h"

#include <functional>
#include <optional>
#include <vector>

// Tasks count in two ways. Deeds add up. What the player has reached (levels, stars, chips, floors) is looked up, so
// it counts whenever it was reached.
namespace game {

struct Deed { // an action of the player
    TaskEnum Kind = TaskEnum::Normal;
    float Value = 1; // added to the progress
    int Target = -1; // a hero, a mission, the index of a chapter, a quality …
};
using Deeds = std::vector<Deed>;

// Calls `done` after each event that can advance a task. No deeds: only what the player has reached may have changed.
void HearDeeds(Scope& scope, std::function<void(const Deeds&)> done);

// The value that a task of this kind shows now; null: its kind counts deeds. Hero 0: the best of all heroes.
std::optional<int> Reached(TaskEnum kind, int roleId);
std::optional<int> Reached(SurviveWayTaskEnum kind, int roleId);

}
