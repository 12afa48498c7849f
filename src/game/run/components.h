#pragma once

namespace engine {
class Component;
template <class Base>
class Registry;
}

namespace game {

// The components that scenes and objects name. Each folder lists its own in its register.cpp and is called here.
// Filled for the run and for the packer, so nothing else may happen in it.
void RegisterComponents(engine::Registry<engine::Component>& components);

}
