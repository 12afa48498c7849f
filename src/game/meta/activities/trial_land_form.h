#pragma once
#include "game/ui/game_form.h"
#include "game/ui/pop_panel.h"

namespace game {

// A chest for each layer that can be cleared today. A tap shows its contents.
class TrialLandDialyRewardPanel : public PopPanel {
    using PopPanel::PopPanel;
    void Bind() override;
    void Refresh() override;
    void ShowContents(const Widget& cell, const std::vector<VOUIItemInfo>& contents);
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
