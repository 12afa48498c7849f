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

// The lobby's adventure page: lists the daily missions and the time until they reset.
class DailyMissionForm : public GameForm {
    void Bind() override;
    void Refresh() override;
};

}
