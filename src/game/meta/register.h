#pragma once

namespace engine {
class Forms;
}

namespace game {

void RegisterMetaForms(engine::Forms& forms); // of items, heroes, relics, the mall and the activities

}
