#pragma once

namespace engine {
class Component;
template <class Base>
class Registry;
}

namespace game {

// Registers all component classes that scenes and objects can use. Each folder lists its own in its register.cpp. The
// packer calls this too, so registering must have no other effects.
void RegisterComponents(engine::Registry<engine::Component>& components);

}
