#pragma once
#include "engine/base/math.h"

// Simulated steering, for automatic play.
namespace game {

void Steer(engine::Vec2 way); // call in each frame; `way`: direction, x right, y ahead; zero releases the finger
engine::Vec2 WayTo(engine::Vec3 place); // direction of the leader's path to the place; zero: arrived, or no leader
engine::Vec2 WayInStory(); // direction to enemies that attack the car, or to the missing gear; zero in other modes

engine::Vec2 WayOutOfDanger(); // shortest direction out of red warning areas and fire; zero: the leader is safe

// Returns the direction: ahead while the road is free, zero to shoot at enemies ahead, and back from enemies that are
// closer than `distance`. `distance` 0: runs and ignores enemies.
engine::Vec2 WayInRunaway(float distance);

}
