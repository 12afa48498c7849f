#pragma once
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

enum class UIFormId;

// What the page of an item's details is opened with.
struct PropInfoFormData {
    VOUIItemInfo ItemInfo;
    bool ShowGoTo = false;           // where to get it, in place of what it is
    std::vector<UIFormId> CloseForm; // when the player goes there
};

}
