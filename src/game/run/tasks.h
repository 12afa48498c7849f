#pragma once

namespace engine {
class Tasks;
}

namespace game {

// Registers all tasks and global variables that behaviour trees can use. Each folder lists its own in its
// register.cpp. The packer calls this too, so registering must have no other effects.
void RegisterTasks(engine::Tasks& tasks);

}
