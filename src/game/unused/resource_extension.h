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
namespace FxPoint { // attachment points for effects on a figure
inline constexpr const char *FX_BOTTOM = "FX_BOTTOM", *FX_MIDDLE = "FX_MIDDLE", *FX_TOP = "FX_TOP";
}
}

// LoadPrefab loads an object by the name of its asset, LoadEffectPrefab an effect by its row. Both call `success` or
// `failure` on a later frame, unless the scope has ended by then. `success` and `failure` can be empty.
using OnLoadPrefabSuccess = std::function<void(const engine::Template&)>;
using OnLoadAssetFailure = std::function<void(const std::string& assetName)>;
void LoadPrefab(Scope& scope, const std::string& assetName, OnLoadPrefabSuccess success,
                OnLoadAssetFailure failure = {});
// `effectId` 0 or less: does nothing. Throws if the effect has no row.
void LoadEffectPrefab(Scope& scope, int effectId, OnLoadPrefabSuccess success, OnLoadAssetFailure failure = {});

}
