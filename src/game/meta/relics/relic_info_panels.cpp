/*
 * Fills the popups that show a relic's details, its three star versions and its next level.
 * Opening a popup stores the relic or its merge data in the object, and the buttons bound earlier
 * read that stored state when clicked. Wearing and merging from the details popup are left to
 * callbacks of the owner, while removing a relic and confirming a merge call RelicManager
 * directly. The derived popups extend the base by calling its Bind first and then adding their own
 * buttons or tabs.
 */
#include "game/meta/relics/relic_info_panels.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/form_ids.h"
#include "game/data/rows/relics.h"
#include "game/meta/relics/relic_item.h"
#include "game/meta/relics/relic_manager.h"

namespace game {

using engine::Text;

namespace {

std::string NameOf(const VORelicItemInfo& relic)
{
    // The name depends on the relic's type, so relics that differ just in stars or quality share
    // it.
    return Text("text_RelicEquipment_" + std::to_string(relic.RelicType));
}
std::string PropertyText(int key, float value) { return Text("text_RelicProperties_" + std::to_string(key), value); }

}

// ---- Details

void RelicInfoPopupPanelBase::Bind()
{
    // The popup starts hidden and appears when Open is called.
    SetVisible(false);
    for (const char* path : {"bg", "panel.close"}) BindClick(path, UISounds::Click, [this] { Close(); });
}

void RelicInfoPopupPanelBase::Open(const VORelicItemInfo& relic)
{
    // Kept for the button handlers of derived classes, which run after this call has returned.
    m_Relic = relic;
    const VORelicPropertyInfo info(relic);
    SetVisible(true);
    At("panel.TipsTitle.TitleText").SetText(NameOf(relic));
    At("panel.combatPower").SetText(Format("{0}：{1}", Text("text_role_1_title_combat"), info.CombatPower));
    ViewOf<RelicItem>(At("panel.relicItem")).Show(relic);
    // Keys and values are parallel lists: the value at `index` belongs to the key at the same
    // position.
    FillList("panel.propertyList", info.PropertyKey, [&](Widget& cell, int key, int index) {
        cell.At("text").SetText(PropertyText(key, info.PropertyValue[size_t(index)]));
    });
    // The first entry is the hero and the rest are talents, so {7, 2, 3} gives 2 and 3. The list
    // must hold at least the hero's entry.
    const std::vector<int> talents(relic.RoleAndTalentId.begin() + 1, relic.RoleAndTalentId.end());
    At("panel").SetPage("talents", !talents.empty());
    FillList("panel.talentList", talents, [role = relic.RoleId](Widget& cell, int talent) {
        cell.At("icon").SetPicture(RelicTalentPicture(talent));
        // Captures both ids by value, because the click comes after the local list is gone.
        cell.OnClick([role, talent] {
            PlayUISound(UISounds::Click);
            The<engine::Forms>().Open(UIFormId::RelicTalentInfoForm,
                                      RelicTalentInfoData{role, RelicTalentTypeEnum(talent)});
        });
    });
}

void RelicWearInfoPopupPanel::Bind()
{
    RelicInfoPopupPanelBase::Bind();
    BindClick("panel.wear", UISounds::Click, [this] {
        // The callback decides whether the popup closes; false leaves it open. The owner has to
        // set OnWear and OnLevelUp before a click, as calling an empty std::function throws.
        if (OnWear(m_Relic)) Close();
    });
    BindClick("panel.upLevel", UISounds::Click, [this] {
        if (OnLevelUp(m_Relic)) Close();
    });
    BindClick("panel.uninstall", UISounds::Click, [this] {
        The<RelicManager>().RelicUninstall(m_Relic.Id);
        Close();
    });
}

void RelicWearInfoPopupPanel::Open(const VORelicItemInfo& relic, bool isWorn)
{
    RelicInfoPopupPanelBase::Open(relic);
    // Chooses the page for a worn or an unworn relic, after the base has filled the common
    // content.
    At("panel").SetPage("state", isWorn);
}

void RelicPokedexItemPopupPanel::Bind()
{
    RelicInfoPopupPanelBase::Bind();
    // Reads the id from m_RelicList at the time of the click and refills the same popup with that
    // version.
    BindTabs("panel", {"star_0", "star_1", "star_2"},
             [this](int star) { RelicInfoPopupPanelBase::Open(VORelicItemInfo(m_RelicList[star])); });
}

void RelicPokedexItemPopupPanel::Open(const VORelicItemInfo& relic)
{
    m_RelicList[2] = relic.Id;
    // Walks down the chain from three stars: index 1 comes from the row at index 2, then index 0
    // from the row at index 1. The order 1, 0 matters, because each step needs the id found before
    // it.
    for (const int star : {1, 0}) m_RelicList[star] = GetDRRelicStarLevelLibById(m_RelicList[star + 1]).Previouslevel;
    // Comes last, since the tab handler reads the list and does the actual opening.
    SelectTab("panel", 2);
}

// ---- Merging

void RelicLevelUpPopupPanel::Bind()
{
    SetVisible(false);
    for (const char* path : {"bg", "panel.close"}) BindClick(path, UISounds::Click, [this] { SetVisible(false); });
    // Bound without a sound, because the handler picks one depending on whether there are enough
    // copies.
    BindClick("panel.levelUp", [this] {
        const bool isEnough = m_Data.HaveNumber >= m_Data.LevelUpConsume;
        PlayUISound(isEnough ? UISounds::Click : UISounds::Refused);
        if (isEnough) The<RelicManager>().RelicLevelUp(m_Data.CurrentRelicInfo.Id);
    });
}

void RelicLevelUpPopupPanel::Open(const VORelicItemInfo& relic)
{
    // The number of copies is a snapshot from this moment. RelicLevelUp counts again before it
    // merges.
    m_Data = VORelicLevelUpInfo(VORelicPropertyInfo(relic), The<RelicManager>().GetHaveRelicNumber(relic.Id));
    SetVisible(true);
    At("panel.TipsTitle.TitleText").SetText(NameOf(relic));
    At("panel.tip").SetText(Text("text_equip_Samequality", m_Data.HaveNumber, m_Data.LevelUpConsume));
    At("panel").SetPage(m_Data.HaveNumber >= m_Data.LevelUpConsume);
    ViewOf<RelicItem>(At("panel.currentRelic")).Show(m_Data.CurrentRelicInfo);
    ViewOf<RelicItem>(At("panel.nextRelic")).Show(m_Data.NextRelicInfo);
    FillList("panel.property", m_Data.CurrentPropertyKey, [this](Widget& cell, int key, int index) {
        const size_t i = size_t(index);
        cell.At("current").SetText(PropertyText(key, m_Data.CurrentPropertyValue[i]));
        // The next level must list at least as many properties as the current one; `at` throws if
        // it does not.
        cell.At("next").SetText(PropertyText(m_Data.NextPropertyKey.at(i), m_Data.NextPropertyValue.at(i)));
    });
    At("panel.resList").SetCells(m_Data.LevelUpConsume, [this](int copyIndex, Widget& cell) {
        ViewOf<RelicItem>(cell.At("relic")).Show(m_Data.CurrentRelicInfo);
        // Greys out missing copies. With 2 of 3 owned, cells 0 and 1 stay coloured and cell 2
        // turns grey.
        cell.SetGrey(copyIndex >= m_Data.HaveNumber);
    });
}

}
