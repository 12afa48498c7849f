#pragma once
#include <set>
#include <string>

namespace game {

// Presses all buttons that have a red dot or grant a reward, first those on the topmost page.
class RedDotPresser {
public:
    bool PressNext(); // presses the next button; false: all buttons that can be reached were pressed

private:
    std::set<std::string> m_Pressed;
};

}
