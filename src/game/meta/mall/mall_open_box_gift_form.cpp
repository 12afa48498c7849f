/*
 * Reveals the rewards of a chest one card at a time and ends with a popup for all of them.
 * m_Reward shrinks with each card, while m_Popup stays whole for the end. A card passes through
 * ShowCard, PlayBoxOpen and PlayCardOpen, and a click on the background skips a motion or moves
 * on. The items are granted before the form opens, so it only displays amounts.
 */
#include "game/meta/mall/mall_open_box_gift_form.h"

#include "engine/motion/tween.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/items.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

namespace {

enum ChestPage { ChestClosed, ChestOpens, CardShown }; // pages of the form's controller "stage"

// Returns the number of fragments needed for the next star; 0: not a fragment, or the highest star is reached.
int FragmentsForAStar(const VOUIItemInfo& item)
{
    if (item.Type != UIItemTypeEnum::RoleDebris && item.Type != UIItemTypeEnum::WeaponDebris) return 0;
    // Dropping the last digit of a fragment's id gives the role's id: 1012 leads to role 101.
    const auto role = The<NewRoleManager>().GetRoleInfo(item.ID / 10);
    if (!role) return 0;
    const auto& costs =
        item.Type == UIItemTypeEnum::RoleDebris ? role->RisingStarItemList : role->WeaponInfo.RisingStarItemList;
    // The cost list can hold other items too, so the entry for this very fragment is searched.
    const auto cost =
        std::find_if(costs.begin(), costs.end(), [&item](const auto& one) { return one.Id == item.ID; });
    return cost == costs.end() ? 0 : cost->Num;
}

}

std::any MallOpenBoxGiftForm::Sample()
{
    CommonGetRewardFormData reward;
    for (const auto& [id, count] :
         {std::pair{ItemIdEnum::ROLE_1_FRAG_1, 3}, {ItemIdEnum::ROLE_EXP, 60}, {ItemIdEnum::Bill, 200}})
        reward.OriginUIItemInfos.push_back(RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(id, count)));
    return VOMallOpenBoxGiftForm{2, reward};
}

void MallOpenBoxGiftForm::Bind()
{
    BindClick("bg", [this] { BgClick(); });
    // The card opens when a motion calls PlayNextAnim; no code here starts PlayCardOpen directly.
    At("mainPanel").OnMotionCall("PlayNextAnim", [this] { PlayCardOpen(); });
}

void MallOpenBoxGiftForm::OnOpened()
{
    const VOMallOpenBoxGiftForm& data = *Data<VOMallOpenBoxGiftForm>();
    constexpr const char* names[] = {"Green", "Blue", "Gold"};
    // An index outside 0 to 2 falls back to the nearest chest picture set.
    const char* name = names[std::clamp(data.BoxIndex, 0, 2)];
    for (int i = 0; i < 4; ++i)
        At(Format("mainPanel.chest.box_{0}", i)).SetPicture(Format("Ui_MallOpenBoxGift/box_{0}{1}", name, i));
    m_Popup = data.Reward;
    m_Reward = m_Popup.OriginUIItemInfos;
    At("mainPanel").SetPage("stage", ChestClosed);
    At("mainPanel.boxAmount").SetText(std::to_string(m_Reward.size()));
    At("mainPanel").Play("FormOpen", [this] {
        ShowCard();
        PlayBoxOpen();
    });
}

void MallOpenBoxGiftForm::PlayBoxOpen()
{
    PlayUISound(UISounds::Reward);
    At("mainPanel").SetPage("stage", ChestOpens);
    At("mainPanel").Play("BoxOpen");
}

void MallOpenBoxGiftForm::PlayCardOpen()
{
    At("mainPanel").SetPage("stage", CardShown);
    At("mainPanel.effect").PlayEffect();
    At("mainPanel").Play("CardOpen", [this] { AnimateOwned(); });
}

// Clicks are ignored while the form opens. A click during BoxOpen skips to the open card and stays
// there, so the player still sees it. A click during CardOpen or later goes on to the next card,
// or to the popup after the last one.
void MallOpenBoxGiftForm::BgClick()
{
    Widget& panel = At("mainPanel");
    if (panel.IsPlaying("FormOpen")) return;
    if (panel.IsPlaying("BoxOpen")) {
        panel.Finish("BoxOpen");
        // Finishes the card's motion as well, so one click is enough to reach the finished card.
        return panel.Finish("CardOpen");
    }
    if (panel.IsPlaying("CardOpen")) panel.Finish("CardOpen");
    if (m_Reward.empty()) {
        ShowGetReward(m_Popup);
        return Close();
    }
    ShowCard();
    PlayBoxOpen();
}

// Takes the first card off m_Reward and fills the widgets while the chest is still to open. With
// no card left it changes nothing.
void MallOpenBoxGiftForm::ShowCard()
{
    if (m_Reward.empty()) return;
    const VOUIItemInfo card = m_Reward.front();
    m_Reward.erase(m_Reward.begin());
    At("mainPanel.boxAmount").SetText(std::to_string(m_Reward.size()));
    At("mainPanel.card.item.iconBg").SetPicture(Format("Icon_Common/bg_prop_{0}", card.Quality));
    At("mainPanel.card.item.icon").SetPicture(card.Icon);
    At("mainPanel.card.itemName").SetText(card.ItemName);
    At("mainPanel.card.itemAmount").SetText(Format("x{0}", card.Number));
    // The items of all cards are already granted: subtract those on cards that are not shown yet.
    m_OwnedAfter = The<ItemManager>().GetItemNum(card.ID);
    for (const VOUIItemInfo& later : m_Reward) m_OwnedAfter -= later.ID == card.ID ? later.Number : 0;
    m_OwnedAfter = std::max(m_OwnedAfter, 0); // a card that was converted to another item can give a negative amount
    // Example: the player owns 10, this card holds 3 and a later card holds 2 of the same item.
    // Then m_OwnedAfter is 8 and m_OwnedBefore is 5.
    m_OwnedBefore = std::max(m_OwnedAfter - card.Number, 0);
    m_Limit = FragmentsForAStar(card);
    At("haveAmount").SetPage("type", m_Limit > 0);
    At("haveAmount").SetPage("max", m_Limit > 0 && m_OwnedAfter >= m_Limit);
    At("haveAmount.icon").SetPicture(card.Icon);
    // The previous card's counter may still be running and would write its amount over this
    // card's.
    m_Count.Kill();
    // Called only for its first step, which writes the amount before this card.
    AnimateOwned();
    m_Count.Kill(); // stop counting up; the counter restarts when the card has opened
}

void MallOpenBoxGiftForm::AnimateOwned()
{
    // Fragments show "8/20" and a bar that stops at full; other items, or a role at the highest
    // star, show the plain number.
    const auto write = [this](float owned) {
        At("haveAmount.amount")
            .SetText(m_Limit > 0 ? Format("{0}/{1}", int(owned), m_Limit) : std::to_string(int(owned)));
        if (m_Limit > 0) At("haveAmount.progress").SetAmount(std::min(owned / float(m_Limit), 1.f));
    };
    write(float(m_OwnedBefore));
    m_Count.Kill();
    // Takes 0.15 seconds per item, from 0.15 up to one second: 3 items take 0.45 seconds, and 7 or
    // more take the full second.
    const float seconds = std::clamp(float(m_OwnedAfter - m_OwnedBefore) * 0.15f, 0.15f, 1.f);
    // Shared by the tween's two functions, which still need the value after this method returns.
    auto owned = std::make_shared<float>(float(m_OwnedBefore));
    m_Count = engine::TweenTo(
                  m_Scope, [owned] { return *owned; }, [owned, write](float now) { write(*owned = now); },
                  float(m_OwnedAfter), seconds)
                  .RealTime();
}

}
