#pragma once
#include <string_view>

namespace game {

extern const std::string_view GameVersion; // 0.20261224.1800: each build that players get is a newer one

}
