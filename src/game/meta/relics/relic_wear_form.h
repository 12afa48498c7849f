#pragma once
#include "game/meta/relics/relic_data.h"
#include "game/meta/relics/relic_info_panels.h"
#include "game/ui/game_form.h"

namespace game {

// The relics of one hero: slots, active talents, and all relics that the hero can wear.
class RelicWearMainPanel : public View {
public:
    using View::View;
    std::function<void(const VORelicItemInfo&, bool isWorn)> OnRelicClick;
    void Open(const RelicWearFormData& data);
    // Lets the player choose a slot for the relic; false: all slots are locked.
    bool OpenSelectRelicPanel(const VORelicItemInfo& relic);

private:
    void Bind() override;
    void Refresh() override;
    void ShowRole(int roleId);
    void ShowGrid(Widget& cell, const VORelicGridInfo& grid);
    void ShowTalent(Widget& cell, const VORelicTalentItemInfo& talent);
    void CloseSelectRelicPanel();
    void OpenCombatPowerTip(); // shows the change of the hero's combat power

    std::vector<VORelicRoleInfo> m_RoleIdList;
    int m_CurrentRole = 0, m_OriginalCombatPower = 0;
    engine::Tween m_Counting;      // animation of the combat power
    VORelicItemInfo m_SelectRelic; // relic waiting for a slot; Id 0: no relic
};

class RelicWearForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    RelicWearMainPanel* m_MainPanel = nullptr;
    RelicWearInfoPopupPanel* m_RelicInfoPopupPanel = nullptr;
    RelicLevelUpPopupPanel* m_RelicLevelUpPopupPanel = nullptr;
};

}
