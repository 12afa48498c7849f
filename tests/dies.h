#pragma once
#include <functional>

// Whether a program that does this, a copy of the one that asks, is killed before it puts its n-th file in place.
// False: it came to its end first. The copy has no threads but the one that calls.
bool DiesBefore(int file, const std::function<void()>& what);
