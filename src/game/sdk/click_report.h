#pragma once
#include <string>

namespace game {

struct ClickReport { // for whoever counts what players press
    int Position;    // of the button, in the list of all that are counted
    std::string Name;
    int Result; // 1: it did what it says
};

}
