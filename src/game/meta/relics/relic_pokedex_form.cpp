/*
 * Draws all relic types in groups by quality, with tabs that filter the groups. A tab change only
 * invalidates the form; Refresh then fetches the groups anew from RelicManager, drops those that
 * the tab excludes and fills the nested lists, so no relic data is kept between refreshes.
 * OnOpened arms the opening animation, which the next Refresh uses up.
 */
#include "game/meta/relics/relic_pokedex_form.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/meta/relics/relic_info_panels.h"
#include "game/meta/relics/relic_item.h"
#include "game/meta/relics/relic_manager.h"

namespace game {

void RelicPokedexForm::Bind()
{
    m_RelicInfoPopup = &Panel<RelicPokedexItemPopupPanel>("relicPopup");
    BindTabs("bottom", {"all", "type_1", "type_2", "type_3", "type_4", "type_5"}, [this](int) { Invalidate(); });
    BindCloseButton("returnBtn", UISounds::Click);
}

void RelicPokedexForm::OnOpened()
{
    m_RelicInfoPopup->SetVisible(false);
    SelectTab("bottom", 0);
    m_PlaysOpening = true;
}

void RelicPokedexForm::Refresh()
{
    auto groups = The<RelicManager>().GetRelicPokedexInfo();
    // Tab 0 keeps every group and tab n only quality n, so the order of the tabs in Bind must
    // match the quality numbers.
    const int quality = SelectedTab("bottom");
    std::erase_if(groups, [&](const auto& group) { return quality > 0 && group.RelicQuality != quality; });
    FillList("mainPanel.list", groups, [this](Widget& cell, const VORelicPokedexInfo& group) {
        cell.At("name").SetText(engine::Text("text_Atlas_" + std::to_string(group.RelicQuality)));
        cell.At("relicList").SetCells(int(group.Relic.size()), [&](int index, Widget& relicCell) {
            const VORelicItemInfo& relic = group.Relic[size_t(index)];
            ViewOf<RelicItem>(relicCell).Show(relic, false);
            // The relic is copied because groups ends with Refresh, long before a click.
            relicCell.OnClick([this, relic] {
                PlayUISound(UISounds::Click);
                m_RelicInfoPopup->Open(relic);
            });
        });
    });
    // The exchange clears the flag, so a later tab change doesn't replay the animation. With two
    // groups, min(3, 2) animates two cells.
    const int animatedCount =
        std::exchange(m_PlaysOpening, false) ? std::min(3, At("mainPanel.list").CellCount()) : 0;
    for (int i = 0; i < animatedCount; ++i) At("mainPanel.list").Cell(i).Play("OpenAni");
}

}
