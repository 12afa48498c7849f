/*
 * Fills three popups from game data: a comparison of task levels, a banner for reached
 * achievements and the content of a reward box. The banner works through a queue: opening the form
 * adds a name, Update waits until the visible page has room for the banner, and the end of the
 * animation removes the name. The box page grants nothing itself, but tells the callback in its
 * data whether the player collects once or double.
 */
#include "game/meta/activities/task_popups.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/data/rows/activities.h"
#include "game/data/tables.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/prop_item.h"
#include "game/ui/advert_button.h"

namespace game {

constexpr UISoundId CloseTaskLevelSound = 120009;

using engine::Text;

// ---- Task level

void TaskLevelDetailsFrom::Bind() { BindCloseButton("window.btnClose", CloseTaskLevelSound); }

// Compares two neighbouring levels: at task level 3 of 5, Info1 shows 3 and Info2 shows 4. At the
// highest level Info2 gets 0, which selects the text for no higher level.
void TaskLevelDetailsFrom::Refresh()
{
    const VOPlayer player = The<PlayerManager>().GetPlayerInfo();
    const int level = player.TaskLevel;
    const bool isMax = level >= GetMaxTaskDailyLevel();
    // Shows a task level in one half of the page. taskLevel 0: shows a text that there is no higher task level.
    const auto show = [this](const char* item, const char* color, int taskLevel) {
        At(item).At("level").SetText(taskLevel ? Format("[color={0}]Lv.{1}[/color]", color, taskLevel) : "");
        // Level 3 reads text_Levelpopup_3. Level 0 reads the fixed key text_Levelpopup_6, which
        // doesn't follow GetMaxTaskDailyLevel.
        At(item).At("details").SetText(Text(Format("text_Levelpopup_{0}", taskLevel ? taskLevel : 6)));
    };
    At("window.TipsTitle.TitleText").SetText(Text("text_Levelpopup_grade", level));
    At("window").SetPage("max", isMax);
    show("window.Info1", "#cecdcd", level);
    show("window.Info2", "#ffb400", isMax ? 0 : level + 1);
    // The lines below look up the row of the next level, so they must not run at the highest one.
    if (isMax) return;
    const int requiredLevel = GetDRTaskDailyByLevel(TaskManager::Daily, level + 1).UnlockPlayerLevel;
    At("window.upgradeTips").SetValues(requiredLevel);
    // The casts keep the fraction: player level 12 of a required 20 gives 0.6, where integers
    // would give 0.
    At("window.playerLevelProgressBar").SetAmount(float(player.PlayerLevel) / float(requiredLevel));
    At("window.value").SetText(Format("{0} / {1}", player.PlayerLevel, requiredLevel));
}

void TaskLevelDetailsFrom::CloseBtn()
{
    PlayUISound(CloseTaskLevelSound);
    Close();
}

// ---- Reached achievements

std::any TaskCompleteTipForm::Sample()
{
    // Without achievements the sample is empty, and OnOpened then closes the form because no name
    // is queued.
    const auto achievements = The<TaskManager>().GetTaskProgressInfoList(TaskManager::Achieve);
    return achievements.empty() ? std::any() : achievements[0];
}

// Can add a name while earlier ones still wait. Daily and weekly tasks are ignored, and the form
// closes at once if that leaves the queue empty.
void TaskCompleteTipForm::OnOpened()
{
    const auto* task = Data<VOTaskProgressInfo>();
    if (task && task->TaskCategory == TaskManager::Achieve) m_PendingNames.push_back(task->TaskName);
    if (m_PendingNames.empty()) return Close();
    At("banner").SetVisible(Root().IsPlaying("play"));
}

// Returns the banner's slot on the page that the player sees; empty: the banner would cover texts there.
static std::optional<int> FindBannerSlot()
{
    const engine::Form* front = nullptr;
    for (const engine::Form* form : The<engine::Forms>().OpenedForms()) {
        // A later match replaces an earlier one, so the last visible page of these two groups in
        // the list decides.
        if (form->IsVisible() && (form->Group() == "Middle" || form->Group() == "Top")) front = form;
    }
    switch (front ? UIFormId(front->Id()) : UIFormId::Undefined) {
    case UIFormId::MenuForm: return 0;
    case UIFormId::BattleForm:
    case UIFormId::BattleMiniGunForm:
    case UIFormId::BattleStoryForm:
    case UIFormId::BossWarningForm: return 1;
    default: return std::nullopt;
    }
}

void TaskCompleteTipForm::Update(float, float realElapsed)
{
    // Seconds before the banner opens on a new page: a reward or another page can open just after a page has closed.
    constexpr float MinSlotSeconds = 0.3f;
    const std::optional<int> slot = FindBannerSlot();
    // The count restarts only when a frame finds no slot. With frames of 0.125 seconds it reaches
    // 0.375 on the third frame, the first value above the minimum.
    m_SlotSeconds = slot ? m_SlotSeconds + realElapsed : 0;
    if (slot) Root().SetPage(*slot);
    if (!slot) Root().Stop("play"); // announces the achievement again later
    // The test for a running animation keeps Announce from restarting the same name in each frame.
    // Once a name is done, the next one starts here without a new wait.
    if (m_SlotSeconds > MinSlotSeconds && !m_PendingNames.empty() && !Root().IsPlaying("play")) Announce();
    At("banner").SetVisible(Root().IsPlaying("play"));
}

// Names that were not announced yet are dropped, so the next opening starts with an empty queue.
void TaskCompleteTipForm::OnClosed() { m_PendingNames.clear(); }

void TaskCompleteTipForm::Announce()
{
    At("banner.content").SetText(m_PendingNames.front());
    // The name leaves the queue only when the animation ends. New names go to the back, so the
    // front is still the announced one at that moment.
    Root().Play("play", [this] {
        m_PendingNames.pop_front();
        if (m_PendingNames.empty()) Close();
    });
}

// ---- Box

std::any TaskBoxTipForm::Sample()
{
    return VOTaskBoxTipViewData{{{ItemIdEnum::Bill, 60}, {ItemIdEnum::ROLE_EXP, 30}}, {}};
}

void TaskBoxTipForm::Bind()
{
    BindClick("window.collect", UISounds::TaskReward, [this] { Collect(false); });
    BindClick("window.doubleCollect", UISounds::TaskReward, [this] {
        // Copied, because the page closes below while the advert may still be running, and the
        // callback is needed after that.
        const auto collect = Need<VOTaskBoxTipViewData>().DoubleCollect;
        WatchAdvert(
            "任务活跃度奖励双倍", [&collect] { return bool(collect); },
            [collect](Outcome outcome) {
                // Other outcomes don't call the callback, so nothing is collected through it.
                if (outcome == Outcome::Done) collect(true);
            },
            {.AcceptsTickets = false});
        Close();
    });
    RefreshOn<AdsLoadedRefreshEvent>();
}

void TaskBoxTipForm::Refresh()
{
    FillList<PropItem>("window.rewardList", Need<VOTaskBoxTipViewData>().ViewData);
    // The option must match the one passed to WatchAdvert in Bind, so that the button shows what a
    // click will do.
    ShowAdvertState(At("window.doubleCollect"), true, {.AcceptsTickets = false});
}

void TaskBoxTipForm::Collect(bool isDouble)
{
    // Copied before Close, which can end the life of the page's data. The callback may be empty,
    // as in Sample; then the page just closes.
    const auto collect = Need<VOTaskBoxTipViewData>().DoubleCollect;
    Close();
    if (collect) collect(isDouble);
}

}
