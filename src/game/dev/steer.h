#pragma once
#include "engine/base/math.h"

// A finger that leads the heroes, for games that play themselves.
namespace game {

void Steer(engine::Vec2 way);           // to the right and ahead, in each frame; zero lets go
engine::Vec2 WayTo(engine::Vec3 place); // the leader's, round what is between; zero: he is there, or nobody leads
engine::Vec2 WayInStory();              // to whoever beats on the car, or to the gear; zero in other modes

}
