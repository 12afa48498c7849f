#pragma once

namespace engine {
class Component;
class Tasks;
template <class Base>
class Registry;
}

// Registers classes that the game itself does not use yet, so that scenes and behaviour trees can name them.
namespace game {

void RegisterUnusedComponents(engine::Registry<engine::Component>& components);
void RegisterUnusedTasks(engine::Tasks& tasks);

// Each function below is defined in the file with the classes that it registers.
void RegisterUnusedExecuters(engine::Registry<engine::Component>& components);
void RegisterUnusedEnemyTasks(engine::Tasks& tasks);
void RegisterUnusedRoleTasks(engine::Tasks& tasks);
void RegisterSkillParameters(engine::Tasks& tasks);
void RegisterTagFinders(engine::Tasks& tasks);

}
