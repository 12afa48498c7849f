/*
 * Declares the registration of Tree; references need only forward declarations here.
 */
#pragma once

namespace engine {

class Component;
template <class Base>
class Registry;

void RegisterTrees(Registry<Component>& components);

}
