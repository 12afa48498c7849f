/*
 * Shows damage reports as banners that slide in from the left, one after another. An event queues
 * a report, and Play shows the front one and calls itself again while more are waiting.
 */
#include "game/battle/hud/report_panel.h"

#include "engine/gui/tweens.h"
#include "game/battle/hud_events.h"
#include "game/save/views/pictures.h"

namespace game {

std::string BattleFormBattleReportPanel::ShortForm(int64_t damage)
{
    // The unit changes late to keep more digits: 9999999 becomes "9999K", but 10000000 becomes
    // "10M".
    if (damage <= 100000) return std::to_string(damage);
    if (damage < 10000000) return std::to_string(damage / 1000) + "K";
    if (damage < 10000000000) return std::to_string(damage / 1000000) + "M";
    return std::to_string(damage / 1000000000) + "B";
}

void BattleFormBattleReportPanel::Bind()
{
    On<ShowReportDamage>([this](const ShowReportDamage& report) {
        // Only the first report starts a banner; later ones wait for the running one to finish.
        if (m_ReportInfoQueue.Add({report.RoleId, report.TotalDamage})) Play();
    });
}

void BattleFormBattleReportPanel::OnOpened()
{
    m_ReportInfoQueue.Clear();
    Root().SetX(-241);
    Root().SetVisible(false);
}

void BattleFormBattleReportPanel::Play()
{
    const Report& report = m_ReportInfoQueue.Shown();
    At("icon").SetPicture(Pictures::RoleIcon(report.RoleId));
    At("num").SetText(ShortForm(report.TotalDamage));
    Root().SetVisible(true);
    // One report takes 2.7 seconds: 0.1 waiting, 0.3 in, 2 standing and 0.3 out.
    engine::Sequence banner(m_Scope);
    banner.Wait(0.1f).Add(engine::MoveXTo(m_Scope, Root(), 0, 0.3f)).Wait(2);
    banner.Add(engine::MoveXTo(m_Scope, Root(), -241, 0.3f)).Then([this] {
        Root().SetVisible(false);
        if (m_ReportInfoQueue.Next()) Play();
    });
}

}
