#pragma once
#include "game/core/enums/items.h"
#include "game/data/cell_types.h"

#include <string>
#include <vector>

// Whoever lacks something, or has something to do elsewhere, is led there.
namespace game {

enum class UIFormId;

enum class Jump {
    None,
    Chapter, // the team's page before the newest stage
    HardChapter,
    Map, // the chapter's map
    HardMap,
    Tasks,
    OffLine,
    Signin,
    Bag,
    MoneyMission,
    ExpMission,
    BreakthroughMission,
    TrialLand,
    Adventure, // the lobby's own pages
    Relics,
    Roles,
    Recruit,
    HeroShop, // the shop's, some at an entry
    WeaponShop,
    StarShop,
    MaterialShop,
    SkillShop,
    KeyShop,
    BoxShop,
    VideoShop,
    GemShop,
    TrialLandShop,
    BattlePass, // whichever fits
    StarPass,
    BreakthroughPass,
    SkillPass
};

// Opens the place, then closes these forms. False: it is shut, and a tip says what opens it.
bool GoTo(Jump to, const std::vector<UIFormId>& close = {});
bool IsOpen(Jump to); // GoTo would open it

// A way of an item, as its row names them: [text, PropGetWayEnum]. What closes others closes the item's details too.
IntLists GetItemGotoInfo(int itemId);
std::string WhyShut(int gotoType); // what opens this way, for the player; "" when it is open
bool GoToForm(int gotoType, const std::vector<UIFormId>& closeForm = {});

// Has the player so many? If not, he is shown where to get more; going there closes these forms.
bool Afford(ItemIdEnum item, int count, const std::vector<UIFormId>& close = {});

}
