#pragma once

namespace engine {
class Component;
class EntityClasses;
class Tasks;
template <class Base>
class Registry;
}

// Each function registers the classes of one folder, so that tables, scenes and trees can create them by name.
namespace game {

void RegisterHeroes(engine::EntityClasses& entities); // heroes and weapons
void RegisterHeroComponents(engine::Registry<engine::Component>& components);
void RegisterHeroTasks(engine::Tasks& tasks);

void RegisterMissionComponents(engine::Registry<engine::Component>& components); // components in mission scenes

void RegisterAirDrops(engine::EntityClasses& entities); // entities that an air-dropped crate can contain

void RegisterEnemies(engine::EntityClasses& entities);
void RegisterEnemyComponents(engine::Registry<engine::Component>& components);
void RegisterEnemyTasks(engine::Tasks& tasks);

void RegisterHeroSkills(engine::Tasks& tasks);
void RegisterEnemySkills(engine::Tasks& tasks);

}
