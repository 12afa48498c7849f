#pragma once
#include "engine/base/math.h"

// A finger that leads the heroes, for games that play themselves.
namespace game {

void Steer(engine::Vec2 way);           // to the right and ahead, in each frame; zero lets go
engine::Vec2 WayTo(engine::Vec3 place); // the leader's, round what is between; zero: he is there, or nobody leads
engine::Vec2 WayInStory();              // to whoever beats on the car, or to the gear; zero in other modes

engine::Vec2 WayOffRed(); // the shortest to where no skill will land and nothing burns; zero: he stands well

// On the road out of town: goes on while the way is free, stands and shoots at who is ahead, steps back from whoever
// comes closer than this. 0: runs and looks at nobody.
engine::Vec2 WayOut(float distance);

}
