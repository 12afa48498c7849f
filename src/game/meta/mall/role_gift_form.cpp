/*
 * Runs five hero offers with a single form class and tells them apart by form id. Register adds
 * the class under each form's name, and CurrentOffer finds the table entry that belongs to the
 * open form. Refresh and BuyGift both branch on the goods id: the Daric offer is earned with
 * videos through AdVideoExchangeGift, while the others are bought through FirstGift. Refresh
 * stores the shown goods in m_Pack, which the purchase handler in Bind uses to recognise its own
 * pack.
 */
#include "game/meta/mall/role_gift_form.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/heroes.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/queries.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/mall_manager.h"
#include "game/save/views/pictures.h"
#include "game/save/views/role_view.h"
#include "game/sdk/reports.h"
#include "game/ui/advert_button.h"

namespace game {

constexpr UISoundId OfferSound = 40200;

struct RoleGiftForm::Offer {
    UIFormId Form;
    const char* Film;
    int RoleId, GoodsId;
    PurchaseTexts Texts;
    std::string Click; // button name for the click report
};

// The Daric entry needs no purchase texts or click name, because BuyGift starts a video and
// returns before it would use them.
const RoleGiftForm::Offer RoleGiftForm::Offers[5] = {
    {UIFormId::FirstImpulseForm,
     "FirstImpulse",
     HeroId::Daisy,
     FirstImpulseModule::Newcomer,
     {"主界面黛丝礼包", "活动", "新手禮包-黛絲"},
     "首冲领取按钮"},
    {UIFormId::RosaliaGiftForm,
     "RosaliaGift",
     HeroId::Rosalia,
     FirstImpulseModule::Rosalia,
     {"主界面罗莎莉亚礼包", "活动", "罗莎莉亚礼包"},
     "罗莎莉亚礼包按钮"},
    {UIFormId::RoleJarrowGiftForm,
     "JarrowGift",
     HeroId::Jero,
     FirstImpulseModule::Jero,
     {"主界面傑洛", "活动", "角色禮包-傑洛"},
     "杰洛礼包领取按钮"},
    {UIFormId::RoleOmegaGiftForm,
     "OmegaGift",
     HeroId::Omega,
     FirstImpulseModule::Omega,
     {"主界面欧米伽礼包", "活动", "欧米伽礼包"},
     "欧米伽礼包按钮"},
    {UIFormId::RoleDaricGiftForm, "DaricGift", HeroId::Daric, AdVideoExchangeGiftModule::DaricGift, {}, ""}};

void RoleGiftForm::Register(engine::Forms& forms)
{
    // All five names create the same class, so an instance learns which offer it shows only from
    // its id.
    for (const Offer& offer : Offers) forms.Add<RoleGiftForm>(FormName(offer.Form));
}

const RoleGiftForm::Offer& RoleGiftForm::CurrentOffer() const
{
    for (const Offer& offer : Offers) {
        if (int(offer.Form) == Id()) return offer;
    }
    // Reached only if the form was registered under an id that the table lacks.
    engine::Fail("form {0} has no offer", Id());
}

void RoleGiftForm::Bind()
{
    BindCloseButton("closeBtn", UISounds::CloseOffer);
    BindClick("roleInfo.recharge", UISounds::Buy, [this] { BuyGift(); });
    OnSuccess<DBCommodityBuyEvent>([this](const DBCommodityBuyEvent& event) {
        // The event comes for other goods too, so the id decides whether this offer is done and
        // the page can close.
        if (event.CommodityInfo.Id == m_Pack.Id) Close();
    });
    // Progress with the videos and newly loaded adverts both change what the button shows.
    RefreshOn<DBMallGiftRefreshEvent, AdsLoadedRefreshEvent>();
}

void RoleGiftForm::OnOpened() { PlayUISound(OfferSound); }

void RoleGiftForm::Refresh()
{
    const Offer& offer = CurrentOffer();
    auto& mall = The<MallManager>();
    Widget& info = At("roleInfo");
    if (offer.GoodsId == AdVideoExchangeGiftModule::DaricGift) {
        const auto gift = mall.AdVideoExchangeGift.GetVOCommodityInfo(offer.GoodsId);
        m_Pack = gift;
        // Limits the shown count to the total: 7 videos of 5 appear as 5/5. The hint below uses
        // max for the same case and shows 0 left instead of -2.
        info.At("recharge.title")
            .SetText(Format("{0}[size=30]/{1}[/size]", std::min(gift.CurrentPlayNum, gift.TotalPlayNum),
                            gift.TotalPlayNum));
        info.SetPage("film", 1);
        ShowAdvertState(info.At("recharge"), true, {.AcceptsTickets = false});
        info.At("discount").SetText(engine::Text("text_giftbag_ValueTag"));
        info.At("Tips").SetText(
            engine::Text("text_Daric_hint1", std::max(gift.TotalPlayNum - gift.CurrentPlayNum, 0)));
    } else {
        const auto gift = mall.FirstGift.GetVOCommodityInfo(offer.GoodsId);
        m_Pack = gift;
        info.At("recharge.title").SetText(gift.Price);
        info.SetPage("film", 0);
        // The newcomer's pack stores its ratio as a factor and the others as a percentage: 3 there
        // and 300 elsewhere both show "300%".
        info.At("discount")
            .SetText(Format("{0}%", offer.GoodsId == FirstImpulseModule::Newcomer ? gift.Ratio * 100 : gift.Ratio));
        info.At("Tips").SetText("");
    }
    const VONewRoleInfo hero(offer.RoleId);
    At("hero").SetPicture(std::string("Film/") + offer.Film);
    info.At("name").SetText(hero.RoleName);
    info.At("roleType").SetText(hero.LocationCareer);
    info.At("star").SetPage("star", hero.RoleMinStar);
    // The Daric offer always counts as not owned here, so it keeps its introduction and its
    // unchanged reward list.
    const bool isOwned = offer.GoodsId != AdVideoExchangeGiftModule::DaricGift && IsRoleUnLock(offer.RoleId);
    const VOItemInfo replacement = RewardUtility::FragmentsFor(offer.RoleId);
    // For an owned hero, the text names the fragments that come instead, and the list below
    // replaces the hero in the same way. Otherwise the goods id picks the introduction, such as
    // text_giftbag_introduce_4001 for Rosalia.
    info.At("roleContent")
        .SetText(isOwned ? engine::Text("text_giftbag_known", hero.RoleName, replacement.Name, replacement.Num)
                         : engine::Text(Format("text_giftbag_introduce_{0}", offer.GoodsId)));
    FillList<PropItem>("roleInfo.rewardList",
                       isOwned ? RewardUtility::ReplaceOwnedHeroes(m_Pack.RewardInfoList) : m_Pack.RewardInfoList);
}

// Fetches the goods again instead of using m_Pack, so the call works with the state at the time of
// the click.
void RoleGiftForm::BuyGift()
{
    const Offer& offer = CurrentOffer();
    auto& mall = The<MallManager>();
    if (offer.GoodsId == AdVideoExchangeGiftModule::DaricGift)
        return mall.AdVideoExchangeGift.PlayVideo(mall.AdVideoExchangeGift.GetVOCommodityInfo(offer.GoodsId));
    // Sent before the purchase starts, so it counts clicks and not completed payments. The video
    // offer has returned above and sends no such report.
    Fire(ClickReport{79, offer.Click, 1});
    mall.FirstGift.BuyCommodity(mall.FirstGift.GetVOCommodityInfo(offer.GoodsId), offer.Texts);
}

// Closing the first offer completes its guide step, even if the player bought nothing.
void RoleGiftForm::OnClosed()
{
    if (CurrentOffer().Form == UIFormId::FirstImpulseForm) Fire(CompleteGuide{NewGuideId::FIRST_CHARGE_CLOSE});
}

}
