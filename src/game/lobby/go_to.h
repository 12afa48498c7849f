#pragma once
#include "game/core/enums/items.h"
#include "game/data/cell_types.h"

#include <string>
#include <vector>

// Leads the player to pages, for example to get missing items or to do a task.
namespace game {

enum class UIFormId;

enum class Jump { // the pages that GoTo can open
    None,
    Chapter, // opens the team page for the newest normal stage
    HardChapter,
    Map, // the lobby's chapter map, in normal difficulty
    HardMap,
    Tasks,
    OffLine,
    Signin,
    Bag,
    MoneyMission,
    ExpMission,
    BreakthroughMission,
    TrialLand,
    Adventure, // from here on: pages of the lobby
    Relics,
    Roles,
    Recruit,
    HeroShop, // from here on: tabs of the shop, some scrolled to an entry
    WeaponShop,
    StarShop,
    MaterialShop,
    SkillShop,
    KeyShop,
    BoxShop,
    VideoShop,
    DiamondShop,
    TrialLandShop,
    BattlePass, // the first battle pass that is unlocked
    StarPass,
    BreakthroughPass,
    SkillPass
};

// Opens the page, then closes the forms in `close`. False: the page is locked, and a tip says what unlocks it.
bool GoTo(Jump to, const std::vector<UIFormId>& close = {});
bool CanGoTo(Jump to); // true: the page is neither locked nor hidden, so GoTo can open it

// Returns the sources of an item, from its row: [text, PropGetWayEnum].
IntLists GetItemGotoInfo(int itemId);
// Returns what the player must do to unlock this source of items; empty: unlocked.
std::string WhyLocked(int gotoType);
// Opens the page of an item's source. If `closeForm` is not empty, also closes these forms and the item's details.
bool GoToForm(int gotoType, const std::vector<UIFormId>& closeForm = {});

// True: the player has at least `count` of this item. False: shows the sources of the item; if the player opens a
// source, the forms in `close` close.
bool RequireItems(ItemIdEnum item, int count, const std::vector<UIFormId>& close = {});

}
