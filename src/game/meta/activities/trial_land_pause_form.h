#pragma once
#include "game/meta/activities/trial_land_view.h"
#include "game/ui/game_form.h"

#include <functional>

namespace game {

// Talents of a hero or of the whole team.
class TrialLandTalentRow : public View {
public:
    using View::View;
    std::function<void(const VORoleHaveTalentListInfo&)> OnPick;
    void Show(const VOTrialLandPauseInfo& owner);
};

// The pause page of a run in the tower: shows the gold and the talents of the run. Giving up calls SkipCallBack,
// which ends the run.
class TrialLandPauseForm : public GameForm {
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void ShowTips(const VORoleHaveTalentListInfo& talent);
    void GiveUpBtn();
};

}
