#pragma once
#include "engine/base/math.h"

#include <string>
#include <vector>

namespace game {

// A walk through the street of a battle, past wherever somebody comes from. It tells how long the leader could not be
// seen behind what stands there.
class Stroll {
public:
    void Frame(); // each of the battle
    void Tell() const;

private:
    std::vector<engine::Vec3> m_Places;
    size_t m_Next = 0;
    int m_Patience = 0, m_Hidden = 0, m_LongestHidden = 0; // frames
    engine::Vec3 m_Where;                                  // he was hidden longest
    std::string m_Hider;                                   // and behind what
};

}
