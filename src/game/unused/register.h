#pragma once

namespace engine {
class Component;
class Tasks;
template <class Base>
class Registry;
}

// Scenes and trees may already name these classes.
namespace game {

void RegisterUnusedComponents(engine::Registry<engine::Component>& components);
void RegisterUnusedTasks(engine::Tasks& tasks);

// One for each file that lists its own
void RegisterUnusedExecuters(engine::Registry<engine::Component>& components);
void RegisterUnusedEnemyTasks(engine::Tasks& tasks);
void RegisterUnusedRoleTasks(engine::Tasks& tasks);
void RegisterSkillParameters(engine::Tasks& tasks);
void RegisterTagFinders(engine::Tasks& tasks);

}
