#pragma once
#include "game/core/engine_names.h"
#include "game/core/enums/tasks.h"

#include <functional>
#include <optional>
#include <vector>

// Tasks measure progress in two ways. Deeds are actions of the player and are added up. Reached values (levels,
// stars, chips, floors) are read from their managers, so they also include progress from before the task started.
namespace game {

// An action of the player.
struct Deed {
    TaskEnum Kind = TaskEnum::Normal;
    float Value = 1; // added to the task's progress
    int Target = -1; // hero, mission, chapter index or quality, depending on Kind
};
using Deeds = std::vector<Deed>;

// Calls `done` after each event that can advance a task. An empty list means that only a reached value may have
// changed.
void HearDeeds(Scope& scope, std::function<void(const Deeds&)> done);

// Returns the current value for a task of this kind; null: its kind counts deeds. roleId 0: the highest value of all
// heroes.
std::optional<int> Reached(TaskEnum kind, int roleId);
std::optional<int> Reached(SurviveWayTaskEnum kind, int roleId);

}
