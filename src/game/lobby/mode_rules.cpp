#include "game/lobby/mode_rules.h"

#include "game/core/names.h"
#include "game/save/views/stage_view.h"

namespace game {

static constexpr ModeRules Rules[] = {
    {BattleModeEnum::CHAPTER, 0, 3, VipPrevilegeEnum::normalMissionReward, VipPrevilegeEnum::difficultMissionReward,
     false, true, true},
    {BattleModeEnum::SPIDER, 0, 0, VipPrevilegeEnum::breakThroughReward, VipPrevilegeEnum::breakThroughReward, false,
     true, true},
    {BattleModeEnum::MINIGUN, 0, 0, VipPrevilegeEnum::expMissionReward, VipPrevilegeEnum::expMissionReward, false,
     true, false},
};

const ModeRules& GetModeRules(BattleModeEnum mode)
{
    for (const ModeRules& rules : Rules) {
        if (rules.Mode == mode) return rules;
    }
    engine::Fail("no rules for battle mode {0}", int(mode));
}

int ModeRules::TeamOf(const VOStageInfo& stage) const { return stage.StageDifficulty == 2 ? HardTeam : Team; }

VipPrevilegeEnum ModeRules::PrivilegeOf(const VOStageInfo& stage) const
{
    return stage.StageDifficulty == 1 ? RewardPrivilege : HardPrivilege;
}

}
