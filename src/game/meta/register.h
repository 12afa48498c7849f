#pragma once

namespace engine {
class Forms;
}

namespace game {

void RegisterMetaForms(engine::Forms& forms); // pages of items, heroes, relics, the mall and the activities

}
