/*
 * Runs the shop page: tabs choose one of five panels, and events from the shop and the item store
 * keep panels and money amounts current. Bind collects the panels and subscribes, and OnOpened
 * picks the first tab. Purchases and renewed goods both end in OnGiftRefreshEvent, which updates
 * the amounts and passes the kind of goods to every panel.
 */
#include "game/meta/mall/mall_form.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/red_dots.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/mall_target.h"
#include "game/ui/number_text.h"

namespace game {

namespace {
// Index of the tower shop's tab, also the upper limit for the tab chosen in OnOpened.
constexpr int Trial = 4;
bool IsTowerShopOpen() { return The<FunctionUnlockManager>().IsUnlocked(Function::TrialLandShop); }
}

void MallForm::Bind()
{
    m_Roles = &Panel<RoleShopPanel>("rolePanel");
    m_Trial = &Panel<TrialLandShopPanel>("trialLandShop");
    // The position in this list must match the tab's number.
    m_Panels = {m_Roles, &Panel<BoxGiftPanel>("boxGiftPanel"), &Panel<VideoGiftPanel>("videoGiftPanel"),
                &Panel<DiamondMallPanel>("diamondPanel"), m_Trial};
    BindTabs("bottom", {"btn0", "btn1", "btn2", "btn3", "btn4"}, [this](int tab) {
        // A locked tower shop leaves the page as it was. The tab bar has already moved to the
        // tapped tab, so it is set back to the page still open.
        if (tab != Trial || IsTowerShopOpen()) return Root().SetPage("panel", tab);
        CommonUtility::FlyUIText(GetUnlockTip(Function::TrialLandShop));
        SelectTab("bottom", Root().PageIndex("panel"));
    });
    BindRedDot(RedDots::ShopAdverts, "bottom.btn2.redTag.effect");
    BindRedDot(RedDots::ShopChests, "bottom.btn1.redTag.effect");

    On<DBCommodityBuyEvent>([this](const DBCommodityBuyEvent& event) {
        // A refused purchase arrives as the same event. It changed no goods, so showing its
        // message is enough.
        if (event.ResponseResult != DBResponseResultEnum::SUCCESS) return CommonUtility::FlyUIText(event.Message);
        OnGiftRefreshEvent(event.CommodityInfo.Type);
    });
    On<DBMallGiftRefreshEvent>([this](const DBMallGiftRefreshEvent& event) { OnGiftRefreshEvent(event.GiftType); });
    OnSuccess<DBExchangeGiftRefreshEvent>([this](const DBExchangeGiftRefreshEvent& event) {
        // The role shop needs to know which of its panels was restocked; the tower shop needs only
        // the shop type.
        m_Roles->OnRefreshBtnEvent(event.ShopType, event.PanelType);
        m_Trial->OnRefreshBtnEvent(event.ShopType);
        Refresh();
    });
    On<DBItemUpdateEvent>([this](const DBItemUpdateEvent& event) {
        Invalidate();
        // Only spent bills play the motion; other updates just refresh the amounts.
        if (event.Statu != DBItemUpdateEvent::Used || event.ItemId != int(ItemIdEnum::Bill)) return;
        // Shows how much was paid, because a rounded amount such as "12K" hides small changes.
        At("top.spent").SetText(Format("−{0}", event.ItemNum));
        At("top").Play("spend");
    });
}

void MallForm::OnOpened()
{
    At("bottom.btn4").SetPage("lock", IsTowerShopOpen() ? 0 : 2);
    // Reading the target also resets it to 0, so a request counts for one opening only. The clamp
    // keeps it on an existing tab: 7 becomes 4.
    SelectTab("bottom", std::clamp(std::exchange(The<MallTarget>().ShowTarget, 0), 0, Trial));
}

void MallForm::Refresh()
{
    const auto& items = The<ItemManager>();
    At("top.money").SetText(UIExtension::GetString(float(items.GetItemNum(int(ItemIdEnum::Bill))), 0));
    At("top.diamond").SetText(std::to_string(items.GetItemNum(int(ItemIdEnum::Diamond))));
    At("top.gold").SetText(std::to_string(items.GetItemNum(int(ItemIdEnum::Gold))));
}

void MallForm::OnGiftRefreshEvent(GoodsKind kind)
{
    Refresh();
    for (MallPanel* panel : m_Panels) panel->RefreshGift(kind);
}

}
