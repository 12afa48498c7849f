/*
 * Declares the drawing registration with forward declarations, sparing includers the registry
 * header.
 */
#pragma once

namespace engine {

class Component;
template <class Base>
class Registry;

void RegisterDrawing(Registry<Component>& components);

}
