/*
 * Connects the page for collecting idle earnings to OffLineRewardManager, which does the
 * calculation and the granting. Button clicks call the manager, and its success events trigger
 * Refresh, so the page changes after the grant and not on the click. A repeating timer updates the
 * clock texts and rebuilds the lists when the number of whole minutes differs from m_Minutes.
 */
#include "game/meta/activities/off_line_reward_form.h"

#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/core/asset_ids.h"
#include "game/core/red_dots.h"
#include "game/core/text_utility.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/items/prop_item.h"
#include "game/ui/number_text.h"

namespace game {

void OffLineRewardForm::Bind()
{
    BindClick("hangupBtn", [this] {
        // The sound is chosen before the patrol starts, because the patrol raises the count that
        // CanHangup checks.
        PlayUISound(The<OffLineRewardManager>().CanHangup() ? UISounds::Details : UISounds::Refused);
        The<OffLineRewardManager>().FastHangup();
    });
    BindClick("receiveBtn", UISounds::Details, [this] {
        // Uses the same limit as Receive, which would do nothing below one minute; the button then
        // closes the page.
        if (The<OffLineRewardManager>().GetOffLineTime() >= TimeSpan::Minutes(1))
            The<OffLineRewardManager>().Receive();
        else
            Close();
    });
    BindCloseButton("closeBtn", UISounds::Close);
    BindRedDot(RedDots::QuickPatrol, "hangupBtn.redTag.effect");
    Every(1, [this] {
        if (int(The<OffLineRewardManager>().GetOffLineTime().TotalMinutes()) != m_Minutes) Refresh();
        RefreshTime();
    });
    OnSuccess<DBOffLineRewardHangupEvent>([this](const auto&) { Refresh(); });
    OnSuccess<DBOffLineRewardReceiveEvent>([this](const auto&) {
        At("receiveBtn").IgnoreDoubleTap(); // without a reward, it closes the page
        FlyItems("rewardList");
        Refresh();
    });
}

void OffLineRewardForm::Refresh()
{
    const auto& manager = The<OffLineRewardManager>();
    const VOOffLineRewardInfo info = manager.GetViewData();
    const TimeSpan earningTime = manager.GetOffLineTime();
    const int patrolsToday = manager.GetFastHangupNum();
    m_Minutes = int(earningTime.TotalMinutes());
    // Below one minute the list keeps its old cells, as there is nothing to show.
    if (earningTime >= TimeSpan::Minutes(1)) FillList<PropItem>("rewardList", info.Reward, PopIn(0.4f));
    FillList("rewardTitleList", info.TitleReward, [](Widget& cell, const VOItemInfo& rate) {
        cell.At("icon").SetPicture(rate.Icon);
        cell.At("num").SetText(engine::Text("text_hangup_rate", UIExtension::GetString(float(rate.Num))));
    });
    Root().SetPage("reward", earningTime > TimeSpan::Minutes(1));
    Root().SetPage("rows", info.Reward.size() > 4 ? 2 : 1);
    At("tip").SetValues(int(manager.GetMaxOffLineTime().TotalHours()));
    // The + 1 is the free patrol: with 3 paid ones allowed, the text starts at 4 and reaches 0
    // after the fourth.
    At("hangupNum").SetValues(info.HangupNum - patrolsToday + 1);
    // The order sets the page numbers of the button: 0, 1 and 2.
    enum { Cooling, Free, ForDiamonds };
    At("hangupBtn").SetPage(!manager.CanHangup() ? Cooling : patrolsToday == 0 ? Free : ForDiamonds);
    At("hangupBtn.num").SetText(std::to_string(info.HangupDiam));
    RefreshTime();
}

void OffLineRewardForm::RefreshTime()
{
    const auto& calendar = The<engine::Calendar>();
    At("time").SetText(TextUtility::GetTimeString(The<OffLineRewardManager>().GetOffLineTime(),
                                                  TextUtility::SpanFormat::HoursMinutesSeconds));
    At("hangupBtn.time").SetText(TextUtility::GetRefreshTimeing(calendar.NextRefresh() - calendar.Now()));
}

}
