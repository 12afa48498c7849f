#pragma once

namespace engine {

class Component;
template <class Base>
class Registry;

// Adds all components of the engine under the names that scene files use.
void RegisterEngineComponents(Registry<Component>& components);

}
