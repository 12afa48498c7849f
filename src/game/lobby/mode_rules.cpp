#include "game/lobby/mode_rules.h"

#include "game/save/views/stage_view.h"

#include <stdexcept>
#include <string>

namespace game {

static constexpr int HardTeam = 3;
static constexpr ModeRules Rules[] = {
    {BattleModeEnum::CHAPTER, 0, false, true},
};

const ModeRules& GetModeRules(BattleModeEnum mode)
{
    for (const ModeRules& rules : Rules) {
        if (rules.Mode == mode) return rules;
    }
    throw std::runtime_error("no rules for battle mode " + std::to_string(int(mode)));
}

int GetTeamIndex(BattleModeEnum mode, const VOStageInfo& stage)
{
    return mode == BattleModeEnum::CHAPTER && stage.StageDifficulty == 2 ? HardTeam : GetModeRules(mode).Team;
}

}
