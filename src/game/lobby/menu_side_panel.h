#pragma once
#include "game/lobby/lobby_entry.h"
#include "game/ui/view.h"

namespace game {

// A column of feature buttons over the map. The last entry is the head, which is always there; the others fold away
// and scroll.
class MenuSidePanel : public View {
public:
    using View::View;
    void Show(LobbyPlace place);

private:
    void Bind() override;
    void SetBtnData(Widget& button, const LobbyEntry& entry);
    void ShowTitles();

    std::vector<std::pair<Ref<Widget>, std::function<std::string()>>> m_Titles; // of the entries that have one
};

}
