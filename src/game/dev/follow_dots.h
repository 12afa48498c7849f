#pragma once
#include <set>
#include <string>

namespace game {

// Somebody who leaves no red dot alone: he presses whatever one marks, on whichever page is open, and there each
// button that gives something.
class DotFollower {
public:
    bool Press(); // one of them; false: each that can be reached was pressed already

private:
    std::set<std::string> m_Pressed;
};

}
