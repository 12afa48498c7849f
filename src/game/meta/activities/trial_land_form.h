#pragma once
#include "game/ui/game_form.h"

namespace game {

// What each layer that is cleared today brings.
class TrialLandDialyRewardPanel : public View {
public:
    using View::View;
    void Open();

private:
    void Bind() override;
    void Opened() override { SetVisible(false); }
    void Refresh() override;
};

// Help for those who have come so far, cheaper than elsewhere.
class TrialLandHelpRewardPanel : public View {
public:
    using View::View;
    void Open();

private:
    void Bind() override;
    void Opened() override { SetVisible(false); }
    void Refresh() override;
};

// The foot of the tower: how high the player stands, and how often he may climb today.
class TrialLandForm : public GameForm {
    void Bind() override;
    void Refresh() override;
    void BeginBattle();
    TrialLandDialyRewardPanel* m_Daily = nullptr;
    TrialLandHelpRewardPanel* m_Help = nullptr;
};

}
