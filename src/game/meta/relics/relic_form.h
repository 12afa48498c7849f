#pragma once
#include "game/meta/relics/relic_events.h"
#include "game/ui/game_form.h"

#include <optional>

namespace game {

// Shows the relic box with its level and keys, and opens it.
class RelicBoxPanel : public View {
public:
    using View::View;
    void Open(); // selects the best box that the player has a key for
    void OnRelicBoxOpen(const VORelicGetPopupInfo& found);

private:
    void Bind() override;
    void Refresh() override;
    void OnClosed() override { ShowNewRelics(); }
    void ShowBox();
    void ShowNewRelics();
    std::optional<VORelicGetPopupInfo> m_NewRelics; // relics that are not shown yet
    int m_CurrenSelectBox = 0;                      // selected box: item id of its key
};

// Lists the heroes. A click shows the hero's relics.
class RelicRolePanel : public View {
public:
    using View::View;
    void Open();

private:
    void Bind() override;
    void Refresh() override;
};

// The relic page of the lobby, with tabs for boxes and heroes.
class RelicForm : public GameForm {
    void Bind() override;
    void OnOpened() override;
    RelicBoxPanel* m_BoxPanel = nullptr;
    RelicRolePanel* m_RolePanel = nullptr;
};

}
