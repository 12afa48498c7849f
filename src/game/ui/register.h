#pragma once

namespace engine {
class Forms;
}

namespace game {

void RegisterUiForms(engine::Forms& forms); // forms that all features use

}
