#pragma once
#include <string>

namespace engine {

class Input;
struct Vec2;

Vec2 FittingWindowSize(); // width : height = 1 : 2, as large as fits on the screen

bool FeedWindowEvents(Input& input); // passes touches, mouse and keys to `input`; false: the player closed the window
bool WaitWhileMinimized();           // pauses game and sounds while the window is minimised; false: not minimised

void ShowCursor(bool isShown);

// Shows an error in the terminal and in a message box of the system, for errors that the game cannot show itself.
void ShowSystemMessage(const std::string& title, const std::string& text);

}
