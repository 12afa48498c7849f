#pragma once
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

enum class UIFormId;

// Data passed to Open for PropInfoForm.
struct PropInfoFormData {
    VOUIItemInfo ItemInfo;
    bool ShowGoTo = false;           // true: shows the sources of the item, not its description
    std::vector<UIFormId> CloseForm; // pages to close when the player jumps to a source of the item
};

}
