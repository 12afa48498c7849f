#pragma once
#include "game/save/views/item_view.h"
#include "game/ui/view.h"

#include <vector>

namespace game {

enum class UIFormId;

// Shows the price of an action as "owned/needed", using the template CostCell. A click shows the item's details and,
// if the player has too few, where to get more.
class CostCell : public View {
public:
    using View::View;
    std::vector<UIFormId> CloseForm; // pages to close when the player jumps to a source of this item

    void Show(const VOItemInfo& cost, int spare = 0); // the amount is red if fewer than `spare` items would remain

private:
    void Bind() override;
    VOItemInfo m_Cost;
};

}
