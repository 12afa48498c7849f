#pragma once
#include "game/meta/activities/daily_mission_manager.h"
#include "game/ui/game_form.h"

#include <any>

namespace game {

// A stage of a mission: what it brings, and the way to get that. Beaten once, it need not be fought again.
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

// A mission with its stages.
class DailyMissionDetailsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
};

}
