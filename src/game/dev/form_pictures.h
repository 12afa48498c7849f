#pragma once
#include <span>
#include <string>

namespace game {

// ./run form NAME [--size 720x1200] [--lang tw] [--page reward=0 hangupBtn.statu=1] [--after 1.5] [--bare] [--rich]:
// writes build/forms/NAME.png. `all` draws every form and one sheet, and lists elements that do not fit. --after:
// seconds until the picture. --bare: draws the form without starting the game. --rich: the player owns everything.
// Returns the exit code.
int DrawForms(std::span<const std::string> arguments);

}
