#include "game/battle/register.h"

#include "engine/app/entity.h"
#include "engine/base/registry.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/agent_link_mover.h"
#include "game/battle/enemies/death_queue.h"
#include "game/battle/enemies/normal_enemy.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/enemies/troupemesh.h"

namespace game {

// One for each file of tasks
void RegisterEnemyConditions(engine::Tasks& tasks);
void RegisterEnemyActions(engine::Tasks& tasks);
void RegisterBossTasks(engine::Tasks& tasks);

void RegisterEnemies(engine::EntityClasses& entities)
{
    entities.Add<NormalEnemy, NormalEnemy_Skeleton, NormalEnemy_Skeleton_1, Elite_MechMan, Boss_Doctor>();
}

void RegisterEnemyComponents(engine::Registry<engine::Component>& components)
{
    components.Add<EnemyBehaviorTreeConfig, EnemySounds, AgentLinkMover, Corpse, SkillEffectControl, Troupemesh>();
}

void RegisterEnemyTasks(engine::Tasks& tasks)
{
    RegisterEnemyConditions(tasks);
    RegisterEnemyActions(tasks);
    RegisterBossTasks(tasks);
    RegisterEnemySkills(tasks);
}

}
