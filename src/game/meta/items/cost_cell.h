#pragma once
#include "game/save/views/item_view.h"
#include "game/ui/view.h"

#include <vector>

namespace game {

enum class UIFormId;

// What a step costs: held over needed, over the template CostCell. A touch tells what it is and, if there are too
// few, where to get more.
class CostCell : public View {
public:
    using View::View;
    std::vector<UIFormId> CloseForm; // when the player follows a way to more

    void Show(const VOItemInfo& cost, int spare = 0); // red unless so many are left

private:
    void Bind() override;
    VOItemInfo m_Cost;
};

}
