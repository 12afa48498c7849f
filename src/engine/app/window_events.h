#pragma once

namespace engine {

class Input;
struct Vec2;

Vec2 FittingWindow(); // 1 : 2, as high as the screen allows

bool FeedWindowEvents(Input& input); // fingers, mouse, keys; false: the player closed the window
bool WaitWhileMinimized();           // still and silent; false: it is not

}
