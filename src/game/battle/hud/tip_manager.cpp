#include "game/battle/hud/tip_manager.h"

#include "engine/app/texts.h"

namespace game {

void TipManger::Show(const std::string& key) { ShowTip(engine::Text(key), 5); }

void TipManger::RoadOfTrialShowLayerTip(int layer) { ShowTip(engine::Text("text_trial_currentbattle", layer), 2.5f); }

void TipManger::RoadOfTrialFinishTip() { ShowTip(engine::Text("text_Levelpopup_Finished"), 2.5f); }

void InfoTipForm::Bind()
{
    On<BattleTipEventArgs>([this](const BattleTipEventArgs& tip) {
        if (!m_Tips.Add(tip)) return;
        At("tip").SetVisible(true);
        At("tip").Play("ShowAni");
        Show();
    });
}

void InfoTipForm::Opened()
{
    m_Tips.Clear();
    At("tip").SetVisible(false);
}

void InfoTipForm::Show()
{
    At("tip.tip").SetText(m_Tips.Shown().TipContent);
    const auto next = [this] { m_Tips.Next() ? Show() : At("tip").SetVisible(false); };
    After(m_Tips.Shown().Time, next);
}

}
