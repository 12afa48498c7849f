#include "game/scene/register.h"

#include "engine/base/registry.h"
#include "game/scene/multi_lits.h"
#include "game/scene/style_scenes_setting.h"

namespace game {

void RegisterScene(engine::Registry<engine::Component>& components)
{
    components.Add<MultiLitsContainer>("MultiLitsContainer");
    components.Add<MultiLitsSet>("MultiLitsSet");
    components.Add<MultiLitsTag>("MultiLitsTag");
    components.Add<StyleScenesSetting>("StyleScenesSetting");
}

}
