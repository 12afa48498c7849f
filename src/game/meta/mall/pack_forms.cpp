/*
 * Runs two windows with offers: pages of packs with a time limit, and a choice between packs that
 * remove adverts. Both read their packs from a manager in Refresh, while buttons start purchases
 * and success events refill or close the window. The first keeps copies in m_Packs, and entry i
 * must match cell i of the list, since the timer and the page arrows depend on it. The second
 * stores only the index m_Chosen and asks the manager again each time, so it checks the index
 * before use.
 */
#include "game/meta/mall/pack_forms.h"

#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/core/asset_ids.h"
#include "game/core/text_utility.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/mall/vip_manager.h"

#include <cmath>

namespace game {

constexpr UISoundId PackRewardSound = 140001;

// ---- Offers with a time limit

namespace {
// Shows a pack's rewards in two rows.
class PackRewards : public View {
public:
    using View::View;
    // The split into rows was already made by VORecommendGiftData::Init; the second row is empty
    // for up to three rewards.
    void Show(const VORecommendGiftData& pack)
    {
        FillList<PropItem>("reward1", pack.RewardInfoList);
        FillList<PropItem>("reward2", pack.RewardInfoList2);
    }
};
}

void RecommendGiftForm::Bind()
{
    // Does not limit the target page itself; ShowPage hides the arrow that would lead past either
    // end.
    const auto turn = [this](int by) { At("giftList").ScrollTo(Page() + by, true, true); };
    BindCloseButton("closeBtn", UISounds::Close);
    BindClick("left", UISounds::TurnPage, [turn] { turn(-1); });
    BindClick("right", UISounds::TurnPage, [turn] { turn(1); });
    // Arrows and page marks follow the scroll position, so they are also right when the list moves
    // without the arrows.
    At("giftList").OnScroll([this] { ShowPage(); });
    Every(1, [this] {
        for (size_t i = 0; i < m_Packs.size(); ++i) {
            const TimeSpan remaining = m_Packs[i].EndTime - The<engine::Calendar>().Now();
            At("giftList")
                .Cell(int(i))
                .At("window.timeText")
                .SetText(engine::Text("text_shop_1_countdown", TextUtility::GetRefreshTimeing(remaining)));
        }
    });
    OnSuccess<DBCommodityBuyEvent>([this](const DBCommodityBuyEvent& event) {
        // Purchases of other kinds do not change these offers and are ignored.
        if (event.CommodityInfo.Type == GoodsKind::Recommended) Invalidate();
    });
    RefreshOn<DBRecommendGiftRefreshEvent>();
}

void RecommendGiftForm::OnOpened() { At("giftList").SetScrollPosition(0); }

void RecommendGiftForm::Refresh()
{
    m_Packs = The<MallManager>().RecommendGift.GetRecommondGiftVOData();
    // Closes once no offer is left. Page would have no valid result for an empty list.
    if (m_Packs.empty()) return Close();
    FillList("giftList", m_Packs, [this](Widget& page, const VORecommendGiftData& pack) { Show(page, pack); });
    // A single offer needs no page marks.
    At("page").SetCells(m_Packs.size() > 1 ? int(m_Packs.size()) : 0);
    // Must come after the fill, because the number of pages may have changed and with it the
    // arrows.
    ShowPage();
}

// Gives the nearest page, with pages 720 units wide: position 1100 is 1.53 pages and gives 2. The
// bounds catch positions beyond either end. At least one pack is needed, as std::clamp requires an
// upper bound that is not below the lower one.
int RecommendGiftForm::Page() const
{
    return std::clamp(int(std::lround(At("giftList").ScrollPosition() / 720)), 0, int(m_Packs.size()) - 1);
}

void RecommendGiftForm::ShowPage()
{
    if (m_Packs.empty()) return;
    const int page = Page();
    At("left").SetVisible(page > 0);
    At("right").SetVisible(page + 1 < int(m_Packs.size()));
    for (int i = 0; i < At("page").CellCount(); ++i) At("page").Cell(i).SetPage(i == page);
}

void RecommendGiftForm::Show(Widget& page, const VORecommendGiftData& pack)
{
    // GiftType counts from 1, pages from 0.
    page.SetPage("type", pack.GiftType - 1);
    page.At("hero").SetPicture(pack.RoleImage);
    Widget& window = page.At("window");
    window.At("title").SetText(engine::Text(Format("text_shop_1_gift_{0}", pack.TitleType)));
    window.At("worth").SetVisible(pack.Ratio > 0);
    // Ratio is value divided by price here, so 5 is shown as "500%".
    window.At("worth.discount").SetText(Format("{0}%", pack.Ratio * 100));
    // The pack may already be sold out through another offer, while this offer's free gift is still left.
    const bool isAvailable = pack.Surplus > 0;
    window.At("buy.title").SetText(isAvailable ? pack.Price : engine::Text("text_shop_ads_btn_soldout"));
    window.At("buy").SetEnabled(isAvailable);
    // Both handlers keep a copy of the pack, since they run after the fill has ended.
    window.At("buy").OnClick([pack] {
        PlayUISound(UISounds::Buy);
        The<MallManager>().RecommendGift.BuyCommodity(pack, RecommendGiftModule::TextsOf(pack));
    });
    window.At("freeBtn").SetPage("taken", !pack.CollectClickGift);
    window.At("freeBtn").OnClick([pack] {
        PlayUISound(UISounds::Buy);
        The<MallManager>().RecommendGift.ReceiveFreeGift(pack);
    });
    ViewOf<PackRewards>(window).Show(pack);
}

// ---- Packs that remove adverts

void PermanentAdFreeForm::Bind()
{
    BindCloseButton("closeBtn", UISounds::CloseOffer);
    BindClick("buyBtn", UISounds::Buy, [this] {
        const auto& offer = The<PermanentManager>().Packs();
        // The list is read again at the tap, so the index is checked against its current size.
        if (m_Chosen < int(offer.size())) The<PermanentManager>().BuyPermanentAdFreeGift(offer[size_t(m_Chosen)].Id);
    });
    OnSuccess<DBPermanentAdFreeGiftEvent>([this](const auto&) { Close(); });
}

std::any PermanentAdFreeForm::Sample()
{
    // The form takes its packs from PermanentManager and not from opening data, so the sample
    // prepares the manager and returns an empty value.
    The<PermanentManager>().UpdatePermanentInfo(1);
    return {};
}

void PermanentAdFreeForm::OnOpened()
{
    const size_t packs = The<PermanentManager>().Packs().size();
    // Two packs give index 1. Without packs the result is 0 and not -1; Refresh and the buy button
    // then reject it, as 0 is not below the size.
    m_Chosen = std::max(int(packs) - 1, 0); // the more expensive pack
    Root().SetPage("ShowCtrl", packs == 1);
}

void PermanentAdFreeForm::Refresh()
{
    const auto& offer = The<PermanentManager>().Packs();
    if (m_Chosen >= int(offer.size())) return;
    FillList("TabList", offer, [this](Widget& cell, const VOPermanentAdFreeGiftInfo& pack, int tab) {
        cell.At("title").SetText(engine::Text(Format("text_ADS_{0}_2", pack.Id)));
        cell.SetSelected(tab == m_Chosen);
        cell.OnClick([this, tab] {
            PlayUISound(PackRewardSound);
            m_Chosen = tab;
            // Selection, price, rewards and privileges all depend on m_Chosen, so the whole form
            // is filled again.
            Invalidate();
        });
    });
    const VOPermanentAdFreeGiftInfo& pack = offer[size_t(m_Chosen)];
    At("buyBtn.title").SetText(pack.Price);
    At("worth").SetVisible(pack.Ratio > 0);
    // Ratio is already a percentage here, unlike in the offers above.
    At("worth.discount").SetText(Format("{0}%", pack.Ratio));
    FillList<PropItem>("reward", pack.RewardInfoList);
    // A copy, so removing lines below does not touch the data of VipManager.
    auto privileges = The<VipManager>().GetVOVipInfo(pack.VipId).PrivilegeList;
    // Remove privileges that only preview a later VIP grade.
    std::erase_if(privileges, [](const VOPrevilegeInfo& line) { return line.showType == 0; });
    FillList("content", privileges,
             [](Widget& cell, const VOPrevilegeInfo& line) { cell.At("desc").SetText(line.desc); });
}

}
