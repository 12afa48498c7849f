#pragma once
#include "game/meta/activities/trial_land_view.h"
#include "game/ui/game_form.h"

#include <functional>

namespace game {

class TrialLandTalentRow : public View { // of a hero, or of the whole team
public:
    using View::View;
    std::function<void(const VORoleHaveTalentListInfo&)> OnPick;
    void Show(const VOTrialLandPauseInfo& owner);
};

// The pause of a run in the tower: what was gathered so far, and which talents. Giving up is for the run to settle.
class TrialLandPauseForm : public GameForm {
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void ShowTips(const VORoleHaveTalentListInfo& talent);
    void GiveUpBtn();
};

}
