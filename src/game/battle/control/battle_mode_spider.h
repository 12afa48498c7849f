#pragma once
#include "game/battle/control/battle_mode_daily.h"
#include "game/battle/control/spider_cocoon.h"
#include "game/core/setting_keys.h"

namespace game {

struct DRBattleBaseSpider;

// The team kills a given number of spiders within a time limit, among traps. Lost when the time is over or all heroes
// are dead.
class BattleModeSpider : public BattleModeDaily {
public:
    BattleModeSpider();

    void InitLogic() override;
    void Preload(LoadGate& gate) override;
    EntranceCutscene Entrance() const override { return {Constant::Setting::IsCameraEntranceUsedSpider, true}; }
    Teaching GetTeaching() const override { return {4, Constant::Setting::IsTeachedSpider}; }
    void OnCountdownOver() override;
    void OnTimerIntervalUpdate() override;
    std::string HowClose() const override { return ""; }

private:
    void PlaceTraps(LoadGate& gate);

    const DRBattleBaseSpider& m_Row;
    Texts m_TrapPoints;
    BattleSpiderCocoonInfoManager m_Cocoons;
};

}
