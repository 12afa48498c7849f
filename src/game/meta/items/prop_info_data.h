#pragma once
#include "game/core/form_ids.h"
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

// What the page of an item's details is opened with.
struct PropInfoFormData {
    VOUIItemInfo ItemInfo;
    bool ShowGoTo = false;           // where to get it, in place of what it is
    std::vector<UIFormId> CloseForm; // when the player goes there
};

}
