#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/stage_view.h"

namespace game {

struct MenuReadyBattleFormData { // data for opening the page before a battle
    BattleModeEnum BattleMode;
    VOStageInfo StageInfo;
    bool ShowsHeroes = false; // true: the page opens with the list of heroes who can join
};

void OpenMenuReadyBattleForm(int stageId); // opens the page for a stage of the campaign

}
