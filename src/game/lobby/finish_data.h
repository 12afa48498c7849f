#pragma once
#include "game/core/enums.h"
#include "game/save/views/stage_view.h"

namespace game {

struct FinishFormData {
    BattleFinishResultEnum FinishResult;
    VOStageInfo StageInfo;
};

struct StagePassEvent { // fought to its end, won or not
    int ChapterId, StageId;
    int StageType; // 1 of a chapter, 2 of a daily mission
    BattleFinishResultEnum ResultEnum;
};

}
