#pragma once

namespace engine {

class Component;
template <class Base>
class Registry;

void RegisterEngineComponents(Registry<Component>& components); // as scenes and objects name them

}
