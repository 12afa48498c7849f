/*
 * Shows the gifts of the daily cycle and lets the player collect the one that is ready.
 * SigninForm::Refresh reads the days from SigninManager, fills one SigninItem per day and chooses
 * the next new hero for the title and pictures. A click on a ready gift only asks the manager to
 * grant it; the manager answers with an event, and on success the page is filled again.
 */
#include "game/meta/activities/signin_form.h"

#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/queries.h"
#include "game/core/text_utility.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

constexpr UISoundId DailyGiftSound = 110001;
constexpr UISoundId LaterGiftSound = 110002;
constexpr UISoundId GiftDetailsSound = 110003;
constexpr UISoundId CloseGiftsSound = 110004;

using engine::Text;

// ---- The gift of one day

// True if the gift is a hero that the player already owns.
static bool IsOwnedHero(const VOSigninInfo& day)
{
    // A collected gift does not count, since collecting it may be the very reason why the hero is
    // owned. It keeps its look as a hero.
    return day.SignState != RewardState::Taken && day.RewardInfo.RoleInfo &&
           IsRoleUnLock(day.RewardInfo.RoleInfo->RoleId);
}

// Shows fragments in place of a hero that the player owns, so a day can change its picture when
// the hero is unlocked elsewhere.
static VOUIItemInfo GiftOf(const VOSigninInfo& day)
{
    if (!IsOwnedHero(day)) return RewardUtility::VORewardInfoToVOUIItemInfo(day.RewardInfo);
    return RewardUtility::VOItemInfoToVOUIItemInfo(RewardUtility::FragmentsFor(day.RewardInfo.RoleInfo->RoleId));
}

void SigninItem::Bind()
{
    BindClick("item", [this] {
        // Returns before the sound, so a collected gift stays silent.
        if (m_VOSigninInfo.SignState == RewardState::Taken) return;
        PlayUISound(m_VOSigninInfo.SignState == RewardState::Ready ? DailyGiftSound : LaterGiftSound);
        if (m_VOSigninInfo.SignState == RewardState::Ready)
            The<SigninManager>().ReceiveSigninReward(m_VOSigninInfo.SignDayIndex);
        else
            ShowReward(GiftOf(m_VOSigninInfo));
    });
}

void SigninItem::Show(const VOSigninInfo& day)
{
    const auto& manager = The<SigninManager>();
    m_VOSigninInfo = day;
    // True for one item at most: with 3 gifts collected, including today's, it is day 4. Day 1 is
    // excluded because the count returns to 0 after the eighth gift, while the list still holds
    // the finished cycle until the next day.
    m_IsShowTime =
        manager.GetIsTodaySigned() && day.SignDayIndex == manager.GetCurrentSigninDays() + 1 && day.SignDayIndex != 1;
    const VOUIItemInfo gift = GiftOf(day);
    Widget& item = At("item");
    item.SetPage("receive", day.SignState);
    item.At("time").SetText(Text("text_sign_day2", day.SignDayIndex));
    item.At("propIcon").SetPicture(gift.Icon);
    item.At("amount").SetText(gift.Type == UIItemTypeEnum::Role ? gift.ItemName : std::to_string(gift.Number));
    const int stars = gift.Type == UIItemTypeEnum::Role ? day.RewardInfo.RoleInfo->RoleStar : 0;
    // A hero with one star uses page 0, the same as a gift without stars.
    item.At("star").SetPage(stars > 1 ? stars : 0);
}

// Replaces the day text that Show has set with the time left until the next refresh.
void SigninItem::Update(float, float)
{
    if (!m_IsShowTime) return;
    const auto& calendar = The<engine::Calendar>();
    At("item.time")
        .SetText(TextUtility::GetTimeString(calendar.NextRefresh() - calendar.Now(),
                                            TextUtility::SpanFormat::HoursMinutesSeconds));
}

// ---- Page

void SigninForm::Bind()
{
    // Reads m_NextRoleId at the click, so it opens the hero of the latest Refresh. Without such a
    // hero the button is hidden and the old id stays unused.
    BindClick("window.DetailsBtn", GiftDetailsSound, [this] {
        The<engine::Forms>().Open(UIFormId::RoleEquipCultivateForm,
                                  RoleEquipCultivateFormData{1, m_NextRoleId, {m_NextRoleId}});
    });
    OnSuccessOrTip<DBSingninReceiveRewardEvent>([this](const auto&) { Refresh(); });
}

void SigninForm::Refresh()
{
    const auto days = The<SigninManager>().GetAllSigninInfo();
    FillList<SigninItem>("window.list", days);
    // Find the days whose gift is a hero that the player does not own yet. Skip gifts that are already collected.
    auto upcomingHeroes = days;
    std::erase_if(upcomingHeroes, [](const VOSigninInfo& day) {
        return day.SignState == RewardState::Taken || !day.RewardInfo.RoleInfo || IsOwnedHero(day);
    });
    Root().SetPage("isFarstWeek", upcomingHeroes.empty());
    // False for exactly two heroes, when front and back are different gifts. With one hero, both
    // pictures below show the same one.
    Root().SetPage("roleIcon", upcomingHeroes.size() != 2);
    At("window.DetailsBtn").SetVisible(!upcomingHeroes.empty());
    if (upcomingHeroes.empty()) return At("window.title").SetText(Text("text_sign_everyday1"));
    const VOSigninInfo& next = upcomingHeroes.front();
    m_NextRoleId = next.RewardInfo.RoleInfo->RoleId;
    // With 2 gifts collected and the hero on day 7, the text gets 5. A hero who is due today gives
    // 1, not 0 as in DaysUntil.
    At("window.title")
        .SetText(Text("text_sign_info_notice", next.SignDayIndex - The<SigninManager>().GetCurrentSigninDays()));
    At("window.roleName").SetText(next.RewardInfo.RoleInfo->RoleName);
    At("window.roleIcon").SetPicture(next.RewardInfo.RoleInfo->RoleImage);
    At("window.other").SetPicture(upcomingHeroes.back().RewardInfo.RoleInfo->RoleImage);
}

void SigninForm::CloseBtn()
{
    PlayUISound(CloseGiftsSound);
    // The lobby entry in SigninManager names this step as its SeenStep.
    Fire(CompleteGuide{NewGuideId::SIGNIN_CLOSE});
    Close();
}

}
