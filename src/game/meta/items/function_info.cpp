/*
 * Builds a feature's icon path and texts from its id; reward types other than LevelFunction count
 * as upgrades, so id 7 then gives "icon_functionLevel_7" and "text_Upgradetitle_7".
 */
#include "game/meta/items/function_info.h"

#include "engine/app/texts.h"
#include "game/data/cell_readers.h"

namespace game {

VOFunctionInfo::VOFunctionInfo(int rewardType, int functionId)
{
    const std::string id = std::to_string(functionId);
    const bool isNew = rewardType == LevelFunction;
    FunctionIcon = (isNew ? "Icon_Common/icon_function_" : "Icon_Common/icon_functionLevel_") + id;
    Name = engine::Text((isNew ? "text_Unlocktitle_" : "text_Upgradetitle_") + id);
    Content = engine::Text((isNew ? "text_Unlockdescription_" : "text_Upgradedescription_") + id);
}

}
