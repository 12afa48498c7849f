#pragma once
#include "game/core/engine_names.h"
#include "game/core/enums/tasks.h"

#include <functional>
#include <optional>
#include <vector>

// Tasks measure progress in two ways. Actions of the player are added up. Reached values (levels,
// stars, chips, floors) are read from their managers, so they also include progress from before the task started.
namespace game {

// An action of the player that can advance tasks.
struct PlayerAction {
    TaskEnum Kind = TaskEnum::Normal;
    float Value = 1; // added to the task's progress
    int Target = -1; // hero, mission, chapter index or quality, depending on Kind
};
using PlayerActions = std::vector<PlayerAction>;

// Calls `onActions` after each event that can advance a task. An empty list: no actions to add up, but a level or
// another reached value may have changed.
void ListenForActions(Scope& scope, std::function<void(const PlayerActions&)> onActions);

// Returns the current value for a task of this kind; null: tasks of this kind count actions instead. roleId 0: the
// highest value of all heroes.
std::optional<int> ReachedValue(TaskEnum kind, int roleId);
std::optional<int> ReachedValue(SurviveWayTaskEnum kind, int roleId);

}
