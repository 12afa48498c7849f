#pragma once
#include "engine/base/math.h"

namespace game {

// On the road out of town: where to push the stick. Goes on while the way is free, stands and shoots at who is ahead,
// steps back from whoever comes closer than this. 0: runs and looks at nobody.
engine::Vec2 WayOut(float distance);

}
