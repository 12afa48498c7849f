#pragma once
#include <string>
#include <string_view>

namespace engine {
class Widget;
}

// Simulated touches, for tests and automatic play.
namespace game {

engine::Widget& WidgetAt(std::string_view path); // path such as "MenuForm.battleBtn"; throws if it does not exist
bool CanPress(engine::Widget& widget);           // true: a touch would reach the widget
void PressWidget(engine::Widget& widget);
void Press(const std::string& path); // touches the widget's centre for two frames; throws if a touch cannot reach it
bool IsLobbyOpen();                  // true: the lobby is open, and no page covers it
bool CloseFormOverLobby(); // closes a form that opened automatically and covers the buttons; false: no such form
bool LeaveFinishForm();    // presses the button that leaves the page after a battle; false: no such button yet

}
