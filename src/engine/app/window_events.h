#pragma once
#include <string>

namespace engine {

class Input;
struct Vec2;

Vec2 FittingWindow(); // 1 : 2, as high as the screen allows

bool FeedWindowEvents(Input& input); // fingers, mouse, keys; false: the player closed the window
bool WaitWhileMinimized();           // still and silent; false: it is not

void ShowCursor(bool isShown);

// For what must be said while there is no game to say it: in the terminal, and in a window of the system.
void TellOutside(const std::string& title, const std::string& text);

}
