/*
 * Hands one task registry to the heroes' registration and then to the enemies'.
 */
#include "game/core/tasks.h"

#include "game/battle/actors/register.h"
#include "game/battle/enemies/register.h"

namespace game {

void RegisterTasks(engine::Tasks& tasks)
{
    RegisterHeroTasks(tasks);
    RegisterEnemyTasks(tasks);
}

}
