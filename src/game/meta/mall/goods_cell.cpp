/*
 * Fills one shop cell with goods for items, for adverts or for playing time. The three public
 * variants first call the common Show, which sets the shared parts and resets everything a
 * previous use of the cell may have left. Only then do they set their own pages, prices or
 * countdown, as the reset would erase them. A timer calls ShowTime every second to keep a
 * countdown current.
 */
#include "game/meta/mall/goods_cell.h"

#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/text_utility.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/mall/mall_manager.h"
#include "game/save/views/pictures.h"
#include "game/ui/advert_button.h"
#include "game/ui/number_text.h"

#include <cmath>

namespace game {

void GoodsCell::Bind()
{
    BindClick("buyBtn", UISounds::Buy, [this] {
        if (const Handler buy = m_Buy) buy(); // copied: buying can refill this cell and replace m_Buy
    });
    Every(1, [this] { ShowTime(); });
}

void GoodsCell::Show(const VOMallBaseInfo& goods, Button button, Handler buy)
{
    // Only the first reward is shown; an empty list throws here.
    const VOUIItemInfo& reward = goods.RewardInfoList.at(0);
    At("main.title").SetText(reward.ItemName);
    ViewOf<PropItem>(At("main.item")).Show(reward);
    ShowUse(reward);
    // Despite its name, page 1 stands for goods that are still available and page 0 for sold out
    // ones.
    Root().SetPage("soldout", goods.Surplus > 0);
    Root().SetPage("surprise", 0);
    Root().SetPage("Discount", 0);
    Root().SetPage("btnStatus", button);
    ShowAdvertState(At("buyBtn"), button == ForAdvert);
    m_Buy = std::move(buy);
    // Without this, a refilled cell would go on showing the countdown of its former goods.
    m_RemainingTime = nullptr;
    ShowTime();
}

// Marks parts for a weapon that has all stars, and fragments that arrive as Star Dust.
void GoodsCell::ShowUse(const VOUIItemInfo& reward)
{
    // The values are the page numbers of "use", so their order must match the pages.
    enum { Useful, AllStars, AsStarDust } use = Useful;
    if (reward.Type == UIItemTypeEnum::RoleDebris) {
        // A changed id means that the fragments arrive as a different item. The mark then tells
        // how many of that item the player gets.
        const VOItemInfo arriving = The<ItemManager>().GetTransformItemInfo(VOItemInfo(reward));
        if (arriving.Id != reward.ID) use = AsStarDust;
        At("main.item.mark").SetText(UIExtension::GetString(arriving.Num));
    } else if (reward.Type == UIItemTypeEnum::WeaponDebris) {
        const DRNewRoleBase* hero = GetDRRoleBaseByWeaponIdNew(reward.ID);
        std::string why;
        if (hero && The<NewRoleManager>().IsCanWeaponStarUp(hero->Id, why) == RoleTryUpResultEnum::WeaponStarLimit)
            use = AllStars;
        At("main.item.mark").SetText(engine::Text("text_shop_1_allstars"));
    }
    Root().SetPage("use", use);
}

void GoodsCell::ShowTime()
{
    if (m_RemainingTime)
        At("buyBtn.time")
            .SetText(TextUtility::GetTimeString(std::max(m_RemainingTime(), TimeSpan()),
                                                TextUtility::SpanFormat::MinutesSeconds));
}

void GoodsCell::Show(const VOExchangeGiftData& goods)
{
    // The handler keeps its own copy of the goods, because it runs on a later click. Diamonds go
    // through RequireItems; for other currencies a short hint names what is lacking.
    Show(goods, ForPrice, [goods] {
        const int price = int(goods.Price);
        if (goods.MoneyId == int(ItemIdEnum::Diamond) && !RequireItems(ItemIdEnum::Diamond, price)) return;
        if (The<ItemManager>().GetItemNum(goods.MoneyId) >= price)
            return The<MallManager>().ExchangeModule.Buy(goods);
        CommonUtility::FlyUIText(
            goods.MoneyId == int(ItemIdEnum::Gold)
                ? engine::Text("text_shop_1_hint3")
                : engine::Text("text_role_1_prompt_lackitem", VOItemInfo(goods.MoneyId, 1).Name));
    });
    // A ratio of 0 means no discount. Sold out goods show neither the discount nor the wrapping.
    const bool isAvailable = goods.Surplus > 0, isCheaper = goods.Ratio != 0 && isAvailable;
    Root().SetPage("surprise", goods.Surprise && isAvailable);
    Root().SetPage("Discount", isCheaper);
    At("buyBtn.price.icon").SetPicture(Pictures::Item(goods.MoneyId));
    At("buyBtn.price.num").SetText(engine::NumberText(goods.Price));
    if (!isCheaper) return;
    // Rounds because floating point can put (1 - 0.8) * 100 just below 20, which would be cut to
    // 19.
    At("main.item.value").SetText(Format("-{0}%", std::lround((1 - goods.Ratio) * 100)));
    At("buyBtn.orgPrice").SetText(engine::NumberText(goods.OrgPrice));
}

void GoodsCell::Show(const VOVideoGiftInfo& goods)
{
    const bool isCooling = goods.CDTiem != DateTime();
    Show(goods, isCooling ? NotYet : ForAdvert,
         [goods] { The<MallManager>().VideoGift.PlayVideo(goods, "广告道具"); });
    // Must follow the common Show, which clears the countdown. The call below fills in the time at
    // once instead of at the next tick.
    if (isCooling) m_RemainingTime = [goods] { return goods.CDTiem - The<engine::Calendar>().Now(); };
    ShowTime();
}

void GoodsCell::Show(const VOOnLineGiftInfo& goods)
{
    Show(goods, goods.GiftStatu == VOOnLineGiftInfo::Ready ? Gift : NotYet,
         [goods] { The<MallManager>().OnLineGift.CollectGift(goods); });
    // Replaces the page chosen from Surplus: for these goods, only the state Later selects page 0.
    Root().SetPage("soldout", goods.GiftStatu != VOOnLineGiftInfo::Later);
    At("main.title").SetText(engine::Text("text_shop_1_Online"));
    if (goods.GiftStatu == VOOnLineGiftInfo::CountsDown)
        m_RemainingTime = [] { return The<MallManager>().OnLineGift.GetTimeSpan(); };
    ShowTime();
}

}
