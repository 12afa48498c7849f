#pragma once
#include "game/lobby/lobby_entry.h"
#include "game/ui/view.h"

namespace game {

// A lobby button that is drawn over the map and opens one feature.
class LobbyButton : public View {
public:
    using View::View;
    void Show(const LobbyEntry& entry);

private:
    void Bind() override;
    LobbyEntry m_Entry;
};

// A column of buttons that open features. The last button is always visible; the others can be folded, and scroll.
class MenuSidePanel : public View {
public:
    using View::View;
    void Show(LobbySlot slot);
    void Unfold() { Root().SetPage("unfold", 1); }

private:
    void Bind() override;
};

}
