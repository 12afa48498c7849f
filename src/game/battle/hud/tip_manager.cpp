#include "game/battle/hud/tip_manager.h"

#include "engine/app/texts.h"

namespace game {

void TipManger::Show(const std::string& key) { ShowTip(engine::Text(key), 5); }

void InfoTipForm::Bind()
{
    On<BattleTipEventArgs>([this](const BattleTipEventArgs& tip) {
        m_Tips.push_back(tip);
        if (m_Tips.size() > 1) return;
        At("tip").SetVisible(true);
        At("tip").Play("ShowAni");
        ShowNext();
    });
}

void InfoTipForm::Opened()
{
    m_Tips.clear();
    At("tip").SetVisible(false);
}

void InfoTipForm::ShowNext()
{
    if (m_Tips.empty()) return At("tip").SetVisible(false);
    At("tip.tip").SetText(m_Tips.front().TipContent);
    View::m_Scope.After(
        m_Tips.front().Time,
        [this] {
            m_Tips.pop_front();
            ShowNext();
        },
        engine::Time::Real);
}

}
