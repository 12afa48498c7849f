#pragma once
#include "engine/base/assets.h"
#include "game/core/engine_names.h"

#include <any>
#include <map>

namespace engine::gui {
class PictureSheet;
}

namespace game {

struct SpriteAtlasLoadSuccessEventArgs {
    std::string AtlasName, AssetName;
    float Duration = 0; // loading time in seconds
    std::any UserData;
};
struct SpriteAtlasLoadFailureEventArgs {
    std::string AtlasName, Assetname, ErrorMessage;
    std::any UserData;
};

// Loads sheets of pictures by name, for all languages or for the player's language. Each load fires
// SpriteAtlasLoadSuccessEventArgs or SpriteAtlasLoadFailureEventArgs.
class SpriteAtlasComponent {
public:
    void LoadCommonSpriteAtlas(const std::string& atlasName, std::any userData = {});
    void LoadLocalizationSpriteAtlas(const std::string& atlasName, std::any userData = {});
    void UnloadSpriteAtlas(const std::string& atlasName) { m_SpriteAtlasDict.erase(atlasName); }
    const engine::gui::PictureSheet* GetSpriteAtlas(const std::string& atlasName) const; // null: not loaded
    // Returns an address for Widget::SetPicture. Empty: the picture does not exist.
    std::string GetSprite(const std::string& atlasName, const std::string& spriteName) const;

private:
    using Sheet = engine::Asset<engine::gui::PictureSheet>;
    void Load(const std::string& atlasName, const std::string& assetName, std::any userData);
    std::map<std::string, Sheet> m_SpriteAtlasDict; // keeps the first sheet of each name
    Scope m_Scope;
};

}
