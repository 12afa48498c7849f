#pragma once
#include "engine/base/math.h"
#include "game/core/enums/modes.h"
#include "game/core/query.h"
#include "game/save/views/stage_view.h"

#include <memory>
#include <vector>

namespace game {

struct FinishedBattle; // see finish_rewards.h

struct FinishFormData {
    BattleFinishResultEnum FinishResult;
    VOStageInfo StageInfo;
    std::shared_ptr<FinishedBattle> Battle = {}; // rewards already granted; null: the page grants them when it opens
};

// Event: the finish form leaves this part of the window free, between its texts and its panels. The heroes are shown
// there.
struct FinishPageArranged {
    engine::Vec2 LowerLeft, UpperRight; // pixels, y up
};

enum class FailTitleType { UpLevel = 1, UpStar, WeaponUpLevel, WeaponUpStar, UpSkill, GetRelic, WearRelic, WearChip };
// Returns the hero who gains the most power by the next upgrade of this kind. 0: no hero can be upgraded now.
inline const Query<int(FailTitleType, const std::vector<int>& heroes)> FindHeroToUpgrade{"FindHeroToUpgrade"};

struct StagePassEvent { // fired when a battle has ended, won or lost
    int ChapterId, StageId;
    enum { Chapter = 1, DailyMission };
    int StageType;
    BattleFinishResultEnum ResultEnum;
};

}
