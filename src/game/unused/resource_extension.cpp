/*
 * Loads templates asynchronously and reports each result through one of two callbacks; the variant
 * for effects only finds the asset name and hands over to the general one.
 */
#include "game/unused/resource_extension.h"

#include "engine/base/assets.h"
#include "game/core/asset_names.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"

namespace game {

void LoadPrefab(Scope& scope, const std::string& assetName, OnLoadPrefabSuccess success, OnLoadAssetFailure failure)
{
    const auto asset = The<engine::Assets>().Load<engine::Template>(assetName);
    // Captures copies, because the caller's arguments are gone when this runs.
    scope.When(asset, [=](const engine::Asset<engine::Template>& loaded) {
        if (loaded && success) success(*loaded.Get());
        if (!loaded && failure) failure(assetName);
    });
}

void LoadEffectPrefab(Scope& scope, int effectId, OnLoadPrefabSuccess success, OnLoadAssetFailure failure)
{
    // Neither callback is called in this case.
    if (effectId <= 0) return;
    LoadPrefab(scope, AssetUtility::GetEffectAsset(GetDRGameEffect(effectId).AssetName), std::move(success),
               std::move(failure));
}

}
