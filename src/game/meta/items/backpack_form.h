#pragma once
#include "game/meta/items/prop_item.h"
#include "game/ui/window_form.h"

#include <functional>
#include <vector>

namespace game {

// An item in the bag. A click on a choice box opens the choice popup; other items show their details.
class BackpackItem : public PropItem {
public:
    using PropItem::PropItem;
    std::function<void(int boxId)> OpenSelectBox;

private:
    void OnClickItem() override;
};

// Lists the chosen rewards and asks the player to confirm.
class SelectBoxConfirmPopup : public View {
public:
    using View::View;
    void Open(const VOSelectBoxPopupInfo& data);

private:
    void Bind() override;
    void Refresh() override;
    void Confirm();
    int m_BoxId = 0, m_BoxNum = 0;
    std::vector<VOItemInfo> m_Reward;
};

// Lets the player choose one reward for each box. With a single box, a click on a reward chooses it; with several
// boxes, each reward has a counter.
class SelectBoxPopup : public View {
public:
    using View::View;
    void Open(int boxId);
    // Called after the chosen rewards were granted: keeps the remaining boxes and clears the choice.
    void OnSelectBoxExchange();

private:
    void Bind() override;
    void Refresh() override;
    void SelectBox(VOSelectBoxItemInfo& choice); // chooses the reward of a single box; for several boxes, see Add
    void Add(VOSelectBoxItemInfo& choice, int count);
    void UseBox();

    VOSelectBoxPopupInfo m_Data;
    SelectBoxConfirmPopup* m_ConfirmPopup = nullptr;
};

// Shows all items that the player owns.
class BackpackForm : public WindowForm {
private:
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void CloseBtn() override;
    SelectBoxPopup* m_SelectBoxPopup = nullptr;
};

}
