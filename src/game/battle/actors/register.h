/*
 * Declares the functions that add hero classes, components and tree tasks to the engine's
 * registries; forward declarations spare callers the engine headers.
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

void RegisterHeroes(engine::EntityClasses& entities); // and their weapons
void RegisterHeroComponents(engine::Registry<engine::Component>& components);
void RegisterHeroTasks(engine::Tasks& tasks);

void RegisterRoleActions(engine::Tasks& tasks);
void RegisterRoleConditions(engine::Tasks& tasks);
void RegisterTagFinders(engine::Tasks& tasks);

}
