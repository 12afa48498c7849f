#pragma once
#include "game/save/views/item_view.h"
#include "game/ui/view.h"

namespace game {

// A small square cell that shows a reward or an item, using the template ItemCell.
class ItemBase : public View {
public:
    using View::View;
    void SetItemType(const VOUIItemInfo& item, int propSituation);

protected:
    VOUIItemInfo m_NewItem; // the item that was granted; can differ from the item that the cell shows first
    bool m_IsChange = false;
};

// A cell with the item's amount. A click shows the details.
class PropItem : public ItemBase {
public:
    using ItemBase::ItemBase;
    void Show(const VOUIItemInfo& item) { Refresh(item, nullptr, item.PropSituation); }
    void Show(const VOItemInfo& item);
    // Shows `originItem`. PlayEffect later replaces it with `newItem`, which the player got instead; null: no change.
    void Refresh(const VOUIItemInfo& originItem, const VOUIItemInfo* newItem, int propSituation);
    void PlayEffect();
    void SetItemShow(const VOUIItemInfo& item);
    void SetShowNumber(bool isShown);
    const VOUIItemInfo* FlyingItem() const override { return &m_NewItem; }

protected:
    using ItemBase::Refresh; // the inherited Refresh() without parameters
    virtual void OnClickItem();

private:
    void Bind() override;
    int m_PropSituation = 0;
};

// A cell without an amount, for the page with an item's details.
class PropDetailsItem : public ItemBase {
public:
    using ItemBase::ItemBase;
    void SetShow(const VOUIItemInfo& item);
};

}
