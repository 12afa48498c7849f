#pragma once
#include "game/battle/control/battle_mode_base.h"
#include "game/save/views/daily_mission_view.h"

namespace game {

// A battle of a daily mission: its stage is the one that was chosen on the mission's page, and a victory is noted
// there.
class BattleModeDaily : public BattleModeBase {
public:
    explicit BattleModeDaily(BattleModeEnum battleMode);

    void Loaded() override {} // films, pages and a count-down come first: nobody wakes before the fight
    void StartFight() override;
    void RecordResult() override;

protected:
    VODailyMissionStageInfo m_Stage;
};

}
