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
    float Duration = 0; // seconds
    std::any UserData;
};
struct SpriteAtlasLoadFailureEventArgs {
    std::string AtlasName, Assetname, ErrorMessage;
    std::any UserData;
};

// Sheets of pictures by name, for all languages or for the player's. Each load answers by one of the events.
class SpriteAtlasComponent {
public:
    void LoadCommonSpriteAtlas(const std::string& atlasName, std::any userData = {});
    void LoadLocalizationSpriteAtlas(const std::string& atlasName, std::any userData = {});
    void UnloadSpriteAtlas(const std::string& atlasName) { m_SpriteAtlasDict.erase(atlasName); }
    const engine::gui::PictureSheet* GetSpriteAtlas(const std::string& atlasName) const; // none: not loaded
    // What a widget can show, by SetPicture; "" when it is not there.
    std::string GetSprite(const std::string& atlasName, const std::string& spriteName) const;

private:
    using Sheet = engine::Asset<engine::gui::PictureSheet>;
    void Load(const std::string& atlasName, const std::string& assetName, std::any userData);
    std::map<std::string, Sheet> m_SpriteAtlasDict; // the first one of a name stays
    Scope m_Scope;
};

}
