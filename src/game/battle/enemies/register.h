/*
 * Declares the registration functions for enemies; each takes its registry by reference, so the
 * forward declarations of the engine types suffice here.
 */
#pragma once

namespace engine {
class Component;
class EntityClasses;
class Tasks;
template <class Base>
class Registry;
}

namespace game {

void RegisterEnemies(engine::EntityClasses& entities);
void RegisterEnemyComponents(engine::Registry<engine::Component>& components);
void RegisterEnemyTasks(engine::Tasks& tasks);

void RegisterEnemyConditions(engine::Tasks& tasks);
void RegisterEnemyActions(engine::Tasks& tasks);
void RegisterBossTasks(engine::Tasks& tasks);

}
