/*
 * Declares the registration of motion components; forward declarations suffice for it.
 */
#pragma once

namespace engine {

class Component;
template <class Base>
class Registry;

void RegisterMotion(Registry<Component>& components);

}
