/*
 * Registers the shop's offers as lobby entries in three slots: a column of buttons, pop-ups that
 * open with the lobby, and pages for the return from a stage. An entry is mostly data plus small
 * functions. These read the shop, VIP and pass managers when they are called, so an entry holds no
 * copy of the player's progress. An offer can appear in several slots, and the helpers at the top
 * hold conditions that several entries share. MallManager calls AddLobbyOffers at the end of its
 * Subscribe.
 */
#include "game/meta/mall/lobby_offers.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/constants.h"
#include "game/core/enums/heroes.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/red_dots.h"
#include "game/core/text_utility.h"
#include "game/lobby/lobby_entry.h"
#include "game/meta/function_unlock.h"
#include "game/meta/mall/battle_pass_manager.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/sdk/reports.h"

namespace game {
namespace {

using enum FirstImpulseModule::Pack;

bool IsBuyable(FirstImpulseModule::Pack pack) { return The<MallManager>().FirstGift.HasFirstGift(pack); }

// Rosalia's pack follows the newcomer pack: while Newcomer is buyable this is false, even if
// Rosalia is buyable too. The newcomer button needs the opposite condition, so the two packs are
// not offered side by side.
bool IsRosaliaOffered() { return !IsBuyable(Newcomer) && IsBuyable(Rosalia); }

bool HasRewardsLeft(std::vector<PassType> passes) { return !The<BattlePassManager>().IsComplete(passes); }

// Looks the module up on each call, so the lambdas below need not capture it.
AdVideoExchangeGiftModule& AdvertGifts() { return The<MallManager>().AdVideoExchangeGift; }

bool HasDaricGift() { return AdvertGifts().HasGift(AdVideoExchangeGiftModule::DaricGift); }

// Adds the buttons of the offers to the lobby. The button added last is at the top of the column.
void AddButtons()
{
    // The counter lives inside the lambda, which is why the lambda is mutable. The first call
    // gives Order 1 to the ad-free offer and the tenth gives 10 to the Jarrow pack, so moving a
    // call also moves its button. Slot and Order are overwritten here; a caller need not set them.
    auto add = [order = 0](LobbyEntry entry) mutable {
        entry.Slot = LobbySlot::Left;
        entry.Order = ++order;
        The<LobbyEntries>().Add(std::move(entry));
    };
    // Two things hide this button: a VIP level above 1, or the gift having been bought already.
    add({.Form = UIFormId::PermanentAdFreeForm,
         .RequiredFunction = Function::PermanentAdFreeGift,
         .NeedsStore = true,
         .Picture = "main_Icon_Skip-ADS",
         .TextKey = "text_main_btn_AdFree",
         .RedDot = RedDots::AdFreePack,
         .CanShow =
             [] { return !The<VipManager>().IsVipLevelGreaterThan(1) && !The<PermanentManager>().GetIsBuyGift(); },
         .OnClick = [] { The<PermanentManager>().OpenUiPermanentAdForm(1); }});
    // Has no RequiredFunction because CanShow itself asks whether the battle pass is unlocked.
    add({.Form = UIFormId::BattlePass,
         .NeedsStore = true,
         .Picture = "main_Icon_zhanlin",
         .TextKey = "text_main_btn_Warorder",
         .RedDot = RedDots::BattlePasses,
         .OpensBehindMask = true,
         .CanShow = [] {
             return The<FunctionUnlockManager>().IsBattlePassUnlock() &&
                    HasRewardsLeft({PassType::Star, PassType::Breakthrough, PassType::Skill});
         }});
    // The fund is handled as one more pass type, so it shares the rewards check with the battle
    // pass button.
    add({.Form = UIFormId::UpFund,
         .RequiredFunction = Function::UpFund,
         .NeedsStore = true,
         .Picture = "main_btn_growthfund",
         .TextKey = "text_main_btn_GrowthFund",
         .RedDot = RedDots::GrowthFund,
         .OpensBehindMask = true,
         .CanShow = [] { return HasRewardsLeft({PassType::Fund}); }});
    add({.Form = UIFormId::RecommendGiftForm,
         .RequiredFunction = Function::Shop,
         .NeedsStore = true,
         .Picture = "main_Icon_liwu",
         .Title =
             [] {
                 // The title is a time instead of a fixed text, so it has to come from a function
                 // that formats the current value on each call.
                 return TextUtility::GetTimeString(The<MallManager>().RecommendGift.GetFirstTime(),
                                                   TextUtility::SpanFormat::HoursMinutesSeconds);
             },
         .RedDot = RedDots::RecommendedGift,
         .CanShow = [] { return The<MallManager>().RecommendGift.HasGift(); }});
    // The only button without NeedsStore; its click goes through the advert gift module.
    add({.Form = UIFormId::RoleDaricGiftForm,
         .RequiredFunction = Function::DaricGift,
         .Picture = "main_Icon_DaricGift",
         .Title =
             [] {
                 // The caption depends on whether the gift can be collected at this moment, so it
                 // is chosen on each call.
                 return engine::Text(AdvertGifts().IsCanGetDaricGift() ? "text_Darrick_Available"
                                                                       : "text_main_btn_Free");
             },
         .AlwaysShines = true,
         .CanShow = HasDaricGift,
         .OnClick = [] { AdvertGifts().OpenDaricGift(true); }});
    // Sets no CanShow, so nothing about the player's VIP level hides this button; the level only
    // changes the title.
    add({.Form = UIFormId::VipForm,
         .RequiredFunction = Function::Vip,
         .NeedsStore = true,
         .Picture = "main_Icon_vip",
         .Title = [] { return Format("VIP {0}", The<VipManager>().GetPlayerCurrentVipGrade()); },
         .RedDot = RedDots::Vip,
         .OpensBehindMask = true});

    // Captures `add` by reference on purpose: a copy would carry its own counter, and the packs
    // would get Order values that other buttons already have.
    const auto addPack = [&](UIFormId form, std::optional<Function> needs, const std::string& picture,
                             std::function<bool()> canShow, int hero) {
        // The key of the hero's name is built once, for example "text_name_role_7" for hero 7,
        // while both texts are looked up each time the title is asked for.
        add({.Form = form,
             .RequiredFunction = needs,
             .NeedsStore = true,
             .Picture = picture,
             .Title = [name = Format("text_name_role_{0}",
                                     hero)] { return engine::Text("text_main_btn_HeroPack", engine::Text(name)); },
             .AlwaysShines = true,
             .CanShow = std::move(canShow)});
    };
    // The empty second argument means that no function has to be unlocked; IsRosaliaOffered alone
    // decides.
    addPack(UIFormId::RosaliaGiftForm, {}, "main_Icon_youhuika", IsRosaliaOffered, HeroId::Rosalia);
    add({.Form = UIFormId::FirstImpulseForm,
         .RequiredFunction = Function::FirstCharge,
         .NeedsStore = true,
         .Picture = "main_Icon_shouchong",
         .TextKey = "text_main_btn_NoviceGift",
         .AlwaysShines = true,
         .CanShow = [] { return IsBuyable(Newcomer); },
         .OnClick =
             [] {
                 // This handler opens the form itself because it also has to report the click.
                 The<engine::Forms>().Open(UIFormId::FirstImpulseForm);
                 Fire(ClickReport{77, "主页首冲按钮", 1});
             }});
    addPack(
        UIFormId::RoleOmegaGiftForm, Function::OmegaGift, "main_Icon_OmegaGift", [] { return IsBuyable(Omega); },
        HeroId::Omega);
    addPack(
        UIFormId::RoleJarrowGiftForm, Function::JarrowGift, "main_Icon_JarrowGift", [] { return IsBuyable(Jero); },
        HeroId::Jero);
}

// Order runs from 1 to 4 in this slot and is written by hand, so a new pop-up needs its own
// number. The newcomer and Rosalia pop-ups have conditions that exclude each other, as their
// buttons do.
void AddPopUps()
{
    // The only pop-up here that sets WaitsForGuide to false.
    The<LobbyEntries>().Add({.Slot = LobbySlot::OpensWithLobby,
                             .Order = 1,
                             .Form = UIFormId::VipLevelTipsForm,
                             .OnClick = [] { The<VipManager>().ShowVipLevelUpTips(); },
                             .WaitsForGuide = false});
    // UnlockStep and SeenStep tie this pop-up to two steps of the guide; the other pop-ups have
    // none.
    The<LobbyEntries>().Add({.Slot = LobbySlot::OpensWithLobby,
                             .Order = 2,
                             .Form = UIFormId::FirstImpulseForm,
                             .RequiredFunction = Function::FirstCharge,
                             .NeedsStore = true,
                             .OncePerRunKey = Constant::ProcedureData::IsAutoShowFirstCharged,
                             .CanShow = [] { return IsBuyable(Newcomer); },
                             .UnlockStep = NewGuideId::FIRST_CHARGE_UNLOCK,
                             .SeenStep = NewGuideId::FIRST_CHARGE_CLOSE});
    The<LobbyEntries>().Add({.Slot = LobbySlot::OpensWithLobby,
                             .Order = 3,
                             .Form = UIFormId::RosaliaGiftForm,
                             .RequiredFunction = Function::FirstCharge,
                             .NeedsStore = true,
                             .OncePerRunKey = Constant::ProcedureData::IsAutoShowRosaliaGift,
                             .CanShow = IsRosaliaOffered});
    // CanShow asks IsPopup about the same gift that the handler passes to SetPopupData. Both must
    // name DaricGift, or the check would look at another gift's record.
    The<LobbyEntries>().Add(
        {.Slot = LobbySlot::OpensWithLobby,
         .Order = 4,
         .Form = UIFormId::RoleDaricGiftForm,
         .RequiredFunction = Function::DaricGift,
         .CanShow = [] { return HasDaricGift() && !AdvertGifts().IsPopup(AdVideoExchangeGiftModule::DaricGift); },
         .OnClick =
             [] {
                 // Passes false where the lobby button passes true, so the module can tell the two
                 // ways of opening apart.
                 AdvertGifts().OpenDaricGift(false);
                 AdvertGifts().SetPopupData(AdVideoExchangeGiftModule::DaricGift);
             }});
}

// Adds the pages that can open when the player returns to the lobby from a stage.
void AddAfterBattle()
{
    // An entry without its own click handler gets an empty function. This helper takes no
    // Function, so a page that depends on an unlock must check it in canShow.
    const auto add = [](UIFormId form, std::function<bool()> canShow, std::function<void()> click = {}) {
        The<LobbyEntries>().Add({.Slot = LobbySlot::AfterBattle,
                                 .Form = form,
                                 .NeedsStore = true,
                                 .CanShow = std::move(canShow),
                                 .OnClick = std::move(click)});
    };
    // Returns a predicate that holds its own copy of `pass`, since it is called long after this
    // function has ended. It tests the purchase, while the buttons test for rewards left: a bought
    // pass with open rewards keeps its button but no longer opens after a stage.
    const auto isNotBought = [](PassType pass) { return [pass] { return !The<BattlePassManager>().HasBuy(pass); }; };
    add(UIFormId::RosaliaGiftForm, IsRosaliaOffered);
    add(UIFormId::BattlePass, isNotBought(PassType::Star));
    add(UIFormId::UpFund, isNotBought(PassType::Fund));
    add(
        UIFormId::PermanentAdFreeForm, [] { return !The<PermanentManager>().HasBuy(); },
        [] { The<PermanentManager>().OpenUiPermanentAdForm(1); });
    // The unlock check is written out here, whereas the buttons of this pack and the next use
    // RequiredFunction.
    add(UIFormId::RoleOmegaGiftForm, [] { return IsUnlocked(Function::OmegaGift) && IsBuyable(Omega); });
    add(UIFormId::RoleJarrowGiftForm, [] { return IsUnlocked(Function::JarrowGift) && IsBuyable(Jero); });
}

}

void AddLobbyOffers()
{
    // Each of the three helpers fills a different slot, so their Order values do not compete.
    AddAfterBattle();
    AddButtons();
    AddPopUps();
}

}
