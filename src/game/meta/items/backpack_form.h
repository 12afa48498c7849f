#pragma once
#include "game/meta/items/prop_item.h"
#include "game/ui/window_form.h"

#include <functional>
#include <vector>

namespace game {

// An item in the bag. A box to choose from opens; all else shows its details.
class BackpackItem : public PropItem {
public:
    using PropItem::PropItem;
    std::function<void(int boxId)> OpenSelectBox;

private:
    void OnClickItem() override;
};

// What the choice amounts to, and the last word.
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

// Each box becomes one thing of the player's choice. A single box is opened by choosing, several are shared out.
class SelectBoxPopup : public View {
public:
    using View::View;
    void Open(int boxId);
    void OnSelectBoxExchange(); // what was chosen is given: the other boxes stay, with nothing chosen

private:
    void Bind() override;
    void Refresh() override;
    void SelectBox(VOSelectBoxItemInfo& choice); // the only box
    void Add(VOSelectBoxItemInfo& choice, int count);
    void UseBox();

    VOSelectBoxPopupInfo m_Data;
    SelectBoxConfirmPopup* m_ConfirmPopup = nullptr;
};

// All that the player carries.
class BackpackForm : public WindowForm {
private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void CloseBtn() override;
    SelectBoxPopup* m_SelectBoxPopup = nullptr;
};

}
