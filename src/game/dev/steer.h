#pragma once
#include "engine/base/math.h"

// Simulated steering, for automatic play.
namespace game {

void Steer(engine::Vec2 way);           // call in each frame; x: right, y: ahead; zero releases the finger
engine::Vec2 WayTo(engine::Vec3 place); // direction of the leader's path to the place; zero: arrived, or no leader
engine::Vec2 WayInStory();              // to enemies that attack the car, or to the gear; zero in other modes

engine::Vec2 WayOffRed(); // the shortest way out of red ground and fire; zero: the leader is safe

// For the runaway mode: walks on while the road is free, stops to shoot at enemies ahead, and steps back from enemies
// that are closer than `distance`. 0: runs and ignores enemies.
engine::Vec2 WayOut(float distance);

}
