#pragma once
#include "game/core/enums/modes.h"
#include "game/core/question.h"
#include "game/save/views/stage_view.h"

#include <memory>
#include <vector>

namespace game {

struct FinishedBattle; // see finish_rewards.h

struct FinishFormData {
    BattleFinishResultEnum FinishResult;
    VOStageInfo StageInfo;
    std::shared_ptr<FinishedBattle> Battle = {}; // none: it is settled when the page opens
};

enum class FailTitleType { UpLevel = 1, UpStar, WeaponUpLevel, WeaponUpStar, UpSkill, GetRelic, WearRelic, WearChip };
// Returns which of these heroes gains the most power by the next step of this kind. 0: no hero can take it now.
inline const Question<int(FailTitleType, const std::vector<int>& heroes)> WhoCanGrow{"WhoCanGrow"};

struct StagePassEvent { // fought to its end, won or not
    int ChapterId, StageId;
    enum { Chapter = 1, DailyMission };
    int StageType;
    BattleFinishResultEnum ResultEnum;
};

}
