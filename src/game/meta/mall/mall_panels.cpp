/*
 * Fills the pages of the shop from view data that the modules of MallManager supply, and hands the
 * player's taps back to those modules. Refresh reads new data and fills the widgets, while
 * one-second timers rewrite only what depends on the clock. RefreshGift receives the kind of goods
 * that changed, and a page calls Invalidate if it shows that kind. OnRefreshBtnEvent instead
 * redraws panels in place, so that restocked goods can appear with an animation. Tap handlers read
 * the page's stored copy of the data or capture their own, so they act on what was last shown.
 */
#include "game/meta/mall/mall_panels.h"

#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "engine/base/text.h"
#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/core/red_dots.h"
#include "game/core/text_utility.h"
#include "game/lobby/go_to.h"
#include "game/meta/function_unlock.h"
#include "game/meta/mall/goods_cell.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/mall_target.h"
#include "game/save/views/pictures.h"
#include "game/ui/advert_button.h"
#include "game/ui/number_text.h"

#include <algorithm>

namespace game {

namespace {

MallManager& Mall() { return The<MallManager>(); }

// A moment that has already passed gives an empty span, not a negative one, so countdown texts
// stop at zero.
TimeSpan Until(DateTime moment) { return std::max(moment - The<engine::Calendar>().Now(), TimeSpan()); }
// Trimmed because both callers insert the result into a longer text, where spaces at its ends
// would show.
std::string TimeText(TimeSpan remaining)
{
    return std::string(engine::Trim(TextUtility::GetRefreshTimeing3(remaining)));
}
std::string RestockTimeText()
{
    return engine::Text("text_shop_1_refresh", TimeText(Until(The<engine::Calendar>().NextRefresh())));
}

}

// ---- Panel of goods

void ShopPanel::Bind()
{
    BindClick("restock.refreshBtn", UISounds::Buy, [this] {
        At("restock.refreshBtn").IgnoreDoubleTap(); // it replaces other goods, often for another price
        // m_Data is read at the time of the tap, so the restock applies to the panel last passed
        // to Show. Outside the black market, the module also gets a callback that checks the
        // diamonds for the restock price.
        if (m_Data.ShopType == GoodsKind::BlackMarket)
            Mall().ExchangeModule.RefreshBlackMartketGift(m_Data);
        else
            Mall().ExchangeModule.RefreshShopGift(
                m_Data, [this] { RequireItems(ItemIdEnum::Diamond, ExchangeGiftModule::RefreshCost(m_Data)); });
    });
    Every(1, [this] { At("restock.refreshTime").SetText(RestockTimeText()); });
}

void ShopPanel::Show(const VOExchangePanelInfo& panel, bool isRestocked)
{
    // The restock handler from Bind uses this copy, so it must be replaced whenever the panel
    // shows other goods.
    m_Data = panel;
    // The trial shop has one fixed title. Other panels pick theirs by number: PanelType 2 gives
    // "text_shop_1_title_panel2".
    At("title.title")
        .SetText(engine::Text(panel.ShopType == GoodsKind::TrialShop
                                  ? "text_shop_1_title_trial"
                                  : Format("text_shop_1_title_panel{0}", panel.PanelType)));
    // The bool serves as page index: 0 for the heroes' shop, 1 for the other shops.
    Root().SetPage("kind", panel.ShopType != GoodsKind::HeroShop);
    CellAnimation entrance;
    if (isRestocked) {
        entrance = PopIn();
        // Counts all cells as new, so the whole panel pops in after a restock, including cells
        // that were there before.
        entrance.IsNewCell = [](int) { return true; };
    }
    FillList<GoodsCell>("list", panel.GiftList, entrance);
    const int cost = ExchangeGiftModule::RefreshCost(panel);
    // Page 1 up to 9 restocks today, page 0 from the tenth on.
    At("restock").SetPage("freeTip", panel.RefreshTimes < 10);
    // The values are page indexes of "Satau", so they must match its layout; index 1 is skipped on
    // purpose of the numbering. A negative cost selects Unavailable, 0 selects Free, and a
    // positive cost ForDiamonds.
    enum { Free, ForDiamonds = 2, Unavailable };
    At("restock.refreshBtn").SetPage("Satau", cost < 0 ? Unavailable : cost == 0 ? Free : ForDiamonds);
    At("restock.refreshBtn.price.num").SetText(std::to_string(cost));
}

// ---- Heroes' shop

void RoleShopPanel::Bind() { ShowUntilListEnd("more", "panels"); }

void RoleShopPanel::Refresh()
{
    m_AllData = Mall().ExchangeModule.GetRoleShopRoleVOData();
    FillList<ShopPanel>("panels", m_AllData);
    // Scrolls on the first fill only; a later refresh, for example after a purchase, leaves the
    // list where the player moved it.
    if (!IsFirstFill()) return;
    // Reading the target also resets it to 0, so it works for one opening. A target past the end
    // is dropped: with 3 panels, 3 is ignored.
    const int target = std::exchange(The<MallTarget>().ShowRolePanelTarget, 0);
    if (target < int(m_AllData.size())) At("panels").ScrollTo(target, true, false);
}

void RoleShopPanel::RefreshGift(GoodsKind kind)
{
    // A new day matters too, because the panels show how often the player restocked today.
    if (kind == GoodsKind::HeroShop || kind == GoodsKind::BlackMarket || kind == GoodsKind::NewDay) Invalidate();
}

// Redraws the existing cells directly, because Show needs to know which panel was restocked: the
// one with this panelType is animated, the others just get their new data. Cell i must already
// exist and belong to panel i, so the number and order of panels must be the same as in the last
// Refresh.
void RoleShopPanel::OnRefreshBtnEvent(GoodsKind shopType, int panelType)
{
    if (shopType != GoodsKind::BlackMarket) return;
    m_AllData = Mall().ExchangeModule.GetRoleShopRoleVOData();
    for (size_t i = 0; i < m_AllData.size(); ++i) // a restock replaces the goods of all black market panels
        ViewOf<ShopPanel>(At("panels").Cell(int(i))).Show(m_AllData[i], m_AllData[i].PanelType == panelType);
}

// ---- Tower's shop

void TrialLandShopPanel::Refresh()
{
    // The single panel is wrapped in a list, which makes it cell 0; OnRefreshBtnEvent relies on
    // that index.
    FillList<ShopPanel>("panels", std::vector{Mall().ExchangeModule.GetTrialLandShopVOData()});
}
void TrialLandShopPanel::RefreshGift(GoodsKind kind)
{
    if (kind == GoodsKind::TrialShop || kind == GoodsKind::NewDay) Invalidate();
}
void TrialLandShopPanel::OnRefreshBtnEvent(GoodsKind shopType)
{
    if (shopType == GoodsKind::TrialShop)
        ViewOf<ShopPanel>(At("panels").Cell(0)).Show(Mall().ExchangeModule.GetTrialLandShopVOData(), true);
}

// ---- Goods for watching adverts

void VideoGiftPanel::Bind()
{
    BindClick("gems.freeBtn", [this] {
        // Only the sound depends on readiness here; PlayVideo is called in both cases.
        PlayUISound(m_Diamonds.IsReady() ? UISounds::Buy : UISounds::Refused);
        Mall().VideoGift.PlayVideo(m_Diamonds, "广告宝石");
    });
    BindRedDot(RedDots::ShopFreeDiamonds, "gems.freeBtn.redTag.effect");
    // The button also shows the state of the adverts, so the page is filled again once they are
    // loaded.
    RefreshOn<AdsLoadedRefreshEvent>();
    Every(1, [this] { RefreshTime(); });
}

void VideoGiftPanel::Refresh()
{
    auto all = Mall().VideoGift.GetAllVOVideoInfo();
    // Without goods there is no front element to take, so the page keeps what it showed before.
    if (all.empty()) return;
    // The first entry belongs to the separate diamond box. It is copied before it is erased, and
    // the list below gets the rest.
    m_Diamonds = all.front();
    all.erase(all.begin());
    At("gems.num").SetText("x" + UIExtension::GetString(float(m_Diamonds.RewardNum), 0));
    // Surplus is the limit minus the purchases and can fall below zero, hence the lower bound.
    At("gems.left").SetValues(std::max(m_Diamonds.Surplus, 0));
    enum { Ready, Waiting, SoldOut };
    // Sold out is tested first, since IsReady is false in that case too and the button would
    // otherwise show Waiting.
    At("gems.freeBtn").SetPage("state", m_Diamonds.Surplus < 1 ? SoldOut : m_Diamonds.IsReady() ? Ready : Waiting);
    ShowAdvertState(At("gems.freeBtn"), m_Diamonds.IsReady());
    // The first cell is the gift for playing time.
    At("list").SetCells(int(all.size()) + 1, [&](int i, Widget& cell) {
        // Cell i shows all[i - 1]: three remaining goods make four cells, and cell 3 shows all[2].
        auto& goods = ViewOf<GoodsCell>(cell);
        i == 0 ? goods.Show(Mall().OnLineGift.GetVOOnLineInfo()) : goods.Show(all[size_t(i) - 1]);
    });
    RefreshTime();
}

// Changes texts only. The button's page comes from Refresh, because IsReady looks for a cleared
// CDTiem and not at the clock.
void VideoGiftPanel::RefreshTime()
{
    At("gems.refreshTime").SetText(RestockTimeText());
    At("gems.freeBtn.time")
        .SetText(TextUtility::GetTimeString(Until(m_Diamonds.CDTiem), TextUtility::SpanFormat::MinutesSeconds));
}

void VideoGiftPanel::RefreshGift(GoodsKind kind)
{
    // Both kinds count, since the gift for playing time shares the list with the advert goods.
    if (kind == GoodsKind::Video || kind == GoodsKind::OnLine) Invalidate();
}

// ---- Diamonds for real money

void DiamondMallPanel::Refresh()
{
    FillList("list", Mall().DiamondMall.GetAllVOCommodityInfoByType(GoodsKind::Diamonds),
             [this](Widget& cell, const VoDiamondInfo& pack) {
                 cell.At("diamond").SetPicture(Format("Ui_Mall/icon_{0}", pack.Id));
                 // The first reward is taken as the pack's diamonds; at() throws if a pack has no
                 // reward.
                 cell.At("num").SetText(UIExtension::GetString(pack.RewardInfoList.at(0).Number, ","));
                 cell.At("giveaway").SetText("+" + UIExtension::GetString(pack.Ratio, ","));
                 cell.At("vip").SetValues(pack.vipExp);
                 cell.At("vip").SetVisible(The<FunctionUnlockManager>().IsUnlocked(Function::Vip));
                 // Page 1 while first purchases are left: with PreferentialTimes 1, it applies at
                 // 0 purchases and ends after one.
                 cell.SetPage("first", pack.PurchasedTimes < pack.PreferentialTimes);
                 cell.At("buyBtn.title").SetText(pack.Price);
                 // The handler runs long after the fill, so it holds its own copy of the pack
                 // instead of the reference.
                 cell.At("buyBtn").OnClick([pack] {
                     PlayUISound(UISounds::Buy);
                     Mall().DiamondMall.BuyCommodity(pack, {"商城", "宝石", Format("宝石充值{0}", pack.Id)});
                 });
             });
}

void DiamondMallPanel::RefreshGift(GoodsKind kind)
{
    if (kind == GoodsKind::Diamonds) Invalidate();
}

// ---- Chests

void BoxGiftPanel::Bind()
{
    // Ties button box_N to entry N of m_Chests and to that chest's own buy method, passed as a
    // member pointer.
    const auto buy = [this](int chest, void (BoxGiftModule::*open)(const VOBoxGiftData&)) {
        BindClick(Format("box_{0}.buyBtn", chest), UISounds::Buy, [this, chest, open] {
            // A copy, so the data stays unchanged during the purchase even if a refresh replaces
            // m_Chests.
            const VOBoxGiftData data = m_Chests.at(size_t(chest));
            // The price comes from PriceOf and not from data.Price, because a chest can be free at
            // times. The chest is opened only if RequireItems agrees.
            if (RequireItems(ItemIdEnum(data.MoneyId), Mall().Chests.PriceOf(data))) (Mall().Chests.*open)(data);
        });
    };
    buy(0, &BoxGiftModule::BuyBox0);
    buy(1, &BoxGiftModule::BuyBox1);
    buy(2, &BoxGiftModule::BuyBox2);
    At("box_1.buyBtn.redTag").SetVisible(false); // this chest is never free
    BindRedDot(RedDots::ShopFirstChest, "box_0.buyBtn.redTag.effect");
    BindRedDot(RedDots::ShopThirdChest, "box_2.buyBtn.redTag.effect");
    Every(1, [this] { RefreshTime(); });
}

void BoxGiftPanel::Refresh()
{
    m_Chests = Mall().Chests.GetVOInfo();
    // The layout has three boxes, so further chests are ignored and missing ones leave their box
    // as it is.
    for (size_t i = 0; i < std::min<size_t>(m_Chests.size(), 3); ++i) {
        Widget& chest = At(Format("box_{0}", i));
        chest.At("num").SetText(Format("x{0}", m_Chests[i].Num));
        chest.At("buyBtn.price.icon").SetPicture(Pictures::Item(m_Chests[i].MoneyId));
        chest.At("buyBtn.price.num").SetText(engine::NumberText(m_Chests[i].Price));
    }
    RefreshTime();
}

void BoxGiftPanel::RefreshTime()
{
    // The timer can tick while the list is still empty, and the code below reads entries 0 and 2.
    if (m_Chests.size() < 3) return;
    Widget &first = At("box_0"), &third = At("box_2");
    const TimeSpan wait = Until(Mall().Chests.Box0RefreshTime()), untilFree = Until(Mall().Chests.Box2RefreshTime());
    // The first chest needs both a purchase left and a finished pause. Until never goes below
    // zero, so the test means exactly zero.
    const bool isAvailable = m_Chests[0].Surplus > 0, isReady = isAvailable && wait <= TimeSpan();
    // Page indexes of "Free". The first chest switches between Free and Waiting, the third between
    // ForDiamonds and Free.
    enum { ForDiamonds, Free, Waiting };
    first.SetPage("Free", isReady ? Free : Waiting);
    ShowAdvertState(first.At("buyBtn"), isReady);
    first.At("buyBtn.time")
        .SetText(isAvailable ? TextUtility::GetTimeString(wait, TextUtility::SpanFormat::MinutesSeconds)
                             : engine::Text("text_shop_ads_btn_soldout"));
    first.At("tip").SetText(isAvailable ? engine::Text("text_shop_1_frequency", m_Chests[0].Surplus)
                                        : RestockTimeText());
    third.SetPage("Free", Mall().Chests.PriceOf(m_Chests[2]) == 0 ? Free : ForDiamonds);
    // The tip disappears once the waiting time is over, as the button then shows the chest's
    // state.
    third.At("tip").SetText(untilFree <= TimeSpan() ? ""
                                                    : engine::Text("text_shop_1_Openforfree", TimeText(untilFree)));
}

void BoxGiftPanel::RefreshGift(GoodsKind kind)
{
    if (kind == GoodsKind::Chest) Invalidate();
}

}
