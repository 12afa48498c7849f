/*
 * Draws the bag and lets the player open choice boxes. A click on a box goes from BackpackItem
 * through OpenSelectBox to SelectBoxPopup, which loads the box from ItemManager and counts the
 * choices in m_Data. UseBox hands those choices to SelectBoxConfirmPopup, whose Confirm asks
 * ItemManager for the exchange. The answer comes back as DBSelectBoxExchangeEvent: BackpackForm
 * then redraws the list, and the popup closes or goes on with the boxes that are left.
 */
#include "game/meta/items/backpack_form.h"

#include "game/core/asset_ids.h"
#include "game/core/enums/items.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_popup.h"

namespace game {

void BackpackItem::OnClickItem()
{
    if (m_NewItem.Type != UIItemTypeEnum::SelectBox) return PropItem::OnClickItem();
    PlayUISound(UISounds::Details);
    if (OpenSelectBox) OpenSelectBox(m_NewItem.ID);
}

// ---- Confirmation

void SelectBoxConfirmPopup::Bind()
{
    // Cancelling only hides this popup. The counts in SelectBoxPopup stay as they were, so the
    // player can go on from the same choice.
    for (const char* button : {"bg", "panel.cancel"})
        BindClick(button, UISounds::Details, [this] { SetVisible(false); });
    BindClick("panel.confirm", UISounds::Details, [this] { Confirm(); });
}

void SelectBoxConfirmPopup::Open(const VOSelectBoxPopupInfo& data)
{
    m_BoxId = data.BoxId;
    // Each choice uses up one box, so the number of choices is also the number of boxes to pay.
    m_BoxNum = data.SelectNum;
    m_Reward.clear();
    for (const VOSelectBoxItemInfo& choice : data.AllReward) {
        // Multiplies the reward by the times it was chosen: a reward of 10 chosen 3 times becomes
        // one entry of 30. Rewards that were not chosen are left out.
        if (choice.SelectNum > 0) m_Reward.emplace_back(choice.Reward.Id, choice.Reward.Num * choice.SelectNum);
    }
    SetVisible(true);
    At("panel").Play("OpenAni");
    InvalidateAsNew();
}

void SelectBoxConfirmPopup::Refresh() { FillList<PropItem>("panel.list", m_Reward, PopIn(0.1f)); }

void SelectBoxConfirmPopup::Confirm() { The<ItemManager>().UseSelectBox(m_BoxId, m_BoxNum, m_Reward); }

// ---- Choice of rewards

void SelectBoxPopup::Bind()
{
    m_ConfirmPopup = &Panel<SelectBoxConfirmPopup>("confirmPopup");
    BindClick("bg", UISounds::Details, [this] { SetVisible(false); });
    BindClick("panel.use", UISounds::Details, [this] { UseBox(); });
}

void SelectBoxPopup::Open(int boxId)
{
    m_Data = The<ItemManager>().GetSelectBoxInfo(boxId);
    m_ConfirmPopup->SetVisible(false);
    SetVisible(true);
    At("panel").Play("OpenAni");
    At("panel.selectList").SetScrollPosition(0);
    InvalidateAsNew();
}

void SelectBoxPopup::Refresh()
{
    const bool hasMany = m_Data.BoxNum > 1;
    Widget& panel = At("panel");
    panel.SetPage(hasMany);
    panel.At("boxname").SetText(m_Data.BoxName);
    panel.At("icon").SetPicture(m_Data.BoxIcon);
    panel.At("iconBg").SetPicture(m_Data.BoxLevel);
    panel.At("number").SetText(Format("{0}/{1}", m_Data.SelectNum, m_Data.BoxNum));
    // Stays disabled until something is chosen, so this button cannot ask to open zero boxes.
    panel.At("use").SetEnabled(m_Data.SelectNum > 0);
    const auto draw = [&](Widget& cell, const VOSelectBoxItemInfo& choice, int index) {
        const size_t i = size_t(index);
        ViewOf<PropItem>(cell.At("reward")).Show(choice.Reward);
        cell.SetPage(hasMany);
        cell.At("name").SetText(choice.Reward.Name);
        cell.At("num").SetText(std::to_string(choice.SelectNum));
        // The buttons keep an index, not a reference to the choice, because Open replaces m_Data
        // and with it the elements of AllReward.
        cell.At("add").OnClick([this, i] { Add(m_Data.AllReward[i], 1); });
        cell.At("reduce").OnClick([this, i] { Add(m_Data.AllReward[i], -1); });
        cell.At("selectBtn").OnClick([this, i] { SelectBox(m_Data.AllReward[i]); });
    };
    FillList("panel.selectList", m_Data.AllReward, draw, PopIn(0.1f));
}

void SelectBoxPopup::SelectBox(VOSelectBoxItemInfo& choice)
{
    // Clears an earlier choice first, as it remains after a cancelled confirmation. Both counts
    // then become 1, which keeps the total equal to the sum of the choices.
    for (VOSelectBoxItemInfo& other : m_Data.AllReward) other.SelectNum = 0;
    m_Data.SelectNum = choice.SelectNum = 1;
    PlayUISound(UISounds::Details);
    Refresh();
    UseBox();
}

void SelectBoxPopup::Add(VOSelectBoxItemInfo& choice, int count)
{
    PlayUISound(UISounds::Details);
    // Neither a single count may fall below 0 nor the total exceed the boxes owned. With 3 boxes
    // and 3 choices, another +1 gives 4 and is ignored; the player must reduce a choice first.
    if (choice.SelectNum + count < 0 || m_Data.SelectNum + count > m_Data.BoxNum) return;
    choice.SelectNum += count;
    m_Data.SelectNum += count;
    Refresh();
}

void SelectBoxPopup::UseBox() { m_ConfirmPopup->Open(m_Data); }

void SelectBoxPopup::OnSelectBoxExchange()
{
    m_ConfirmPopup->SetVisible(false);
    // If all boxes were opened, the popup closes. Otherwise it subtracts them itself, without
    // asking ItemManager again: 5 boxes with 2 opened leave 3.
    if (m_Data.BoxNum <= m_Data.SelectNum) return SetVisible(false);
    m_Data.BoxNum -= m_Data.SelectNum;
    m_Data.SelectNum = 0;
    for (VOSelectBoxItemInfo& choice : m_Data.AllReward) choice.SelectNum = 0;
    Refresh();
}

// ---- Bag page

void BackpackForm::Bind()
{
    // Must be set before OnOpened and the item clicks, which use the pointer without a check.
    m_SelectBoxPopup = &Panel<SelectBoxPopup>("selectPopup");
    BindClick("close", [this] { CloseBtn(); });
    OnSuccess<DBSelectBoxExchangeEvent>([this](const DBSelectBoxExchangeEvent&) {
        Refresh();
        m_SelectBoxPopup->OnSelectBoxExchange();
    });
}

void BackpackForm::OnOpened()
{
    m_SelectBoxPopup->SetVisible(false);
    At("main.list").SetScrollPosition(0);
}

void BackpackForm::Refresh()
{
    const auto items = The<ItemManager>().GetBackpackInfo();
    At("main").SetPage(items.empty());
    FillList(
        "main.list", items,
        [this](Widget& cell, const VOItemInfo& item) {
            auto& shown = ViewOf<BackpackItem>(cell.At("thing"));
            shown.OpenSelectBox = [this](int boxId) { m_SelectBoxPopup->Open(boxId); };
            shown.Show(item);
            // Marks choice boxes, because they also set the red dot of the lobby's bag button.
            cell.At("redTag").SetVisible(item.ItemType == ItemTypeEnum::SelcetBox);
        },
        QuickPopIn(0.2f));
}

void BackpackForm::CloseBtn()
{
    PlayUISound(UISounds::Details);
    Close();
}

}
