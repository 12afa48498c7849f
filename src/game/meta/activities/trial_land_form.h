#pragma once
#include "game/ui/game_form.h"
#include "game/ui/pop_panel.h"

namespace game {

// What each layer that is cleared today brings.
class TrialLandDialyRewardPanel : public PopPanel {
    using PopPanel::PopPanel;
    void Bind() override;
    void Refresh() override;
};

// Help for those who have come so far, cheaper than elsewhere.
class TrialLandHelpRewardPanel : public PopPanel {
public:
    using PopPanel::PopPanel;
    void Open()
    {
        PopPanel::Open();
        At("panel.reward").SetScroll(0);
    }

private:
    void Bind() override;
    void Refresh() override;
};

// The foot of the tower: how high the player stands, how often he may climb today, and what his gold buys.
class TrialLandForm : public GameForm {
    void Bind() override;
    void Refresh() override;
    void ShowShop(bool isNew);
    void BeginBattle();
    TrialLandDialyRewardPanel* m_Daily = nullptr;
    TrialLandHelpRewardPanel* m_Help = nullptr;
};

}
