#pragma once
#include "engine/base/assets.h"
#include "engine/gui/painter.h"

#include <map>
#include <string>

namespace engine {
class Archive;
}

namespace engine::gui {

// The pictures of one package, packed into a few large textures. The packer writes this file.
class PictureSheet {
public:
    struct Entry {
        std::string Name;
        int Page = 0, X = 0, Y = 0, Width = 0, Height = 0; // index of the page; rectangle on the page in pixels
        float UnitsWide = 0, UnitsHigh = 0;

        void Fields(Archive& a);
    };
    std::vector<Entry> Entries;
    std::vector<std::string> Pages; // PNG files with colours multiplied by alpha

    void Fields(Archive& a);
    std::string Write() const;
    static std::shared_ptr<PictureSheet> Read(const std::string& name, std::string_view bytes);
    const std::vector<std::shared_ptr<Texture>>& Textures() const { return m_Textures; } // one per entry of Pages

private:
    std::vector<std::shared_ptr<Texture>> m_Textures;
};

// Removes _cn, _tw or _en from the end of a picture's name.
std::string_view WithoutLanguage(std::string_view picture);

// Finds pictures by their address ("package/name"). Their files load in the background.
class Pictures {
public:
    // null: unknown or still loading
    const TextureRegion* Find(const std::string& address, const std::string& language);
    Loading Load(const std::string& package); // loads the package's pictures before a page needs them
    bool IsLoading(const std::string& package);
    int LoadCount() const { return m_LoadCount; } // increases when pictures have loaded; widgets then call Find again
    void Frame();
    // Adds a picture that is made while the game runs: animated figures, cutscenes, tests.
    void Set(const std::string& address, TextureRegion picture);

private:
    struct Sheet {
        Asset<PictureSheet> Loaded;
        std::map<std::string, TextureRegion, std::less<>> ByName;
        bool IsRead = false;
    };
    Sheet& Open(const std::string& package);
    std::map<std::string, Sheet, std::less<>> m_Sheets;
    int m_LoadCount = 0;
};

}
