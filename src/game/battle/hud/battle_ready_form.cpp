/*
 * Opening stops the game clock and starts a motion, whose "rec" call lifts the mask and runs the
 * passed function and whose "Out" call closes the form.
 */
#include "game/battle/hud/battle_ready_form.h"

#include "game/core/asset_ids.h"

#include "engine/base/clock.h"

namespace game {

constexpr UISoundId CountdownSound = 20000;

void BattleReadyForm::Bind()
{
    Root().OnMotionCall("rec", [this] { Recovery(); });
    Root().OnMotionCall("Out", [this] { Close(); });
}

void BattleReadyForm::OnOpened()
{
    At("mask").SetVisible(true);
    Root().Play("ani_countdown");
    The<engine::Clock>().Pause();
    PlayUISound(CountdownSound);
}

void BattleReadyForm::Recovery()
{
    At("mask").SetVisible(false);
    const auto* callBack = Data<CallBack>();
    if (callBack && *callBack) (*callBack)();
}

}
