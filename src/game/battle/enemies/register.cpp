/*
 * Makes the enemies known to the engine in three separate registries: entity classes, components
 * and behaviour tree tasks. Classes with code of their own are added directly, while enemies that
 * differ only in name reuse a general class under several names. The tasks are collected from the
 * functions that define them, so this code needs no knowledge of the task types.
 */
#include "game/battle/register.h"

#include "engine/app/entity.h"
#include "engine/base/registry.h"
#include "game/battle/enemies/agent_link_mover.h"
#include "game/battle/enemies/boss_bride.h"
#include "game/battle/enemies/boss_ele_saw_man.h"
#include "game/battle/enemies/boss_sandworm.h"
#include "game/battle/enemies/death_queue.h"
#include "game/battle/enemies/dust_spider.h"
#include "game/battle/enemies/elites.h"
#include "game/battle/enemies/normal_enemy.h"
#include "game/battle/enemies/skill_effect_control.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/enemies/special_bombs.h"
#include "game/battle/enemies/special_kinds.h"
#include "game/battle/enemies/troupemesh.h"

namespace game {

// Each of the following six functions is defined in the file with the tree tasks that it registers.
void RegisterEnemyConditions(engine::Tasks& tasks);
void RegisterEnemyActions(engine::Tasks& tasks);
void RegisterEnemyMoves(engine::Tasks& tasks);
void RegisterBossTasks(engine::Tasks& tasks);
void RegisterSpecialTasks(engine::Tasks& tasks);
void RegisterSandwormTasks(engine::Tasks& tasks);

void RegisterEnemies(engine::EntityClasses& entities)
{
    entities.Add<NormalEnemy, NormalEnemy_Skeleton, NormalEnemy_Skeleton_1, Elite_MechMan, Boss_EleSawMan, Boss_Bride,
                 Mirror, Boss_Sandworm, Special_Juggernaut, Special_Shields, Special_Boss, Special_Flower,
                 Special_BombDestruct, Special_BombShell, Elite_DustSpider, Special_DustSpider, Elite_BigMan,
                 Elite_Smoker, Elite_Arsonist, Elite_Boomer, Elite_Priestess, Elite_Witcher>();
    // One C++ class serves several entity names. Each pass therefore makes a fresh EntityClass and
    // replaces its name before Add.
    for (const char* name : {"Elite_Hunter", "Elite_Tank"}) {
        auto entityClass = engine::EntityClass::Of<EliteEnemy>();
        entityClass.Name = Name(name);
        entities.Add(entityClass);
    }
    for (const char* name : {"Boss_Doctor", "Boss_Samurai", "Boss_AlloyMecha", "Boss_Captain", "Boss_Dysmorphism",
                             "Boss_Scorpion"}) { // bosses whose special behaviour consists only of skills
        auto entityClass = engine::EntityClass::Of<BossEnemy>();
        entityClass.Name = Name(name);
        entities.Add(entityClass);
    }
    for (const char* name :
         {"Special_Dog", "Special_Fireman", "Special_Investigator", "Special_Rugby", "Special_Spider"}) {
        auto entityClass = engine::EntityClass::Of<SpecialEnemy>();
        entityClass.Name = Name(name);
        entities.Add(entityClass);
    }
}

// A component class that enemies use must be listed here to be part of the registry.
void RegisterEnemyComponents(engine::Registry<engine::Component>& components)
{
    components.Add<EnemyBehaviorTreeConfig, CrowdTraits, AgentLinkMover, Corpse, SkillEffectControl, EnemyShields,
                   Troupemesh, GhostData>();
}

void RegisterEnemyTasks(engine::Tasks& tasks)
{
    RegisterEnemyConditions(tasks);
    RegisterEnemyActions(tasks);
    // Adds EnemyInAir under two names, its own and SpecialEnemyInAir, so trees can use either.
    RegisterEnemyMoves(tasks);
    RegisterBossTasks(tasks);
    RegisterSpecialTasks(tasks);
    RegisterSandwormTasks(tasks);
    // Not one of the six functions declared above; its declaration comes from an included header.
    RegisterEnemySkills(tasks);
}

}
