/*
 * Declares the registration with forward declarations alone, so it includes no other header.
 */
#pragma once

namespace engine {

class Component;
template <class Base>
class Registry;

void RegisterWorld(Registry<Component>& components);

}
