#pragma once

namespace engine {
class Tasks;
}

namespace game {

// The tasks and globals that behaviour trees name. Each folder lists its own in its register.cpp and is called here.
// Filled for the run and for the packer, so nothing else may happen in it.
void RegisterTasks(engine::Tasks& tasks);

}
