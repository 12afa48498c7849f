/*
 * Builds the icon path and looks up the name and description from a feature's id: LevelFunction
 * uses the unlock set, and other reward types fall through to the upgrade set.
 */
#include "game/meta/items/level_words.h"

#include "engine/app/texts.h"
#include "game/data/shapes.h"

namespace game {

using engine::Text;

LevelWords WordsOf(int rewardType, int functionId)
{
    const std::string id = std::to_string(functionId);
    if (rewardType == LevelFunction)
        return {"Icon_Common/icon_function_" + id, Text("text_Unlocktitle_" + id),
                Text("text_Unlockdescription_" + id)};
    return {"Icon_Common/icon_functionLevel_" + id, Text("text_Upgradetitle_" + id),
            Text("text_Upgradedescription_" + id)};
}

}
