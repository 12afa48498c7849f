#pragma once
#include <optional>
#include <string>

namespace engine {

class Input;
struct Vec2;

// Returns `last`, the window's size in the last run. If that is tiny or larger than today's screen, returns the
// largest size that fits, with width : height = 1 : 2.
Vec2 FittingWindowSize(Vec2 last);
std::optional<Vec2> NormalWindowSize(); // nullopt: no window, or it is maximised, minimised or full screen

bool FeedWindowEvents(Input& input); // passes touches, mouse and keys to `input`; false: the player closed the window
bool WaitWhileMinimized();           // pauses game and sounds while the window is minimised; false: not minimised

void ShowCursor(bool isShown);

// Shows an error in the terminal and in a message box of the system, for errors that the game cannot show itself.
void ShowSystemMessage(const std::string& title, const std::string& text);

}
