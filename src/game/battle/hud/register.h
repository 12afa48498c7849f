/*
 * Declares the registration of the battle forms without including their headers.
 */
#pragma once

namespace engine {
class Forms;
}

namespace game {

void RegisterBattleForms(engine::Forms& forms);

}
