/*
 * Declares the lobby's registration functions; forward declarations suffice for their reference
 * parameters.
 */
#pragma once

namespace engine {
class Component;
class Forms;
template <class Base>
class Registry;
}

namespace game {

void RegisterLobbyComponents(engine::Registry<engine::Component>& components);
void RegisterLobbyForms(engine::Forms& forms);

}
