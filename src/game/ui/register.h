#pragma once

namespace engine {
class Forms;
}

namespace game {

void RegisterUiForms(engine::Forms& forms); // those that every feature uses

}
