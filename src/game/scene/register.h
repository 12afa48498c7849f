/*
 * Declares the call that registers the components of game scenes.
 */
#pragma once

namespace engine {
class Component;
template <class Base>
class Registry;
}

namespace game {

void RegisterScene(engine::Registry<engine::Component>& components);

}
