/*
 * Shows the tabs for daily tasks, weekly tasks and achievements, and passes clicks on to
 * TaskManager. The page keeps no task state of its own: Refresh reads the lists again, and the
 * result of a click comes back as an event that triggers the next refresh. After a daily or weekly
 * task reward the points and boxes wait until the items have flown, which m_ArePointsFlying
 * controls. Rows are reused for different tasks, so their handlers read the task that Show stored
 * last.
 */
#include "game/meta/activities/task_from.h"

#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "engine/gui/tweens.h"
#include "engine/motion/tween.h"
#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/red_dots.h"
#include "game/core/text_utility.h"
#include "game/meta/activities/activity_events.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_utility.h"

#include <algorithm>

namespace game {

constexpr UISoundId PointBoxSound = 120001;
constexpr UISoundId TaskLevelSound = 120002;
constexpr UISoundId ShowTaskSound = 120005;
constexpr UISoundId CloseTasksSound = 120006;
constexpr UISoundId DailyTabSound = 120007;
constexpr UISoundId WeekTabSound = 120008;
constexpr UISoundId AchievementTabSound = 120009;
// TaskManager gives the fifth box a goal of 20 * 5 = 100. Both values must change together, or the
// bar no longer fills at the last box.
constexpr float MaxPoints = 100; // points that unlock the last box

using engine::Text;

// ---- A task in the list

void TaskNode::Bind()
{
    // The handlers are bound once and read m_Task at the click, so Show must have filled it by
    // then.
    BindClick("btnGoTo", ShowTaskSound, [this] { The<TaskManager>().JumpUI(m_Task->TaskType); });
    BindClick("btnReceive", UISounds::TaskReward, [this] {
        At("btnReceive").IgnoreDoubleTap(); // another task moves to this row
        The<TaskManager>().ReceiveTaskReward(m_Task->TaskCategory, m_Task->TaskId);
    });
    BindAdvertAppearance("btnVideo", {}, {});
    // The task id is copied: this row may show another task when the advert ends.
    BindClick("btnVideo", UISounds::Click, [this] {
        const auto isDue = [this] { return m_Task->TaskState == RewardState::Ready; };
        WatchAdvert("成就任务奖励X5", isDue, [task = m_Task->TaskId](Outcome outcome) {
            // 5 times the reward.
            if (outcome == Outcome::Done) The<TaskManager>().ReceiveTaskReward(TaskManager::Achieve, task, true);
        });
    });
    // Flies the items from this row: this handler runs before the page sorts its rows again.
    OnSuccess<DBTaskDailyRewardReceiveEvent>([this](const auto& event) {
        // The event reaches the other rows too, so the category and the id pick out the one whose
        // reward was paid.
        if (event.TaskType == m_Task->TaskCategory && event.TaskId == m_Task->TaskId) FlyItems("taskRewardItemList");
    });
}

void TaskNode::Show(const VOTaskProgressInfo& task)
{
    // The row keeps its own copy, because the list it came from ends with TaskFrom::Refresh.
    m_Task = task;
    // The state number serves directly as the page number, so the pages of the row must follow the
    // values of RewardState.
    Root().SetPage(task.TaskState);
    Root().SetPage("isAchievement", task.TaskCategory == TaskManager::Achieve);
    At("title").SetText(task.TaskName);
    // The lower limit of 1 prevents a division by zero for a task without a goal. Progress 3 of 4
    // gives 0.75.
    At("progress").SetAmount(task.TaskCurrentProgress / std::max(task.TaskTotalProgress, 1.f));
    At("value").SetText(Format("{0} / {1}", int(task.TaskCurrentProgress), int(task.TaskTotalProgress)));
    FillList<PropItem>("taskRewardItemList",
                       RewardUtility::VORewardInfoListToVOUIItemInfoList(task.TaskRewardInfoList));
}

// ---- Content of a box

void BoxContents::Bind()
{
    for (const char* button : {"bg", "close"}) BindClick(button, UISounds::Click, [this] { SetVisible(false); });
}

// Fills the list before the panel appears. This method hides the base class method of the same
// name, so the call needs the class name.
void BoxContents::Open(const std::vector<VOItemInfo>& rewards)
{
    FillList<PropItem>("panel.list", rewards);
    PopPanel::Open();
}

// ---- Page

void TaskFrom::Bind()
{
    m_Contents = &Panel<BoxContents>("boxContents");
    // The order of the tabs must match TaskManager::Kind, because TaskType() is the selected index
    // plus 1.
    BindTabs("window.taskSwitchItem",
             {{"daily", DailyTabSound}, {"week", WeekTabSound}, {"achievement", AchievementTabSound}}, [this](int) {
                 At("window.list").SetScrollPosition(0);
                 // The new tab must show its own points at once and not wait for an animation that
                 // belongs to the previous tab.
                 m_ArePointsFlying = false;
                 Invalidate();
             });
    BindRedDot(RedDots::DailyTasks, "window.taskSwitchItem.daily.redTag.effect");
    BindRedDot(RedDots::WeeklyTasks, "window.taskSwitchItem.week.redTag.effect");
    BindRedDot(RedDots::Achievements, "window.taskSwitchItem.achievement.redTag.effect");
    BindClick("btnReturn", [this] { CloseBtn(); });
    BindClick("window.btnTaskLevel", TaskLevelSound,
              [] { The<engine::Forms>().Open(UIFormId::TaskLevelDetailsFrom); });
    const auto refresh = [this](const auto&) { Refresh(); };
    // Updates the points on the page only after the animation of the flying reward.
    OnSuccessOrTip<DBTaskDailyRewardReceiveEvent>([this](const auto&) {
        // Set before the refresh, which would otherwise show the new points immediately.
        // ShowPoints clears it after 0.9 seconds.
        m_ArePointsFlying = true;
        m_Scope.After(
            0.9f, [this] { ShowPoints(); }, engine::Time::Real);
        Invalidate();
    });
    // Achievements and boxes fly no items from a row, so the page refreshes without a delay.
    OnSuccessOrTip<DBTaskAchieveRewardReceiveEvent>(refresh);
    OnSuccessOrTip<DBTaskActivityRewardReceiveEvent>(refresh);
}

void TaskFrom::OnOpened()
{
    // The form may have been closed during the animation. A flag left set would keep Refresh from
    // showing the points.
    m_ArePointsFlying = false;
    // Tabs count from 0, TaskManager::Kind from 1.
    SelectTab("window.taskSwitchItem", The<TaskManager>().GetShowTask() - 1);
}

void TaskFrom::Refresh()
{
    const auto& manager = The<TaskManager>();
    At("window").SetPage(TaskType() == TaskManager::Achieve);
    At("window.btnTaskLevel.level").SetText("Lv." + std::to_string(The<PlayerManager>().GetPlayerInfo().TaskLevel));
    FillList<TaskNode>("window.list", manager.GetTaskProgressInfoList(TaskType()), SlideIn(0.1f));
    if (!m_ArePointsFlying) ShowPoints();
}

void TaskFrom::ShowPoints()
{
    m_ArePointsFlying = false;
    // Achievements give no points and have no boxes.
    if (TaskType() == TaskManager::Achieve) return;
    const auto& manager = The<TaskManager>();
    const auto boxes = manager.GetTaskActivityProcessInfoList(TaskType());
    const int points = manager.GetCurrentTaskActivity(TaskType());
    At("window.activity").SetText(std::to_string(points));
    // The bar stops at full while the text shows the real number: 60 points fill 0.6, and 130
    // points fill 1.
    engine::AmountTo(m_Scope, At("window.activityProgressBar"), std::min(float(points) / MaxPoints, 1.f), 0.5f);
    FillList("window.boxes", boxes, [this](Widget& cell, const VOTaskActivityProcess& box) {
        cell.SetPage(box.State);
        cell.At("value").SetText(std::to_string(box.Progress));
        // The box is captured by value, since the list ends with this method while the click comes
        // later. A box already taken only plays the sound.
        cell.OnClick([this, box] {
            PlayUISound(PointBoxSound);
            if (box.State == RewardState::Ready) The<TaskManager>().ReceiveTaskActivityReward(TaskType(), box.Index);
            if (box.State == RewardState::NotReached) m_Contents->Open(box.RewardItemInfoList);
        });
    });
}

void TaskFrom::Update(float, float)
{
    const auto& calendar = The<engine::Calendar>();
    // Only the weekly tab has its own time. The other tabs count down to the next daily refresh.
    const TimeSpan remaining = TaskType() == TaskManager::Week ? The<TaskManager>().GetWeekRefresh()
                                                               : calendar.NextRefresh() - calendar.Now();
    const std::string time = TextUtility::GetRefreshTimeing(remaining);
    // Sets the text only when the shown time changes, and stores the new time in the same step.
    if (time != m_RemainingTime)
        At("window.refreshTime").SetText(Text("text_Taskpopup_time", m_RemainingTime = time));
}

void TaskFrom::CloseBtn()
{
    PlayUISound(CloseTasksSound);
    Close();
}

}
