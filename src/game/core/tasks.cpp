#include "game/core/tasks.h"

#include "engine/trees/tasks.h"

namespace game {

void RegisterTasks(engine::Tasks&) {}

}
