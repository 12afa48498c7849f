#pragma once

namespace engine {
class Forms;
}

namespace game {

void RegisterLobbyForms(engine::Forms& forms);

}
