/*
 * Gathers the behaviour tree tasks of several folders in the caller's registry.
 */
#include "game/run/tasks.h"

#include "game/battle/register.h"
#include "game/unused/register.h"

namespace game {

void RegisterTasks(engine::Tasks& tasks)
{
    RegisterHeroTasks(tasks);
    RegisterEnemyTasks(tasks);
    RegisterUnusedTasks(tasks);
}

}
