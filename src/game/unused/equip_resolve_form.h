#pragma once
#include "game/ui/view.h"

namespace game {

// A draft of a page for taking equipment apart. Nothing opens it, and it changes no items of the player.
class EquipResolveForm : public View {
public:
    using View::View;

protected:
    void Bind() override;
    void OnOpened() override;

private:
    void Show(bool areChosen);
    std::vector<int> m_Equipment;
};

}
