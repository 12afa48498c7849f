#pragma once
#include "game/lobby/lobby_entry.h"
#include "game/ui/view.h"

namespace game {

// A feature's button over the map.
class LobbyButton : public View {
public:
    using View::View;
    void Show(const LobbyEntry& entry);

private:
    void Bind() override;
    LobbyEntry m_Entry;
};

// A column of them. The last entry is the head, which is always there; the others fold away and scroll.
class MenuSidePanel : public View {
public:
    using View::View;
    void Show(LobbyPlace place);
    void Unfold() { Root().SetPage("unfold", 1); }

private:
    void Bind() override;
};

}
