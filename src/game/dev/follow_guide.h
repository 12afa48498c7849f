#pragma once
namespace game {

// Does what the guide asks of a new player: presses where its hand points, walks when it says so. False: it asks for
// nothing just now.
bool FollowGuide();

}
