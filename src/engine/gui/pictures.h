#pragma once
#include "engine/base/assets.h"
#include "engine/gui/painter.h"

#include <map>
#include <string>

namespace engine {
class Archive;
}

namespace engine::gui {

// The drawn pictures of one package on a few large pages, as the packer writes them.
class PictureSheet {
public:
    struct Entry {
        std::string Name;
        int Page = 0, X = 0, Y = 0, Width = 0, Height = 0; // pixels
        float UnitsWide = 0, UnitsHigh = 0;

        void Fields(Archive& a);
    };
    std::vector<Entry> Entries;
    std::vector<std::string> Pages; // PNG files; colours multiplied by alpha

    void Fields(Archive& a);
    std::string Write() const;
    static std::shared_ptr<PictureSheet> Read(const std::string& name, std::string_view bytes);
    const std::vector<std::shared_ptr<Texture>>& Textures() const { return m_Textures; } // one for each page

private:
    std::vector<std::shared_ptr<Texture>> m_Textures;
};

std::string_view WithoutLanguage(std::string_view picture); // its name, if it ends in _cn, _tw or _en

// Finds what an address names. What is not there yet appears when it is.
class Pictures {
public:
    const PictureRef* Find(const std::string& address, const std::string& language); // none: unknown, or not yet
    Loading Load(const std::string& package); // ahead of the first page that shows them
    bool IsLoading(const std::string& package);
    int Rounds() const { return m_Rounds; } // grows when pictures have come: ask again
    void Frame();
    // Pictures that are made while the game runs: figures, films, tests.
    void Set(const std::string& address, PictureRef picture);

private:
    struct Sheet {
        Asset<PictureSheet> Loaded;
        std::map<std::string, PictureRef, std::less<>> Found;
        bool IsRead = false;
    };
    Sheet& Open(const std::string& package);
    std::map<std::string, Sheet, std::less<>> m_Sheets;
    int m_Rounds = 0;
};

}
