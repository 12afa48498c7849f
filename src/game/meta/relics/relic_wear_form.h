#pragma once
#include "game/meta/relics/relic_data.h"
#include "game/meta/relics/relic_info_panels.h"
#include "game/ui/game_form.h"

namespace game {

// One hero: his pockets, what the relics in them awaken, and all that he could wear.
class RelicWearMainPanel : public View {
public:
    using View::View;
    std::function<void(const VORelicItemInfo&, bool isWorn)> OnRelicClick;
    void Open(const RelicWearFormData& data);
    bool OpenSelectRelicPanel(const VORelicItemInfo& relic); // to choose a pocket for it; false: all are shut

private:
    void Bind() override;
    void Refresh() override;
    void ShowRole(int roleId);
    void ShowGrid(Widget& cell, const VORelicGridInfo& grid);
    void ShowTalent(Widget& cell, const VORelicTalentItemInfo& talent);
    void CloseSelectRelicPanel();
    void OpenCombatPowerTip(); // how much stronger he became

    std::vector<VORelicRoleInfo> m_RoleIdList;
    int m_CurrentRole = 0, m_OriginalCombatPower = 0;
    engine::Tween m_Counting;      // from one to the other
    VORelicItemInfo m_SelectRelic; // waits for its pocket; none: Id 0
};

class RelicWearForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    RelicWearMainPanel* m_MainPanel = nullptr;
    RelicWearInfoPopupPanel* m_RelicInfoPopupPanel = nullptr;
    RelicLevelUpPopupPanel* m_RelicLevelUpPopupPanel = nullptr;
};

}
