/*
 * Keeps the panels of single battle modes up to date. Most values are polled in Update and
 * compared with the last ones shown, so widgets are touched only after a change; opening a panel
 * resets these to -1 to force a first refresh. The stopped-time ring is started by an event
 * instead and then counts down by itself.
 */
#include "game/battle/hud/mode_panels.h"

#include "engine/gui/tweens.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_timer_manager.h"
#include "game/battle/hud/battle_ui_manager.h"

#include <cmath>

namespace game {

// ---- Spiders

void BattleFormSpiderPanel::OnOpened()
{
    // SetValue moves this image, so its starting X is stored once and not read again when the
    // panel reopens.
    if (m_ZeroX == 0) m_ZeroX = At("spider.img").X();
    m_Now = m_Max = m_Second = -1;
}

void BattleFormSpiderPanel::Update(float, float)
{
    const BattleUIManager& ui = The<BattleManager>().UI();
    if (ui.GetKilledEnemyNumber() != m_Now || ui.GetTargetEnemyNumber() != m_Max)
        SetValue(ui.GetKilledEnemyNumber(), ui.GetTargetEnemyNumber());
    const int second = std::max(int(The<BattleManager>().Timer().GetCountDownTime()), 0);
    if (std::exchange(m_Second, second) == second) return;
    Root().SetPage(second < 11 ? 1 : 0);
    At("second").SetText(Format("{0:00}:{1:00}:{2:00}", second / 3600, second / 60 % 60, second % 60));
}

void BattleFormSpiderPanel::SetValue(int now, int max)
{
    m_Now = now;
    m_Max = max;
    // With 3 of 12 killed the image moves to 0.75 of its starting X, and with all killed to 0. A
    // target of 0 would divide by zero.
    if (max > 0) engine::MoveXTo(m_Scope, At("spider.img"), (1 - float(now) / float(max)) * m_ZeroX, 0.1f);
    At("eliminate").SetText(Format("{0}/{1}", now, max));
}

// ---- Distance and defended object

void BattleFormDistancePanel::Update(float, float)
{
    const int distance = The<BattleManager>().UI().RemainingDistance();
    if (std::exchange(m_Distance, distance) != distance) At("amount").SetText(std::to_string(distance));
}

void BattleFormMiniGunPanel::Update(float, float)
{
    const float ratio = The<BattleManager>().UI().MiniGunLife();
    if (std::exchange(m_Ratio, ratio) == ratio) return;
    At("progress").SetAmount(ratio);
    At("text").SetText(Format("{0}%", int(ratio * 100)));
}

// ---- Stopped time

void BattleFormPauseTimerItemPanel::Bind()
{
    On<BattleStopTimeCountRequestEventArgs>([this](const BattleStopTimeCountRequestEventArgs& event) {
        m_StopDuration = m_StopDurationRunning = event.StopDuration;
        SetVisible(true);
    });
}

void BattleFormPauseTimerItemPanel::Update(float elapsed, float)
{
    if (!Root().IsVisible()) return;
    constexpr float Step = 1 / 12.f; // seconds between two moves of the clock hand in this panel
    m_StopDurationRunning -= elapsed;
    // Returning here also keeps a stop duration of zero from reaching the division below.
    if (m_StopDurationRunning <= 0) return SetVisible(false);
    // The rest is rounded up to whole twelfths of a second, so the hand ticks. With 0.46 of 2
    // seconds left it counts as 0.5, which gives 0.75 and 270 degrees.
    const float gone = 1 - std::ceil(m_StopDurationRunning / Step) * Step / m_StopDuration;
    At("circle_probar").SetWipe(gone);
    At("pointer").SetRotation(gone * 360);
}

}
