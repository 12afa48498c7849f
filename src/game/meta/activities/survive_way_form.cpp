#include "game/meta/activities/survive_way_form.h"

#include "engine/app/texts.h"
#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/heroes.h"
#include "game/core/form_ids.h"
#include "game/core/questions.h"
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
    Click("receive", UISounds::Click, [this] { The<SurviveWayManager>().ReceiveTaskReward(m_TaskId); });
    Click("go", UISounds::Click, [this] { Jump(); });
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
    if (m_Kind == SurviveWayTaskEnum::GetRoleNum)
        OpenJump();
    else
        The<SurviveWayManager>().Jump(m_Kind, m_TargetId);
}

// ---- Sources of heroes

namespace {

using HeroId::Julia, HeroId::Lycuris;

// A source of heroes. Only available sources are listed.
struct Channel {
    const char* Title;
    Function Needs;
    bool (*IsLeft)();
    void (*Open)();
};
constexpr Channel Channels[] = {
    {"text_survival_WatchG", Function::DaricGift,
     [] {
         return Unlocked(Function::DaricGift) &&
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
         return The<SDKComponent>().GetInpSwitch() && !The<PermanentManager>().GetIsBuyGift() &&
                !The<VipManager>().IsVipLevelGreaterThan(1);
     },
     [] { The<PermanentManager>().OpenUiPermanentAdForm(1); }},
};

}

void SurviveJumpPanel::Bind()
{
    Click("bg", UISounds::Click, [this] { SetVisible(false); });
}

void SurviveJumpPanel::Refresh()
{
    std::vector<Channel> left(std::begin(Channels), std::end(Channels));
    std::erase_if(left, [](const Channel& channel) { return !channel.IsLeft(); });
    FillList("panel.list", left, [](Widget& cell, const Channel& channel) {
        cell.At("jump").SetText(Text(channel.Title));
        cell.At("goto").OnClick([channel] {
            const bool isOpen = Unlocked(channel.Needs);
            PlayUISound(isOpen ? UISounds::Click : UISounds::Refused);
            if (isOpen)
                channel.Open();
            else
                CommonUtility::FlyUIText(GetUnlockTip(channel.Needs));
        });
    });
}

// ---- Page

void SurviveWayForm::Bind()
{
    m_JumpPanel = &Panel<SurviveJumpPanel>("jump");
    Click("window.receiveBtn", [this] { ReceiveTotalReward(false); });
    Click("window.doubleBtn", [this] { ReceiveTotalReward(true); });
    Click("window.close", [this] { CloseBtn(); });
    OnSuccess<DBSurviveWayReceiveEvent>([this](const auto&) { Refresh(); });
    RefreshOn<AdsLoadedRefreshEvent>();
}

void SurviveWayForm::Refresh()
{
    const auto& manager = The<SurviveWayManager>();
    if (manager.ReceivePageReward()) return Close(); // all pages are completed
    const VOSurviveWayInfo page = manager.GetSurviveWayVOData();
    At("window").SetPage("pageReward", page.IsReceive);
    At("window.page").SetValues(page.PageIndex);
    FillList<PropItem>("window.pageRewards", page.PageReward);
    ShowAdvertState(At("window.doubleBtn"), page.IsReceive);
    FillList("window.tasks", page.Tasks, [&](Widget& cell, const VOSurviveWayTaskInfo& task, int index) {
        cell.SetName("task" + std::to_string(index));
        auto& item = As<SurviveWayTaskItem>(cell);
        item.OpenJump = [this] { m_JumpPanel->Open(); };
        item.Show(task);
    });
}

void SurviveWayForm::ReceiveTotalReward(bool video)
{
    auto& manager = The<SurviveWayManager>();
    const bool isDue = manager.GetSurviveWayVOData().IsReceive;
    PlayUISound(isDue ? UISounds::Click : UISounds::Refused);
    if (isDue) manager.ReceiveTotalReward(video);
}

void SurviveWayForm::CloseBtn()
{
    PlayUISound(UISounds::Click);
    Close();
}

}
