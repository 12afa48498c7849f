#pragma once
#include "game/meta/activities/daily_mission_manager.h"
#include "game/ui/game_form.h"

#include <any>

namespace game {

// A stage of a daily mission, with its rewards and the buttons to fight or sweep it. A sweep grants the rewards of a
// passed stage without a fight.
class DailyMissionStageItem : public View {
public:
    using View::View;
    void Show(const VODailyMissionInfo& mission, size_t stage);

private:
    void Bind() override;
    void OnBtnSweep();
    void OnBtnDiamondSweep();
    void OnBtnAdsSweep();
    void OnBtnChallenge();
    VODailyMissionStageInfo m_Stage;
};

// Shows the stages of a daily mission.
class DailyMissionDetailsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
};

}
