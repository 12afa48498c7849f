#pragma once
#include <string>

namespace engine {
class Widget;
}

// A finger where a player would put it, for tests and for the game that plays itself.
namespace game {

engine::Widget& WidgetAt(const std::string& path); // "MenuForm.battleBtn", of an open form; missing: an error
bool CanPress(engine::Widget& widget);             // it would get the touch
void PressWidget(engine::Widget& widget);
void Press(const std::string& path); // its middle, in the next two frames; an error when it would not get the touch
bool IsLobbyOpen();                  // and no page lies over it
bool CloseFormOverLobby();           // one that has opened by itself and covers the buttons; false: none does
bool LeaveFinishForm(); // after a battle, by whichever of its buttons leads on; false: none can be pressed yet

}
