/*
 * Turns table and text names into asset names and passes the assets' bytes to the engine's shared
 * stores.
 */
#include "game/data/read_tables.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "game/core/asset_names.h"
#include "game/core/engine_names.h"

namespace game {

void ReadTables(std::initializer_list<const char*> tables)
{
    // Tables are read in list order; an empty list reads nothing.
    for (const char* table : tables)
        The<engine::Tables>().Read(table,
                                   The<engine::Assets>().Bytes(AssetUtility::GetDataTableAsset(table)).value());
}

void ReadTexts()
{
    The<engine::Texts>().Read(
        The<engine::Assets>().Bytes(AssetUtility::GetLocalizationAsset("Localization")).value());
}

}
