#pragma once
#include <cmath>

namespace game {

// Returns a share of a number without rounding errors: 30 % of 1000 is exactly 300, although a float cannot store 0.3
// exactly.
inline double ExactShareOf(double share, double whole)
{
    constexpr double Parts = 1e6; // numbers in tables have at most six decimal places
    return std::round(share * Parts) * whole / Parts;
}
inline int ShareOf(double share, double whole) { return int(ExactShareOf(share, whole)); } // rounds the result down

}
