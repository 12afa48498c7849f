/*
 * Keeps the saved page of beginner's tasks, advances its tasks and pays their rewards. Progress
 * comes from player actions, from purchases and from totals that ReachedValue can read; it is
 * written straight into Page(), and ReportProgress then saves it and informs the lobby and the
 * open form. Whether a reward is ready is not stored but derived by StatusOf from the progress and
 * the Receive flag. When the last task reward of a page is taken, the page reward falls due, and
 * granting it opens the next page. OnLoaded has to fit the saved page to the tables before the
 * rest can look up its rows.
 */
#include "game/meta/activities/survive_way_manager.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "game/core/adverts.h"
#include "game/core/common_utility.h"
#include "game/core/db_modules.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/activities.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/lobby/lobby_entry.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/mall_events.h"
#include "game/meta/mall/mall_manager.h"
#include "game/save/known_rows.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

using engine::Text;

// ---- Views

static int StatusOf(const DBSurviveWayTaskInfo& task)
{
    // Tested first, because a collected task keeps its full progress and would otherwise count as
    // ready again.
    if (task.Receive) return RewardState::Taken;
    return task.CurrentProgress >= task.TotalProgress ? RewardState::Ready : RewardState::NotReached;
}

// Builds the task's text from its type and goal. TargetType picks the prefix of a second text that
// names the target: type 1 with target 12 gives the key "text_name_role_12". Type 0 has no target
// and leaves before the array is used, so the empty first name only keeps the indexes aligned.
static std::string TipOf(const DBSurviveWayTaskInfo& task)
{
    const std::string key = "text_survival_" + std::to_string(int(task.TaskType));
    static constexpr const char* names[] = {"", "text_name_role_", "text_Atlas_", "text_relics_"};
    const int kind = GetDRSurviveWayTask(task.TaskId).TargetType;
    if (kind == 0) return Text(key, task.TotalProgress);
    // Keeps the index within the four names. A type from outside gives an empty text.
    if (kind < 0 || kind > 3) return "";
    return Text(key, task.TotalProgress, Text(names[kind] + std::to_string(task.TaskTargetId)));
}

// Makes a copy for display: the text, status and rewards are worked out here, and changes to the
// copy do not reach the save.
VOSurviveWayTaskInfo::VOSurviveWayTaskInfo(const DBSurviveWayTaskInfo& saved)
    : TaskId(saved.TaskId), TaskType(saved.TaskType), TargetId(saved.TaskTargetId), TaskTip(TipOf(saved)),
      CurrentProgress(saved.CurrentProgress), TotalProgress(saved.TotalProgress), TaskStatus(StatusOf(saved))
{
    const DRSurviveWayTask& row = GetDRSurviveWayTask(TaskId);
    TaskReward = RewardUtility::ParseRewardCells(row, row.SurvivalTaskreward);
}

VOSurviveWayInfo::VOSurviveWayInfo(const DBSurviveWayInfo& saved) : PageId(saved.PageId)
{
    const DRSurviveWayPage& row = GetDRSurviveWayPage(PageId);
    PageIndex = row.Survivalchapter;
    PageReward = RewardUtility::ParseRewardCells(row, row.Survivalreward);
    for (const DBSurviveWayTaskInfo& task : saved.Task) Tasks.emplace_back(task);
    // Sort order of the tasks: rewards ready to collect, goals not reached, rewards already collected.
    const auto rank = [](const VOSurviveWayTaskInfo& task) {
        // Only the ready state needs a special rank. The other two sort by their own RewardState
        // values, so NotReached must stay smaller than Taken.
        return task.TaskStatus == RewardState::Ready ? -1 : task.TaskStatus;
    };
    // The sort is stable, so tasks with the same status keep the order in which the page lists
    // them and rows do not swap places on a refresh.
    std::stable_sort(Tasks.begin(), Tasks.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    // This is also true for a page without tasks. Whoever pays the page reward must therefore
    // check ReceivePageReward as well, as ReceiveTotalReward does.
    IsReceive = std::all_of(Tasks.begin(), Tasks.end(),
                            [](const auto& task) { return task.TaskStatus == RewardState::Taken; });
}

// ---- Pages

namespace {
using Kind = SurviveWayTaskEnum;
// The action that advances a kind of task.
struct TaskAction {
    Kind Task;
    TaskEnum Action;
};
// Connects kinds of tasks with the player actions that add to them. Kinds that are not listed
// advance by the purchase event in Subscribe or through ReachedValue.
constexpr TaskAction TaskActions[] = {
    {Kind::HangupShopGoods, TaskEnum::ShopHangupExchange},
    {Kind::CharactersStarUp, TaskEnum::RoleStarUp},
    {Kind::DifficultPass, TaskEnum::DifficultModePassCount},
    {Kind::GetRelicNumber, TaskEnum::GetRelicNumber},
    {Kind::RoleGetRelicNumber_C, TaskEnum::RoleGetRelicNumber_C},
    {Kind::RoleGetRelicNumber_B, TaskEnum::RoleGetRelicNumber_B},
    {Kind::RoleGetRelicNumber_A, TaskEnum::RoleGetRelicNumber_A},
    {Kind::RoleGetRelicNumber_S, TaskEnum::RoleGetRelicNumber_S},
    {Kind::RoleGetRelicNumber_SS, TaskEnum::RoleGetRelicNumber_SS},
    {Kind::RelicBoxOpenNumber, TaskEnum::RelicBoxOpenNumber},
};
}

SurviveWayManager::SurviveWayManager() : SavedFeature(Constant::DBModule::SurviveWay) {}

// Fits the saved page to the tables of this release. A page newer than the tables is set aside, a
// known page is built anew and gets its saved progress back, and a new player or a removed page
// continues with the next higher id. Pages must be sorted by id, since the last one is taken as
// the highest.
void SurviveWayManager::OnLoaded()
{
    const auto pages = GetAllDRSurviveWayPage();
    if (pages.empty()) return;
    // Loading can happen more than once. Without the reset, AddUnknown would write the newer page
    // of an earlier save into this one.
    m_NewerPage.reset();
    if (Page().PageId > pages.back()->Id) { // the player has completed all pages of this release
        m_NewerPage = Page();
        // The last known page, marked as completed and without tasks, hides the lobby button while
        // m_NewerPage keeps the real state for AddUnknown.
        Page() = {.PageId = pages.back()->Id, .ReceivePageReward = true};
        return;
    }
    const int page = Page().PageId;
    const DRSurviveWayPage* row = page ? FindRowOrLog<DRSurviveWayPage>("beginner task page", page) : nullptr;
    // This must be a copy: BeginPage overwrites Page(), and the saved progress is still needed
    // afterwards.
    const DBSurviveWayInfo saved = Page();
    // If an update has removed the page, the next one opens: the rewards of earlier pages are already paid.
    const auto isLater = [page](const DRSurviveWayPage* other) { return other->Id > page; };
    // The search finds a page: ids above the last one have returned earlier, and the last id
    // itself has a row. A new player has page 0 and so gets the first page with a higher id.
    BeginPage(row ? *row : **std::find_if(pages.begin(), pages.end(), isLater));
    if (row) { // an update may have replaced tasks of the page: the others keep their progress
        auto& tasks = Page().Task;
        Page().ReceivePageReward = saved.ReceivePageReward;
        // If the page was already paid, tasks that an update has added count as collected and
        // offer no reward. Otherwise they start open.
        for (DBSurviveWayTaskInfo& task : tasks) task.Receive = saved.ReceivePageReward;
        // A task that still exists takes over its whole saved record, including its goal, so a
        // goal changed in the table does not affect it. The others move to m_RemovedTasks, which
        // BeginPage has just emptied.
        for (const DBSurviveWayTaskInfo& old : saved.Task) {
            const auto task =
                std::find_if(tasks.begin(), tasks.end(), [&](const auto& one) { return one.TaskId == old.TaskId; });
            if (task == tasks.end())
                m_RemovedTasks.push_back(old);
            else
                *task = old;
        }
    }
    if (ReceivePageReward()) OpenNextPage(); // all pages were completed: an update of the game may have added one
}

void SurviveWayManager::AddUnknown(SurviveWaySave& saved) const
{
    auto& tasks = saved.SurviveWayInfo.Task;
    tasks.insert(tasks.end(), m_RemovedTasks.begin(), m_RemovedTasks.end());
    // Comes last because it replaces the whole page, including the tasks inserted above.
    if (m_NewerPage) saved.SurviveWayInfo = *m_NewerPage;
}

void SurviveWayManager::Subscribe()
{
    The<LobbyEntries>().Add({.Slot = LobbySlot::BesideStart,
                             .Order = 1,
                             .Form = UIFormId::SurviveWayForm,
                             .RequiredFunction = Function::SurviveWay,
                             .NeedsStore = true,
                             .Picture = "main_Icon_qiusheng",
                             .Title = [this] { return GetButtonTitle(); },
                             .Progress = [this] { return GetProgress(); },
                             .RedDot = RedDots::SurviveWay,
                             .CanShow = [this] { return !Page().Task.empty() && !ReceivePageReward(); },
                             .OnClick = [this] { OpenSurviveWay(); }});
    // Saves only at the start, not after each load, because a cloud save can still be loading then.
    if (UpdateReachedValues()) SaveSoon();
    // Handles a batch of actions with one report at the end. The operator |= always evaluates its
    // right side, so later actions still count after a first change; a short-circuiting || would
    // drop them.
    ListenForActions(m_Scope, [this](const PlayerActions& actions) {
        bool isChanged = false;
        for (const PlayerAction& action : actions) {
            for (const TaskAction& taskAction : TaskActions)
                isChanged |= taskAction.Action == action.Kind &&
                             AddProgress(taskAction.Task, int(action.Value), action.Target);
        }
        isChanged |= UpdateReachedValues();
        if (isChanged) ReportProgress();
    });
    // Two kinds of tasks require buying certain goods.
    m_Scope.On<DBCommodityBuyEvent>([this](const DBCommodityBuyEvent& event) {
        if (event.ResponseResult != DBResponseResultEnum::SUCCESS) return;
        const int goods = event.CommodityInfo.Id;
        const bool isDiamonds = goods == VideoGiftModule::FreeDiamonds,
                   isSurprise = goods == ExchangeGiftModule::SurpriseGoods;
        // A purchase counts as 1. Target 0 matches only tasks that name no target.
        if ((isDiamonds && AddProgress(Kind::AdVideoDiamond, 1, 0)) ||
            (isSurprise && AddProgress(Kind::SurpriseProp, 1, 0)))
            ReportProgress();
    });
    // While the function is locked, a ready reward shows no red dot.
    The<RedTags>().Check(RedDots::SurviveWayTaskDone,
                         [this] { return IsUnlocked(Function::SurviveWay) && HasRedTag(); });
}

// Replaces the page with unstarted tasks whose type, target and goal are copied from the tables.
// Totals the player has already reached are not considered here; GrantPageReward calls
// UpdateReachedValues for that.
void SurviveWayManager::BeginPage(const DRSurviveWayPage& page)
{
    Page() = {page.Id, false, {}};
    m_RemovedTasks.clear();
    for (const int id : page.Survivaltask) {
        const DRSurviveWayTask& row = GetDRSurviveWayTask(id);
        Page().Task.push_back({id, row.SurvivalTasktype, row.SurvivalTaskRoleId, false, 0, row.SurvivalTaskValues});
    }
}

// Moves to the page after the current one. With pages 1, 2 and 3, page 2 leads to page 3, while
// page 3 stays and is only marked as completed. A page id that is not in the table leads to the
// first page.
void SurviveWayManager::OpenNextPage()
{
    const auto pages = GetAllDRSurviveWayPage();
    const auto now =
        std::find_if(pages.begin(), pages.end(), [this](const auto* page) { return page->Id == Page().PageId; });
    const auto next = now == pages.end() ? pages.begin() : now + 1;
    if (next == pages.end()) {
        Page().ReceivePageReward = true;
        return;
    }
    BeginPage(**next);
}

// ---- Progress

bool SurviveWayManager::AddProgress(Kind type, int value, int target)
{
    auto& tasks = Page().Task;
    // Only the first matching task that is not yet collected gets the progress, even if the page
    // has several of the kind. A task with target 0 accepts every target.
    const auto task = std::find_if(tasks.begin(), tasks.end(), [&](const DBSurviveWayTaskInfo& one) {
        return one.TaskType == type && !one.Receive && (one.TaskTargetId == 0 || one.TaskTargetId == target);
    });
    if (task == tasks.end()) return false;
    // Stops at the goal: 8 of 10 plus 5 gives 10, not 13.
    task->CurrentProgress = std::min(task->CurrentProgress + value, task->TotalProgress);
    return true;
}

// Copies totals that are known elsewhere into the tasks. Kinds for which ReachedValue gives
// nothing are left to AddProgress, and collected tasks are not looked up.
bool SurviveWayManager::UpdateReachedValues()
{
    bool isChanged = false;
    for (DBSurviveWayTaskInfo& task : Page().Task) {
        const auto reached = task.Receive ? std::nullopt : ReachedValue(task.TaskType, task.TaskTargetId);
        if (!reached) continue;
        const int progress = std::min(*reached, task.TotalProgress);
        // Compared before the assignment below, after which a rise could no longer be seen. With a
        // goal of 20 and progress 12, a total of 30 gives 20 and counts as a change, while a total
        // of 8 leaves 12.
        isChanged |= progress > task.CurrentProgress;
        // Progress is never lowered, so that the reward for a reached goal remains.
        task.CurrentProgress = std::max(progress, task.CurrentProgress);
    }
    return isChanged;
}

void SurviveWayManager::ReportProgress()
{
    The<RedTags>().RefreshRedTag();
    SaveSoon();
    Fire(DBSurviveWayRefreshEvent{});
}

// ---- Rewards

void SurviveWayManager::ReceiveTaskReward(int taskId)
{
    for (DBSurviveWayTaskInfo& task : Page().Task) {
        // An unknown id or a reward that is not ready ends without effect, so a second tap pays
        // nothing.
        if (task.TaskId != taskId || StatusOf(task) != RewardState::Ready) continue;
        // Opened before the grant and held to the end of the method, so that the items and the
        // Receive mark belong to one transaction.
        const DBService::Transaction transaction;
        auto data = RewardUtility::Grant(VOSurviveWayTaskInfo(task).TaskReward, "求生之路任务奖励");
        task.Receive = true;
        Save();
        // The popup needs the data before the event below moves it away.
        ShowGetReward(data);
        return Fire(DBSurviveWayReceiveEvent{{}, std::move(data)});
    }
}

void SurviveWayManager::ReceiveTotalReward(bool video)
{
    // Remembers the page of the click. It is checked again after the advert, so that an advert
    // ending late cannot pay for the page that has opened since.
    const auto isDue = [this, page = Page().PageId] {
        return Page().PageId == page && !ReceivePageReward() && GetSurviveWayVOData().IsReceive;
    };
    if (!video && isDue()) GrantPageReward(1);
    if (!video) return;
    WatchAdvert("求生之路篇章奖励", isDue, [this, isDue](Outcome outcome) {
        if (outcome == Outcome::Done && isDue()) GrantPageReward(5);
    });
}

void SurviveWayManager::GrantPageReward(int times)
{
    // The rewards are copied from the current page and must be read before OpenNextPage replaces
    // it.
    std::vector<VOUIItemInfo> rewards = GetSurviveWayVOData().PageReward;
    for (VOUIItemInfo& reward : rewards) {
        if (times == 1) break;
        // With times 5, a reward of 20 becomes 100. A single reward keeps its number and its mark.
        reward.SetNumber(times * reward.Number);
        reward.PropSituation = PropSituation::Added;
    }
    const DBService::Transaction transaction;
    auto data = RewardUtility::Grant(std::move(rewards), "求生之路篇章奖励");
    OpenNextPage();
    // The new tasks start at 0. Totals the player has already reached must count before the save.
    UpdateReachedValues();
    Save();
    ShowGetReward(data);
    Fire(DBSurviveWayReceiveEvent{{}, std::move(data)});
}

// ---- Lobby button

bool SurviveWayManager::HasRedTag() const
{
    const auto& tasks = Page().Task;
    return std::any_of(tasks.begin(), tasks.end(),
                       [](const auto& task) { return StatusOf(task) == RewardState::Ready; });
}

float SurviveWayManager::GetProgress() const
{
    const auto& tasks = Page().Task;
    const auto taken = std::count_if(tasks.begin(), tasks.end(), [](const auto& task) { return task.Receive; });
    // The check for an empty page avoids a division by zero. With 2 of 5 rewards taken the result
    // is 0.4.
    return tasks.empty() ? 0 : float(taken) / float(tasks.size());
}

std::string SurviveWayManager::GetButtonTitle() const
{
    if (Page().Task.empty()) return "";
    // The list is sorted, so its first task is one with a waiting reward if there is one,
    // otherwise an unfinished one. A waiting reward therefore gets the "completed" text.
    const VOSurviveWayTaskInfo task = GetSurviveWayVOData().Tasks.front();
    if (task.CurrentProgress < task.TotalProgress)
        return task.TaskTip + Format("[color=#da4a4a] ({0}/{1})[/color]", task.CurrentProgress, task.TotalProgress);
    return task.TaskTip + "[color=#3C7154] (" + Text("text_survival_completed") + ")[/color]";
}

void SurviveWayManager::OpenSurviveWay() const
{
    if (!ReceivePageReward()) The<engine::Forms>().Open(UIFormId::SurviveWayForm);
}

namespace {
struct SurviveTaskPage {
    Kind First, Last;
    game::Jump To;
    static const SurviveTaskPage All[];
};
// Both ends of a range are included, and the ranges follow the order of SurviveWayTaskEnum. A kind
// inserted between two ends joins that range.
const SurviveTaskPage SurviveTaskPage::All[] = {
    {Kind::AdVideoDiamond, Kind::AdVideoDiamond, game::Jump::VideoShop},
    {Kind::SurpriseProp, Kind::SurpriseProp, game::Jump::HeroShop},
    {Kind::HangupShopGoods, Kind::HangupShopGoods, game::Jump::TrialLandShop},
    {Kind::ArriveLvlForty, Kind::CharactersStarUp, game::Jump::Roles},
    {Kind::DifficultPass, Kind::DifficultPass, game::Jump::HardMap},
    {Kind::TrialWayChallengeCount, Kind::TrialWayPassCount, game::Jump::TrialLand},
    {Kind::SkillChipCount, Kind::SkillChipCount, game::Jump::Roles},
    {Kind::GetRelicNumber, Kind::RelicBoxOpenNumber, game::Jump::Relics},
};
}

bool SurviveWayManager::OpenTaskPage(Kind type, int targetId) const
{
    // Handled apart from the table, because it opens the cultivation page for one particular hero,
    // targetId, and so has to check the lock itself.
    if (type == Kind::SpecificRoleLevel) {
        if (!IsUnlocked(Function::Role)) {
            CommonUtility::FlyUIText(GetUnlockTip(Function::Role));
            return false;
        }
        The<engine::Forms>().Open(UIFormId::RoleEquipCultivateForm,
                                  RoleEquipCultivateFormData{0, targetId, {targetId}});
        return true;
    }
    for (const SurviveTaskPage& taskPage : SurviveTaskPage::All) {
        if (type >= taskPage.First && type <= taskPage.Last) return GoTo(taskPage.To, {UIFormId::SurviveWayForm});
    }
    return false; // tasks that require more heroes open no page: SurviveWayForm itself shows how to get heroes
}

}
