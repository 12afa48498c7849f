#pragma once
#include "engine/base/assets.h"
#include "game/core/asset_names.h"
#include "game/core/engine_names.h"

namespace game {

// Reads an optional configuration file. If the file is damaged, logs an error and does not change `value`.
template <class T>
void ReadConfig(const char* name, T& value, engine::FieldCheck check = engine::FieldCheck::Loose)
{
    const std::string asset = AssetUtility::GetConfigAsset(name);
    engine::TryCall(asset, [&] {
        const auto text = The<engine::Assets>().Bytes(asset);
        if (!text) return;
        T read;
        engine::ReadJson(*text, read, check);
        value = std::move(read);
    });
}

}
