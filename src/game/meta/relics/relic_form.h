#pragma once
#include "game/meta/relics/relic_events.h"
#include "game/ui/game_form.h"

#include <optional>

namespace game {

// The box: how far it has come, which key opens it, and how it opens.
class RelicBoxPanel : public View {
public:
    using View::View;
    void Open(); // on the best box for which there is a key
    void OnRelicBoxOpen(const VORelicGetPopupInfo& found);

private:
    void Bind() override;
    void Refresh() override;
    void Closed() override { ShowFound(); }
    void ShowBox();
    void ShowFound();
    std::optional<VORelicGetPopupInfo> m_Found; // not shown yet
    int m_CurrenSelectBox = 0;                  // its key
};

// The heroes, to choose whose relics to see.
class RelicRolePanel : public View {
public:
    using View::View;
    void Open();

private:
    void Bind() override;
    void Refresh() override;
};

// Behind the lobby's tab.
class RelicForm : public GameForm {
    void Bind() override;
    void Opened() override;
    RelicBoxPanel* m_BoxPanel = nullptr;
    RelicRolePanel* m_RolePanel = nullptr;
};

}
