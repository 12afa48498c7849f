#include "game/meta/mall/pack_forms.h"

#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/core/text_utility.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/mall/vip_manager.h"

namespace game {

// ---- For a while

void RecommendGiftForm::Bind()
{
    const auto turn = [this](int by) {
        m_Page = std::clamp(m_Page + by, 0, int(m_Packs.size()) - 1);
        ShowPage();
    };
    CloseBy("closeBtn", 10002);
    Click("left", 80003, [turn] { turn(-1); });
    Click("right", 80003, [turn] { turn(1); });
    Click("window.buy", 40201, [this] {
        const VORecommendGiftData pack = m_Packs.at(size_t(m_Page));
        The<MallManager>().RecommendGift.BuyCommodity(pack, RecommendGiftModule::TextsOf(pack));
    });
    Click("window.freeBtn", 40201,
          [this] { The<MallManager>().RecommendGift.ReceiveFreeGift(m_Packs.at(size_t(m_Page))); });
    Every(1, [this] {
        if (m_Packs.empty()) return;
        const TimeSpan left = m_Packs[size_t(m_Page)].EndTime - The<engine::Calendar>().Now();
        At("window.timeText").SetText(engine::Text("text_shop_1_countdown", TextUtility::GetRefreshTimeing(left)));
    });
    OnSuccess<DBCommodityBuyEvent>([this](const DBCommodityBuyEvent& event) {
        if (event.CommodityInfo.Type != GoodsKind::Recommended) return;
        ShowGetReward(event.GetRewardFormData);
        Dirty();
    });
    RefreshOn<DBRecommendGiftRefreshEvent>();
}

void RecommendGiftForm::Opened() { m_Page = 0; }

void RecommendGiftForm::Refresh()
{
    m_Packs = The<MallManager>().RecommendGift.GetRecommondGiftVOData();
    if (m_Packs.empty()) return Close();
    m_Page = std::min(m_Page, int(m_Packs.size()) - 1);
    ShowPage();
}

void RecommendGiftForm::ShowPage()
{
    const VORecommendGiftData& pack = m_Packs.at(size_t(m_Page));
    At("left").SetVisible(m_Page > 0);
    At("right").SetVisible(m_Page + 1 < int(m_Packs.size()));
    At("hero").SetPicture(pack.RoleImage);
    At("window.title").SetText(engine::Text(Format("text_shop_1_gift_{0}", pack.TitleType)));
    At("window.discount").SetText(Format("{0}%", pack.Ratio));
    At("window.buy.title").SetText(pack.Price);
    At("window.freeBtn").SetPage("taken", !pack.CollectClickGift);
    Cells<PropItem>("window.reward1", pack.RewardInfoList);
    Cells<PropItem>("window.reward2", pack.RewardInfoList2);
}

// ---- Without adverts

void PermanentAdFreeForm::Bind()
{
    CloseBy("closeBtn", 140007);
    Click("buyBtn", 40201, [this] {
        const auto& offer = The<PermanentManager>().Offer();
        if (m_Chosen < int(offer.size())) The<PermanentManager>().BuyPermanentAdFreeGift(offer[size_t(m_Chosen)].Id);
    });
    OnSuccess<DBPermanentAdFreeGiftEvent>([this](const auto&) { Close(); });
}

std::any PermanentAdFreeForm::Sample()
{
    The<PermanentManager>().UpdatePermanentInfo(1);
    return {};
}

void PermanentAdFreeForm::Opened() { m_Chosen = int(The<PermanentManager>().Offer().size()) - 1; } // the better one

void PermanentAdFreeForm::Refresh()
{
    const auto& offer = The<PermanentManager>().Offer();
    if (m_Chosen < 0 || m_Chosen >= int(offer.size())) return;
    int tab = 0;
    Cells("TabList", offer, [this, &tab](Widget& cell, const VOPermanentAdFreeGiftInfo& pack) {
        cell.At("title").SetText(engine::Text(Format("text_ADS_{0}_2", pack.Id)));
        cell.SetSelected(tab == m_Chosen);
        cell.OnClick([this, tab] {
            PlayUISound(140001);
            m_Chosen = tab;
            Dirty();
        });
        ++tab;
    });
    const VOPermanentAdFreeGiftInfo& pack = offer[size_t(m_Chosen)];
    At("buyBtn.title").SetText(pack.Price);
    At("discount").SetText(Format("{0}%", pack.Ratio));
    Cells<PropItem>("reward", pack.RewardInfoList);
    auto privileges = The<VipManager>().GetVOVipInfo(pack.VipId).PrivilegeList;
    std::erase_if(privileges, [](const VOPrevilegeInfo& line) { return line.showType == 0; }); // only a later grade's
    Cells("content", privileges,
          [](Widget& cell, const VOPrevilegeInfo& line) { cell.At("desc").SetText(line.desc); });
}

}
