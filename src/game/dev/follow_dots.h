#pragma once
#include <set>
#include <string>

namespace game {

// Follows red dots: presses each marked button on the open page, and there each button that gives a reward.
class DotFollower {
public:
    bool Press(); // presses the next button; false: all buttons that can be reached were pressed

private:
    std::set<std::string> m_Pressed;
};

}
