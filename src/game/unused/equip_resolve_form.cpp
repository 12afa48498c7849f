/*
 * Shows a list of ten numbered items, all selected when the form opens. The resolve button drops
 * the selected ones and refills the list with the rest, unselected.
 */
#include "game/unused/equip_resolve_form.h"

#include "game/core/asset_ids.h"

namespace game {

void EquipResolveForm::Bind()
{
    BindClick("closeButton", UISounds::Close, [this] { SetVisible(false); });
    BindClick("resolveButton", UISounds::Click, [this] {
        std::vector<int> remaining;
        for (size_t i = 0; i < m_Equipment.size(); ++i) {
            // Cell i belongs to m_Equipment[i], so the selection must be read before the list is
            // replaced and refilled.
            if (!At("ItemList").Cell(int(i)).At("n0").IsSelected()) remaining.push_back(m_Equipment[i]);
        }
        m_Equipment = remaining;
        Show(false);
    });
    BindTabs("equipListButton", {"1", "2", "3", "4", "5"}, [](int) {});
}

void EquipResolveForm::OnOpened()
{
    m_Equipment = {10, 9, 8, 7, 6, 5, 4, 3, 2, 1};
    SelectTab("equipListButton", 0);
    Show(true);
}

void EquipResolveForm::Show(bool areChosen)
{
    FillList("ItemList", m_Equipment, [areChosen](Widget& cell, int number) {
        cell.At("n0.title").SetText(std::to_string(number));
        cell.At("n0").SetSelected(areChosen);
        cell.At("n0").OnClick([] { engine::Log(engine::Level::Info, "点击了道具"); });
    });
}

}
