#pragma once
#include "engine/base/math.h"

// Simulated steering, for automatic play.
namespace game {

// Moves the joystick. Call in each frame. `direction`: x to the right, y forward; zero: releases the finger.
void Steer(engine::Vec2 direction);
// Returns the direction of the leader's path to `position`; zero: arrived, or no leader.
engine::Vec2 DirectionTo(engine::Vec3 position);
// Returns the direction to enemies that attack the car, or to the missing gear; zero in other modes.
engine::Vec2 StoryDirection();

engine::Vec2 DirectionOutOfDanger(); // shortest direction out of red warning areas and fire; zero: the leader is safe

// Returns the direction: ahead while the road is free, zero to shoot at enemies ahead, and back from enemies that are
// closer than `distance`. `distance` 0: runs and ignores enemies.
engine::Vec2 RunawayDirection(float distance);

}
