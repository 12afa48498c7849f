#pragma once
#include <string>
#include <vector>

namespace engine {
class Widget;
}

namespace engine::gui {

// Returns the faults that a player would see in the form as it is shown now: texts that are cut or leave their box,
// widgets outside the screen, buttons that are covered or too small for a finger.
std::vector<std::string> Inspect(const Widget& form);

}
