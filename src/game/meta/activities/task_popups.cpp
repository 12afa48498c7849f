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

void TaskLevelDetailsFrom::Bind() { CloseBy("window.btnClose", CloseTaskLevelSound); }

void TaskLevelDetailsFrom::Refresh()
{
    const VOPlayer player = The<PlayerManager>().GetPlayerInfo();
    const int level = player.TaskLevel;
    const bool isMax = level >= GetMaxTaskDailyLevel();
    // Shows a task level in one half of the page. taskLevel 0: shows a text that there is no higher task level.
    const auto show = [this](const char* item, const char* colour, int taskLevel) {
        At(item).At("level").SetText(taskLevel ? Format("[color={0}]Lv.{1}[/color]", colour, taskLevel) : "");
        At(item).At("details").SetText(Text(Format("text_Levelpopup_{0}", taskLevel ? taskLevel : 6)));
    };
    At("window.TipsTitle.TitleText").SetText(Text("text_Levelpopup_grade", level));
    At("window").SetPage("max", isMax);
    show("window.Info1", "#cecdcd", level);
    show("window.Info2", "#ffb400", isMax ? 0 : level + 1);
    if (isMax) return;
    const int wanted = GetDRTaskDailyByLevel(TaskManager::Daily, level + 1).UnlockPlayerLevel;
    At("window.upgradeTips").SetValues(wanted);
    At("window.playerLevelProgressBar").SetAmount(float(player.PlayerLevel) / float(wanted));
    At("window.value").SetText(Format("{0} / {1}", player.PlayerLevel, wanted));
}

void TaskLevelDetailsFrom::CloseBtn()
{
    PlayUISound(CloseTaskLevelSound);
    Close();
}

// ---- Reached achievements

std::any TaskCompleteTipForm::Sample()
{
    const auto achievements = The<TaskManager>().GetTaskProgressInfoList(TaskManager::Achieve);
    return achievements.empty() ? std::any() : achievements[0];
}

void TaskCompleteTipForm::OnOpened()
{
    const auto* task = Data<VOTaskProgressInfo>();
    if (task && task->TaskCategory == TaskManager::Achieve) m_Waiting.push_back(task->TaskName);
    if (m_Waiting.empty()) return Close();
    At("banner").SetVisible(Root().IsPlaying("play"));
}

// Returns the banner's slot on the page that the player sees; empty: the banner would cover texts there.
static std::optional<int> FindPlace()
{
    const engine::Form* front = nullptr;
    for (const engine::Form* form : The<engine::Forms>().Opened()) {
        if (form->IsVisible() && (form->Group() == "Middle" || form->Group() == "Top")) front = form;
    }
    switch (front ? UIFormId(front->Id()) : UIFormId::Undefined) {
    case UIFormId::MenuForm: return 0;
    case UIFormId::BattleForm:
    case UIFormId::BattleMiniGunForm:
    case UIFormId::BattleStoryForm:
    case UIFormId::BossWarningForm: return 1;
    case UIFormId::FinishForm: return 2;
    default: return std::nullopt;
    }
}

void TaskCompleteTipForm::Update(float, float realElapsed)
{
    // Seconds before the banner opens on a new page: a reward or another page can open just after a page has closed.
    constexpr float Settled = 0.3f;
    const std::optional<int> place = FindPlace();
    m_FreeTime = place ? m_FreeTime + realElapsed : 0;
    if (place) Root().SetPage(*place);
    if (!place) Root().Stop("play"); // announces the achievement again later
    if (m_FreeTime > Settled && !m_Waiting.empty() && !Root().IsPlaying("play")) Announce();
    At("banner").SetVisible(Root().IsPlaying("play"));
}

void TaskCompleteTipForm::OnClosed() { m_Waiting.clear(); }

void TaskCompleteTipForm::Announce()
{
    At("banner.content").SetText(m_Waiting.front());
    Root().Play("play", [this] {
        m_Waiting.pop_front();
        if (m_Waiting.empty()) Close();
    });
}

// ---- Box

std::any TaskBoxTipForm::Sample()
{
    return VOTaskBoxTipViewData{{{ItemIdEnum::Bill, 60}, {ItemIdEnum::ROLE_EXP, 30}}, {}};
}

void TaskBoxTipForm::Bind()
{
    Click("window.collect", UISounds::TaskReward, [this] { Collect(false); });
    Click("window.doubleCollect", UISounds::TaskReward, [this] {
        const auto collect = Need<VOTaskBoxTipViewData>().DoubleCollect;
        WatchAdvert(
            "任务活跃度奖励双倍", [&collect] { return bool(collect); },
            [collect](Outcome outcome) {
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
    ShowAdvertState(At("window.doubleCollect"), true, {.AcceptsTickets = false});
}

void TaskBoxTipForm::Collect(bool isDouble)
{
    const auto collect = Need<VOTaskBoxTipViewData>().DoubleCollect;
    Close();
    if (collect) collect(isDouble);
}

}
