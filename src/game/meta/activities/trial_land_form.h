#pragma once
#include "game/ui/game_form.h"
#include "game/ui/pop_panel.h"

namespace game {

// Shows a chest for each layer of the tower that the player can clear today. A tap shows its content.
class TrialLandDialyRewardPanel : public PopPanel {
    using PopPanel::PopPanel;
    void Bind() override;
    void Refresh() override;
    void ShowContents(const Widget& cell, const std::vector<VOUIItemInfo>& contents);
};

// Sells packs at a discount. A pack is available once the player has reached its layer of the tower.
class TrialLandHelpRewardPanel : public PopPanel {
public:
    using PopPanel::PopPanel;
    void Open()
    {
        PopPanel::Open();
        At("panel.reward").SetScrollPosition(0);
    }

private:
    void Bind() override;
    void Refresh() override;
};

// The page of the trial tower: the player's highest layer, the remaining runs today, and the shop for the tower's
// gold.
class TrialLandForm : public GameForm {
    void Bind() override;
    void Refresh() override;
    void ShowShop(bool isRestocked);
    void BeginBattle();
    TrialLandDialyRewardPanel* m_Daily = nullptr;
    TrialLandHelpRewardPanel* m_Help = nullptr;
};

}
