#pragma once
#include "game/meta/activities/daily_mission_manager.h"
#include "game/ui/game_form.h"

namespace game {

class DailyMissionCard : public View {
public:
    using View::View;
    void Show(const VODailyMissionInfo& mission);

private:
    void Bind() override;
    void OnClick() const;
    VODailyMissionInfo m_Mission;
};

// The lobby's adventure page: what is to be had elsewhere, and how long today still lasts.
class DailyMissionForm : public GameForm {
    void Bind() override;
    void Refresh() override;
};

}
