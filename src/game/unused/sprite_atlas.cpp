/*
 * Loads sheets of pictures by name and hands out single pictures from them. Both public loaders
 * build a path and pass it to Load, which stores the finished sheet in m_SpriteAtlasDict and then
 * fires an event. GetSpriteAtlas and GetSprite read that map, so they find a sheet from its
 * success event on, until it is unloaded.
 */
#include "game/unused/sprite_atlas.h"

#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/draw/texture.h"
#include "engine/gui/gui.h"
#include "engine/gui/pictures.h"

#include <algorithm>

namespace game {

using engine::gui::PictureSheet;

void SpriteAtlasComponent::LoadCommonSpriteAtlas(const std::string& atlasName, std::any userData)
{
    Load(atlasName, Format("Assets/GameMain/UI/UIAtlas/Common/{0}.spriteatlas", atlasName), std::move(userData));
}

void SpriteAtlasComponent::LoadLocalizationSpriteAtlas(const std::string& atlasName, std::any userData)
{
    const std::string language = engine::LanguageName(The<engine::Texts>().CurrentLanguage());
    Load(atlasName, Format("Assets/GameMain/UI/UIAtlas/{0}/{1}.spriteatlas", language, atlasName),
         std::move(userData));
}

// The sheet is stored before the success event fires, so a handler can call GetSprite at once.
// emplace does not replace: if a common and a localized sheet share a name, the second load still
// reports success, but the first sheet stays until UnloadSpriteAtlas.
void SpriteAtlasComponent::Load(const std::string& atlasName, const std::string& assetName, std::any userData)
{
    const double began = The<engine::Clock>().WallTime();
    // Copies the names and userData, because the caller's strings may be gone when the load ends.
    m_Scope.When(The<engine::Assets>().Load<PictureSheet>(assetName), [=, this](const Sheet& sheet) {
        if (!sheet) return Fire(SpriteAtlasLoadFailureEventArgs{atlasName, assetName, sheet.Reason(), userData});
        m_SpriteAtlasDict.emplace(atlasName, sheet);
        const float took = float(The<engine::Clock>().WallTime() - began);
        Fire(SpriteAtlasLoadSuccessEventArgs{atlasName, assetName, took, userData});
    });
}

const PictureSheet* SpriteAtlasComponent::GetSpriteAtlas(const std::string& atlasName) const
{
    const auto found = m_SpriteAtlasDict.find(atlasName);
    return found == m_SpriteAtlasDict.end() ? nullptr : found->second.Get();
}

std::string SpriteAtlasComponent::GetSprite(const std::string& atlasName, const std::string& spriteName) const
{
    const PictureSheet* sheet = GetSpriteAtlas(atlasName);
    if (!sheet) return "";
    const auto entry = std::find_if(sheet->Entries.begin(), sheet->Entries.end(),
                                    [&](const PictureSheet::Entry& one) { return one.Name == spriteName; });
    if (entry == sheet->Entries.end()) return "";
    const auto& page = sheet->Textures()[size_t(entry->Page)];
    // Pictures take their edges as fractions of the page: X 64 and Width 32 on a page 256 wide
    // give 0.25 and 0.375.
    const float width = float(page->Width()), height = float(page->Height());
    const std::string address = atlasName + "/" + spriteName;
    The<engine::Gui>().Pictures().Set(
        address, {page, float(entry->X) / width, float(entry->Y) / height, float(entry->X + entry->Width) / width,
                  float(entry->Y + entry->Height) / height, Vec2{entry->UnitsWide, entry->UnitsHigh}});
    return address;
}

}
