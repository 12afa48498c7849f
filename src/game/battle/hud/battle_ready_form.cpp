#include "game/battle/hud/battle_ready_form.h"

#include "engine/base/clock.h"

namespace game {

void BattleReadyForm::Bind()
{
    Root().Hook("rec", [this] { Recovery(); });
    Root().Hook("Out", [this] { Close(); });
}

void BattleReadyForm::Opened()
{
    At("mask").SetVisible(true);
    Root().Play("ani_countdown");
    The<engine::Clock>().Pause();
    PlayUISound(20000);
}

void BattleReadyForm::Recovery()
{
    At("mask").SetVisible(false);
    const auto* callBack = Data<CallBack>();
    if (callBack && *callBack) (*callBack)();
}

}
