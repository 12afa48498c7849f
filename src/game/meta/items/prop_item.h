#pragma once
#include "game/save/views/item_view.h"
#include "game/ui/view.h"

namespace game {

// The small square that shows a reward or an item, over the template ItemCell.
class ItemBase : public View {
public:
    using View::View;
    void SetItemType(const VOUIItemInfo& item, int propSituation);

protected:
    VOUIItemInfo m_NewItem; // what it became
    bool m_IsChange = false;
};

// With its number; a click shows details.
class PropItem : public ItemBase {
public:
    using ItemBase::ItemBase;
    void Show(const VOUIItemInfo& item) { Refresh(item, nullptr, item.PropSituation); }
    void Show(const VOItemInfo& item);
    // Shows what was drawn; PlayEffect turns it into what was granted.
    void Refresh(const VOUIItemInfo& originItem, const VOUIItemInfo* newItem, int propSituation);
    void PlayEffect();
    void SetItemShow(const VOUIItemInfo& item);
    void SetShowNumber(bool isShown);
    const VOUIItemInfo* FlyingItem() const override { return &m_NewItem; }

protected:
    virtual void OnClickItem();

private:
    void Bind() override;
    int m_PropSituation = 0;
};

// Without a number, on the page of its details.
class PropDetailsItem : public ItemBase {
public:
    using ItemBase::ItemBase;
    void SetShow(const VOUIItemInfo& item);
};

}
