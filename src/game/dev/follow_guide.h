#pragma once
namespace game {

// Does what the guide asks: walks, or presses the button that its hand points at. False: the guide asks for nothing.
bool FollowGuide();

}
