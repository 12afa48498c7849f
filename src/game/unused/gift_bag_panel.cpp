/*
 * Connects three gift entries to the forms they open and to their red dots in Bind, and lets
 * Refresh decide whether the advert gift is offered.
 */
#include "game/unused/gift_bag_panel.h"

#include "engine/app/forms.h"
#include "game/core/asset_ids.h"
#include "game/core/form_ids.h"
#include "game/core/red_dots.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/mall/vip_manager.h"

namespace game {

void GiftBagPanel::Bind()
{
    const auto entry = [this](const std::string& name, int dot, const Handler& open) {
        // The empty part binds the entry itself, so a click on "panel.gift_0" does the same as one
        // on "panel.gift_0.goBtn".
        for (const char* part : {"", ".goBtn"}) BindClick(name + part, UISounds::Buy, open);
        BindRedDot(dot, name + ".redTag.effect");
    };
    entry("panel.gift_0", RedDots::GiftBagAdFreePack, [] { The<PermanentManager>().OpenUiPermanentAdForm(1); });
    entry("panel.gift_1", RedDots::GiftBagPasses, [] { The<engine::Forms>().Open(UIFormId::BattlePass); });
    entry("panel.gift_2", RedDots::GiftBagFund, [] { The<engine::Forms>().Open(UIFormId::UpFund); });
}

void GiftBagPanel::PlayOpenAni(bool toDiamond)
{
    if (toDiamond) Root().Play("OpenAni");
}

void GiftBagPanel::Refresh()
{
    // True only while the gift is not bought and the VIP level is at most 1.
    At("panel").SetPage("AdGift",
                        !The<PermanentManager>().GetIsBuyGift() && !The<VipManager>().IsVipLevelGreaterThan(1));
}

}
