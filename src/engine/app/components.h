#pragma once

namespace engine {

class Component;
template <class Base>
class Registry;

void RegisterEngineComponents(Registry<Component>& components); // under the names that scene files use

}
