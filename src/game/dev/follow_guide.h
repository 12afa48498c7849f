#pragma once
namespace game {

// Does what the guide asks: presses the button at its hand, or walks. False: the guide asks for nothing now.
bool FollowGuide();

}
