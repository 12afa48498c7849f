#pragma once
#include "game/lobby/lobby_entry.h"
#include "game/ui/view.h"

namespace game {

// A column of feature buttons over the map. The last entry is the head, which is always there; the others fold away.
class MenuSidePanel : public View {
public:
    using View::View;
    void Show(LobbyPlace place);

private:
    void Bind() override;
    void Closed() override { m_Dots.End(); }
    void SetBtnData(Widget& button, const LobbyEntry& entry);
    Scope m_Dots; // of the entries that are shown now
};

}
