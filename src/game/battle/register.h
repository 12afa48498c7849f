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

void RegisterMissionComponents(engine::Registry<engine::Component>& components); // what stands in their scenes

void RegisterAirDrops(engine::EntityClasses& entities); // what a crate may hold

void RegisterEnemies(engine::EntityClasses& entities);
void RegisterEnemyComponents(engine::Registry<engine::Component>& components);
void RegisterEnemyTasks(engine::Tasks& tasks);

void RegisterHeroSkills(engine::Tasks& tasks);
void RegisterEnemySkills(engine::Tasks& tasks);

}
