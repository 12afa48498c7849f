#pragma once
#include <functional>

// Runs the function in a copy of this process and kills it before the n-th file is renamed to its final name. True:
// it was killed; false: the function ended first. The copy only has the calling thread.
bool KilledAtRename(int renameNumber, const std::function<void()>& what);
