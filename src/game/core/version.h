#pragma once
#include <string_view>

namespace game {

extern const std::string_view GameVersion; // version such as 0.20261224.1800; each released build has a higher one

}
