/*
 * Spends a simulated player's trunk keys and puts relics on heroes by pressing the same widgets as
 * a real player. The item and relic managers decide what is worth pressing; the presses make the
 * changes, so the managers are asked again after each step. The player goes from the menu to the
 * relic page, opens trunks, then visits the page of each hero who has something to do, and ends on
 * the battle page.
 */
#include "engine/app/forms.h"
#include "engine/gui/widget.h"
#include "game/core/form_ids.h"
#include "game/dev/press.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/relics/relic_manager.h"
#include "game/save/records/activity_records.h"
#include "players/game.h"

#include <algorithm>

using namespace game;
using engine::The;

// Uses all keys to open trunks, ten at a time if possible; then these heroes wear the relics.
void Game::OpenTrunks(const std::vector<int>& heroes)
{
    if (!IsUnlocked(Function::Relic)) return;
    auto& forms = The<engine::Forms>();
    const std::string trunks = "RelicForm.boxPanel.";
    PressAndWait("MenuForm.bottomCom.relic", 1);
    for (int kind = 0; kind < 3; ++kind) {
        const int key = CopperKeyId + kind;
        // The trunk is selected once for its kind of key, and the buttons in the loop then apply
        // to it.
        if (The<ItemManager>().GetItemNum(key) > 0)
            PressAndWait(trunks + "boxKey.boxType_" + std::to_string(kind), 0.2f);
        // The count is read again on each pass, so the loop ends only when the presses have used
        // up the keys. With 23 keys: btn_1 twice, then btn_0 three times.
        while (const int remaining = The<ItemManager>().GetItemNum(key)) {
            PressAndWait(trunks + (remaining < 10 ? "openBtnCom.btn_0" : "openBtnCom.btn_1"), 0.1f);
            WaitForForm(UIFormId::RelicGetPopupForm);
            forms.Close(UIFormId::RelicGetPopupForm); // a touch beside the relics closes the page
            PressAndWait("", 0.5f);
        }
    }
    if (The<RelicManager>().HasBoxLevelReward()) {
        PressAndWait(trunks + "progress.receiveBtn", 2);
        forms.Close(UIFormId::CommonGetRewardForm);
        PressAndWait("", 0.5f);
    }
    PressAndWait("RelicForm.switch.wearRelic", 1);
    for (const int hero : heroes) WearRelics(hero);
    PressAndWait("MenuForm.bottomCom.battle", 1);
}

void Game::WearRelics(int hero)
{
    auto& relics = The<RelicManager>();
    // Returns before the hero's page opens, so there is no page to leave.
    if (!relics.RoleIsRelicWear(hero) && !relics.CanRelicLevelUp(hero)) return;
    const std::string page = "RelicWearForm.mainPanel.";
    PressAndWait("RelicForm.rolePanel.role.Role_" + std::to_string(hero), 1);
    if (relics.CanRelicLevelUp(hero)) {
        PressAndWait(page + "allUp", 1);
        The<engine::Forms>().Close(UIFormId::RelicGetPopupForm);
        PressAndWait("", 0.5f);
    }
    // Each pass fills one pocket. Pockets and bag are read anew, because the relic just worn
    // changes both.
    while (relics.RoleIsRelicWear(hero)) {
        const auto pockets = relics.GetRelicWearInfo(hero).GridList;
        const auto empty = std::find_if(pockets.begin(), pockets.end(), [](const auto& pocket) {
            return pocket.GridStatus == DBRelicGridInfo::Empty;
        });
        const auto bag = relics.GetRoleAllRelicInfo(hero);
        // Takes the first relic whose type is in none of the filled pockets, so a hero never gets
        // a second one of the same type here.
        const auto other = std::find_if(bag.begin(), bag.end(), [&](const VOBagRelicItemInfo& copy) {
            return std::none_of(pockets.begin(), pockets.end(), [&](const VORelicGridInfo& pocket) {
                return pocket.GridStatus == DBRelicGridInfo::Filled &&
                       pocket.RelicInfo.RelicType == copy.RelicItem.RelicType;
            });
        });
        if (empty == pockets.end() || other == bag.end()) break;
        // The position in the bag serves as the widget's number, so the page must list the relics
        // in the order of GetRoleAllRelicInfo.
        const std::string relic = page + "relicBag.relic_" + std::to_string(other - bag.begin()) + ".relic";
        if (!CanPress(WidgetAt(relic))) break; // relic is below the visible part of the list
        PressAndWait(relic, 0.5f);
        PressAndWait("RelicWearForm.reilcInfoPanel.panel.wear", 0.5f);
        PressAndWait(page + "relicGrid.grid_" + std::to_string(empty->GridId) + ".wearBtn", 0.5f);
    }
    PressAndWait(page + "returnBtn", 1);
}
