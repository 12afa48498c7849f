#include "game/battle/hud/speed_panel.h"

#include "engine/base/clock.h"
#include "game/core/setting_manager.h"

namespace game {

static constexpr auto& Multiples = SettingManager::BattleSpeeds;

void BattleFormSpeedUpPanel::Bind()
{
    Click("", 10001, [this] {
        m_SpeedUpState = (m_SpeedUpState + 1) % int(std::size(Multiples));
        const float multiple = Multiples[m_SpeedUpState];
        The<SettingManager>().SetBattleSpeedMultiple(multiple);
        Apply(multiple);
    });
}

void BattleFormSpeedUpPanel::Opened()
{
    const float stored = The<SettingManager>().GetBattleSpeedMultiple();
    for (int i = 0; i < int(std::size(Multiples)); ++i) {
        if (stored == Multiples[i]) m_SpeedUpState = i;
    }
    Apply(stored);
}

void BattleFormSpeedUpPanel::Apply(float multiple)
{
    Root().SetPage(m_SpeedUpState);
    At("title").SetText(Format("X{0:F1}", multiple));
    The<engine::Clock>().SetSpeed(multiple);
}

}
