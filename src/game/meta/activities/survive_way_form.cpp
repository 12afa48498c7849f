/*
 * Shows the current page of tasks with its rewards, and a panel that lists ways to get heroes.
 * SurviveWayForm::Refresh reads the page from SurviveWayManager and fills the items; clicks go
 * back to the manager, and its success event fills the page again. A task item does not know the
 * panel: the form hands it OpenJump, which it calls for the one kind of task that has no single
 * page to go to. The panel chooses its entries from HeroSources at each refresh.
 */
#include "game/meta/activities/survive_way_form.h"

#include "engine/app/texts.h"
#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/heroes.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/heroes/role_events.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/sdk/sdk_component.h"
#include "game/ui/advert_button.h"

namespace game {

using engine::Text;

// ---- A task in the list

void SurviveWayTaskItem::Bind()
{
    // The id is read at the click, so the button acts on the task that Show has set last.
    BindClick("receive", UISounds::Click, [this] { The<SurviveWayManager>().ReceiveTaskReward(m_TaskId); });
    BindClick("go", UISounds::Click, [this] { Jump(); });
}

void SurviveWayTaskItem::Show(const VOSurviveWayTaskInfo& task)
{
    m_TaskId = task.TaskId;
    m_TargetId = task.TargetId;
    m_Kind = task.TaskType;
    Root().SetPage(task.TaskStatus);
    At("tip").SetText(task.TaskTip);
    At("progress").SetText(Format("({0}/{1})", task.CurrentProgress, task.TotalProgress));
    FillList<PropItem>("rewards", task.TaskReward);
}

void SurviveWayTaskItem::Jump()
{
    // Heroes come from several places, so this kind opens the panel. OpenJump has to be set by
    // then; the form does this before it calls Show.
    if (m_Kind == SurviveWayTaskEnum::GetRoleNum)
        OpenJump();
    else
        The<SurviveWayManager>().OpenTaskPage(m_Kind, m_TargetId);
}

// ---- Sources of heroes

namespace {

using HeroId::Julia, HeroId::Lycuris;

// A source of heroes. Only available sources are listed.
struct HeroSource {
    const char* Title;
    // Checked at the click, not when the list is built. A source can therefore be listed while its
    // function is still locked, and a click then shows how to unlock it.
    Function RequiredFunction;
    bool (*IsAvailable)();
    // A plain function pointer is enough, because the lambdas in the table capture nothing. This
    // also lets the table be constexpr.
    void (*Open)();
};
// The panel keeps this order. The first source tests its unlock in IsAvailable as well, so it is
// left out while locked instead of being listed with a tip.
constexpr HeroSource HeroSources[] = {
    {"text_survival_WatchG", Function::DaricGift,
     [] {
         return IsUnlocked(Function::DaricGift) &&
                The<MallManager>().AdVideoExchangeGift.HasGift(AdVideoExchangeGiftModule::DaricGift);
     },
     [] { The<MallManager>().AdVideoExchangeGift.OpenDaricGift(true); }},
    {"text_survival_Gemunlock", Function::Role, [] { return !IsRoleUnLock(Julia); },
     [] {
         The<engine::Forms>().Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{2, Julia, {Julia}});
     }},
    {"text_survival_Signin", Function::Signin, [] { return !IsRoleUnLock(Lycuris); },
     [] { The<engine::Forms>().Open(UIFormId::SigninForm); }},
    {"text_survival_Novice", Function::FirstCharge,
     [] {
         return The<SDKComponent>().GetInpSwitch() &&
                The<MallManager>().FirstGift.HasFirstGift(FirstImpulseModule::Newcomer);
     },
     [] { The<engine::Forms>().Open(UIFormId::FirstImpulseForm); }},
    {"text_survival_advertising", Function::PermanentAdFreeGift,
     [] {
         // Each of the three conditions can hide the source: a player above VIP level 1 does not
         // see it even without having bought the gift.
         return The<SDKComponent>().GetInpSwitch() && !The<PermanentManager>().GetIsBuyGift() &&
                !The<VipManager>().IsVipLevelGreaterThan(1);
     },
     [] { The<PermanentManager>().OpenUiPermanentAdForm(1); }},
};

}

void SurviveJumpPanel::Bind()
{
    BindClick("bg", UISounds::Click, [this] { SetVisible(false); });
}

void SurviveJumpPanel::Refresh()
{
    // Filters a copy, since the table is constant. Availability is asked again at each refresh, so
    // a hero unlocked in the meantime removes its source.
    std::vector<HeroSource> available(std::begin(HeroSources), std::end(HeroSources));
    std::erase_if(available, [](const HeroSource& source) { return !source.IsAvailable(); });
    FillList("panel.list", available, [](Widget& cell, const HeroSource& source) {
        cell.At("jump").SetText(Text(source.Title));
        // Captures the source by value: the handler runs at a later click, when `available` no
        // longer exists.
        cell.At("goto").OnClick([source] {
            const bool isOpen = IsUnlocked(source.RequiredFunction);
            PlayUISound(isOpen ? UISounds::Click : UISounds::Refused);
            if (isOpen)
                source.Open();
            else
                CommonUtility::FlyUIText(GetUnlockTip(source.RequiredFunction));
        });
    });
}

// ---- Page

void SurviveWayForm::Bind()
{
    // Kept for the handlers that Refresh gives to the task items, so it has to be set before one
    // of them is clicked.
    m_JumpPanel = &Panel<SurviveJumpPanel>("jump");
    BindClick("window.receiveBtn", [this] { ReceiveTotalReward(false); });
    BindClick("window.doubleBtn", [this] { ReceiveTotalReward(true); });
    BindClick("window.close", [this] { CloseBtn(); });
    OnSuccess<DBSurviveWayReceiveEvent>([this](const auto&) { Refresh(); });
    // Brings the state of the advert button up to date, which Refresh sets through
    // ShowAdvertState.
    RefreshOn<AdsLoadedRefreshEvent>();
}

void SurviveWayForm::Refresh()
{
    const auto& manager = The<SurviveWayManager>();
    // Asked before anything is filled: if it returns true, the form closes and the widgets keep
    // their old content.
    if (manager.ReceivePageReward()) return Close(); // all pages are completed
    const VOSurviveWayInfo page = manager.GetSurviveWayVOData();
    At("window").SetPage("pageReward", page.IsReceive);
    At("window.page").SetValues(page.PageIndex);
    FillList<PropItem>("window.pageRewards", page.PageReward);
    ShowAdvertState(At("window.doubleBtn"), page.IsReceive);
    FillList("window.tasks", page.Tasks, [&](Widget& cell, const VOSurviveWayTaskInfo& task, int index) {
        cell.SetName("task" + std::to_string(index));
        auto& item = ViewOf<SurviveWayTaskItem>(cell);
        // Captures the form, not the panel, so m_JumpPanel is read at the click.
        item.OpenJump = [this] { m_JumpPanel->Open(); };
        item.Show(task);
    });
}

// Both reward buttons end here and differ only in `video`, which is passed on to the manager. The
// page is read again at the click, and if no reward is due, only the refusal sound plays. The form
// is not refreshed here; that follows from the manager's success event.
void SurviveWayForm::ReceiveTotalReward(bool video)
{
    auto& manager = The<SurviveWayManager>();
    const bool isDue = manager.GetSurviveWayVOData().IsReceive;
    PlayUISound(isDue ? UISounds::Click : UISounds::Refused);
    if (isDue) manager.ReceiveTotalReward(video);
}

// Used for closing by the player. Refresh calls Close directly when all pages are completed, so
// that case plays no click sound.
void SurviveWayForm::CloseBtn()
{
    PlayUISound(UISounds::Click);
    Close();
}

}
