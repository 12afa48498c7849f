/*
 * Draws item cells and switches a granted item to what the player really got. Refresh shows the
 * original item and remembers the final one; PlayEffect later redraws the cell if the two differ.
 * Clicks and FlyingItem use the final item from the start.
 */
#include "game/meta/items/prop_item.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/items.h"
#include "game/core/queries.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/pictures.h"
#include "game/ui/number_text.h"

namespace game {

void ItemBase::SetItemType(const VOUIItemInfo& item, int propSituation)
{
    Root().SetPage("isFarst", propSituation);
    // The cell's controller "rewardType" has no page for boxes.
    if (item.Type <= UIItemTypeEnum::WeaponDebris) Root().SetPage("rewardType", int(item.Type));
}

void PropItem::Bind()
{
    BindClick("", [this] { OnClickItem(); });
}

void PropItem::Show(const VOItemInfo& item) { Show(RewardUtility::VOItemInfoToVOUIItemInfo(item)); }

void PropItem::Refresh(const VOUIItemInfo& originItem, const VOUIItemInfo* newItem, int propSituation)
{
    m_PropSituation = propSituation;
    // Without a replacement the original is stored as the final item. The comparison then finds no
    // change, and PlayEffect does nothing.
    m_NewItem = newItem ? *newItem : originItem;
    m_IsChange =
        m_NewItem.Type != originItem.Type || m_NewItem.ID != originItem.ID || m_NewItem.Number != originItem.Number;
    SetItemType(originItem, propSituation);
    SetItemShow(originItem);
}

void PropItem::PlayEffect()
{
    if (!m_IsChange) return;
    SetItemType(m_NewItem, m_PropSituation);
    SetItemShow(m_NewItem);
}

void PropItem::SetItemShow(const VOUIItemInfo& item)
{
    const bool isHero = item.Type == UIItemTypeEnum::Role;
    // Quality 4 gives two stars and quality 5 gives three. Quality 3 would give one, so it falls
    // under the limit and gives none.
    At("str").SetCells(isHero && item.Quality > 3 ? item.Quality - 2 : 0); // a single star is not shown
    At("iconBg").SetPicture(Pictures::Frame(item.Quality));
    At("icon").SetPicture(item.Icon);
    // The flag serves as the opacity: true is 1, false is 0.
    At("isVip").SetAlpha(item.IsVip);

    // Starts with the general number format and then replaces it for special items: the two advert
    // passes show a text instead of an amount, and diamonds show all their digits.
    std::string number = UIExtension::GetString(item.ShowNumber);
    const auto isItem = [&](ItemIdEnum id) { return !isHero && item.ID == int(id); }; // hero ids and item ids overlap
    if (isItem(ItemIdEnum::NormalFreeAd)) number = engine::Text("text_item_Adblock_normalchapter");
    if (isItem(ItemIdEnum::DifficultFreeAd)) number = engine::Text("text_item_Adblock_hardchapter");
    if (isItem(ItemIdEnum::Diamond)) number = std::to_string(item.ShowNumber);
    At("number").SetText(number);
}

void PropItem::SetShowNumber(bool isShown) { At("number").SetVisible(isShown); }

void PropItem::OnClickItem()
{
    // Keeps a click during a guide step from opening a details page over it.
    if (IsGuiding()) return;
    PlayUISound(UISounds::Details);
    // Opens the details of the final item, even if the cell still shows the original.
    ShowReward(m_NewItem);
}

void PropDetailsItem::SetShow(const VOUIItemInfo& item)
{
    SetItemType(item, 0);
    At("iconBg").SetPicture(Pictures::Frame(item.Quality));
    At("icon").SetPicture(item.Icon);
    At("number").SetVisible(false);
}

}
