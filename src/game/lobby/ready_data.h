#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/stage_view.h"

namespace game {

struct MenuReadyBattleFormData { // the team form is opened with it
    BattleModeEnum BattleMode;
    VOStageInfo StageInfo;
    bool ShowsHeroes = false; // begins with the heroes who could join
};

void OpenMenuReadyBattleForm(int stageId); // before a stage of the campaign

}
