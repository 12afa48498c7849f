#include "game/battle/hud/boss_warning_form.h"

#include "game/battle/hud/battle_form_data.h"

namespace game {

void BossWarningForm::Opened()
{
    constexpr int Banner = 20100;
    const auto* data = Data<BossWarningFormData>();
    if (!data) engine::Fail("it is opened with a BossWarningFormData");
    PlayUISound(Banner);
    Root().SetTouchable(false);
    Root().SetPage(data->Type == 0 ? 0 : 1);
    for (const char* stripes : {"band.upper", "band.lower"}) At(stripes).SetCells(20, [](int, Widget&) {});
    Root().Play("t0", [this] { Close(); });
}

std::any BossWarningForm::Sample() { return BossWarningFormData{0, 4101}; }

}
