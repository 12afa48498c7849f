#include "game/core/register.h"

#include "engine/app/entity.h"
#include "engine/app/forms.h"
#include "engine/base/registry.h"
#include "game/core/names.h"
#include "game/data/register.h"

namespace game {

void RegisterAll() { RegisterRows(The<engine::Registry<DataRow>>()); }

}
