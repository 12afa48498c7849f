#pragma once
#include "game/ui/view.h"

namespace game {

// A draft: equipment is chosen and taken apart. Nothing leads there, and no item of the player's is touched.
class EquipResolveForm : public View {
public:
    using View::View;

protected:
    void Bind() override;
    void Opened() override;

private:
    void Show(bool areChosen);
    std::vector<int> m_Equipment;
};

}
