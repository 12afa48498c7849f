#pragma once
#include "engine/base/math.h"

#include <string>
#include <vector>

namespace game {

// Walks through the scene of a battle, past all spawn points, and measures for how long objects hide the leader.
class VisibilityWalk {
public:
    void Frame(); // call in each frame of the battle
    void PrintResult() const;

private:
    std::vector<engine::Vec3> m_Goals;
    size_t m_Next = 0;
    // Frames on the way to the next point, frames for which the leader has been hidden, and the longest such time.
    int m_GoalFrames = 0, m_Hidden = 0, m_LongestHidden = 0;
    engine::Vec3 m_HiddenPosition; // where the leader was hidden for the longest time
    std::string m_Hider;           // name of the object that hid the leader there
};

}
