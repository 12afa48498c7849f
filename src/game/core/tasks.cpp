#include "game/core/tasks.h"

#include "game/battle/enemies/register.h"

namespace game {

void RegisterTasks(engine::Tasks& tasks) { RegisterEnemyTasks(tasks); }

}
