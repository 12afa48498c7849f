#pragma once
#include "game/battle/control/battle_mode_base.h"
#include "game/save/views/daily_mission_view.h"

namespace game {

// A battle of a daily mission: the stage that the player chose on the mission's page. A victory is saved in the
// progress of the mission.
class BattleModeDaily : public BattleModeBase {
public:
    explicit BattleModeDaily(BattleModeEnum battleMode);

    void OnLoaded() override {} // enemies are activated in StartFight, after cutscenes, instructions and count-down
    void StartFight() override;
    void RecordResult() override;

protected:
    VODailyMissionStageInfo m_Stage;
};

}
