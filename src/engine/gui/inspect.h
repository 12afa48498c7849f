#pragma once
#include <string>
#include <vector>

namespace engine {
class Widget;
}

namespace engine::gui {

// What would annoy a player in this form as it stands: texts that are cut or leave their box, widgets beyond the
// screen, buttons that something covers or that are too small for a finger.
std::vector<std::string> Inspect(const Widget& form);

}
