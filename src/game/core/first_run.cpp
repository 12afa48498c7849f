#include "game/core/first_run.h"

#include "engine/app/settings.h"
#include "game/core/constants.h"
#include "game/core/names.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"

namespace game {

void PrepareInitData()
{
    auto& settings = The<engine::Settings>();
    if (settings.Has(Constant::Setting::IsDataInited)) return;
    GetDRGameBasic(); // read before the flag, so that a broken table costs nothing
    settings.Set(Constant::Setting::IsDataInited, true);
    settings.Save();
}

}
