#include "game/battle/hud/boss_warning_form.h"

#include "game/battle/hud/battle_form_data.h"

namespace game {

void BossWarningForm::Opened()
{
    constexpr int Banner = 20100;
    PlayUISound(Banner);
    Root().SetTouchable(false);
    const int type = Need<BossWarningFormData>().Type;
    Root().SetPage(type == 0 ? 0 : 1);
    Root().SetPage("kind", type);
    for (const char* stripes : {"band.upper", "band.lower"}) At(stripes).SetCells(20);
    Root().Play("t0", [this] { Close(); });
}

std::any BossWarningForm::Sample() { return BossWarningFormData{0, 4101}; }

}
