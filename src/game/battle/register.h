#pragma once

namespace engine {
class Component;
class EntityClasses;
class Tasks;
template <class Base>
class Registry;
}

// What the fighters' folders add to the lists by which tables, scenes and trees make things.
namespace game {

void RegisterHeroes(engine::EntityClasses& entities); // and their weapons
void RegisterHeroComponents(engine::Registry<engine::Component>& components);
void RegisterHeroTasks(engine::Tasks& tasks);

void RegisterEnemies(engine::EntityClasses& entities);
void RegisterEnemyComponents(engine::Registry<engine::Component>& components);
void RegisterEnemyTasks(engine::Tasks& tasks);

// Parts of these, one for each file of tasks
void RegisterRoleActions(engine::Tasks& tasks);
void RegisterRoleConditions(engine::Tasks& tasks);
void RegisterTagFinders(engine::Tasks& tasks);
void RegisterHeroSkills(engine::Tasks& tasks);
void RegisterSkill10012(engine::Tasks& tasks);
void RegisterSkill10072(engine::Tasks& tasks);
void RegisterEnemyConditions(engine::Tasks& tasks);
void RegisterEnemyActions(engine::Tasks& tasks);
void RegisterEnemyMoves(engine::Tasks& tasks);
void RegisterBossTasks(engine::Tasks& tasks);
void RegisterSpecialTasks(engine::Tasks& tasks);
void RegisterEnemySkills(engine::Tasks& tasks);

}
