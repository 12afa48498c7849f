#pragma once
#include <cmath>

namespace game {

// A share of a number as people work it out: 30 % of 1000 is 300, though no float is exactly 0.3.
inline double ExactShareOf(double share, double whole)
{
    constexpr double Parts = 1e6; // no row says a share more finely
    return std::round(share * Parts) * whole / Parts;
}
inline int ShareOf(double share, double whole) { return int(ExactShareOf(share, whole)); } // fractions are cut off

}
