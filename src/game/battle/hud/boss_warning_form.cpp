#include "game/battle/hud/boss_warning_form.h"

#include "game/battle/hud/battle_form_data.h"

namespace game {

void BossWarningForm::Opened()
{
    constexpr int Banner = 20100;
    PlayUISound(Banner);
    Root().SetTouchable(false);
    Root().SetPage(Need<BossWarningFormData>().Type == 0 ? 0 : 1);
    for (const char* stripes : {"band.upper", "band.lower"}) At(stripes).SetCells(20);
    Root().Play("t0", [this] { Close(); });
}

std::any BossWarningForm::Sample() { return BossWarningFormData{0, 4101}; }

}
