/*
 * Steps through the speeds in Multiples on each click and keeps the button in line with the clock.
 * The click passes the choice to the settings and the battle but draws nothing; Update redraws
 * once the clock reports another speed.
 */
#include "game/battle/hud/speed_panel.h"

#include "engine/base/clock.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/hud/battle_ui_manager.h"
#include "game/core/asset_ids.h"
#include "game/core/setting_manager.h"

namespace game {

static constexpr auto& Multiples = SettingManager::BattleSpeeds;

void BattleFormSpeedUpPanel::Bind()
{
    BindClick("", UISounds::Click, [this] {
        m_SpeedUpState = (m_SpeedUpState + 1) % int(std::size(Multiples));
        const float multiple = Multiples[m_SpeedUpState];
        The<SettingManager>().SetBattleSpeedMultiple(multiple);
        The<BattleManager>().UI().SelectSpeed(multiple);
        Root().IgnoreDoubleTap();
    });
}

void BattleFormSpeedUpPanel::OnOpened()
{
    // Differs from the selectable speeds, so the first Update draws the button.
    m_ShownSpeed = 0;
    The<engine::Clock>().SetSpeed(The<SettingManager>().GetBattleSpeedMultiple());
}

void BattleFormSpeedUpPanel::Update(float, float)
{
    const float speed = The<engine::Clock>().SpeedSetting();
    if (std::exchange(m_ShownSpeed, speed) == speed) return;
    for (int i = 0; i < int(std::size(Multiples)); ++i) {
        // A speed outside the table leaves the index unchanged, and the next click continues from
        // there.
        if (speed == Multiples[i]) m_SpeedUpState = i;
    }
    Root().SetPage(m_SpeedUpState);
    At("title").SetText(Format("X{0:F1}", speed));
}

}
