#pragma once
#include "engine/world/template.h"
#include "game/core/engine_names.h"

#include <functional>

namespace game {

namespace Constant {
namespace Atlas {
inline constexpr const char* IconAtlas = "IconAtlas";
}
namespace UiEffectPath {
inline constexpr const char* RedTag = "UI/fx_ui_Reddot";
}
namespace FxPoint { // where effects hang on a figure
inline constexpr const char *FX_BOTTOM = "FX_BOTTOM", *FX_MIDDLE = "FX_MIDDLE", *FX_TOP = "FX_TOP";
}
}

// Ready-made objects by the name of their asset, or of an effect by its row. One of the two is called on a later
// frame, if the scope has not ended by then; each may be missing.
using OnLoadPrefabSuccess = std::function<void(const engine::Template&)>;
using OnLoadAssetFailure = std::function<void(const std::string& assetName)>;
void LoadPrefab(Scope& scope, const std::string& assetName, OnLoadPrefabSuccess success,
                OnLoadAssetFailure failure = {});
// `effectId` 0 or less: does nothing. Throws if the effect has no row.
void LoadEffectPrefab(Scope& scope, int effectId, OnLoadPrefabSuccess success, OnLoadAssetFailure failure = {});

}
