#pragma once
#include "engine/base/math.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct FT_StrokerRec_;

namespace engine {
class Texture;
}

// The game's fonts. Letters are drawn on first use, all into one grey texture.
namespace engine::gui {

// Bold: the plain font, bolder, for titles with letters that the title font lacks.
enum class FontStyle : uint8_t { Title, Plain, Bold };

struct FontFile {
    const char *Asset, *Installed; // a font's name in the assets; its path on the computer that builds the game
};
std::span<const FontFile> FontFiles();

class Glyphs {
public:
    struct Glyph {
        int16_t X = 0, Y = 0, Width = 0, Height = 0; // position and size in the texture, in pixels
        float Left = 0, Up = 0; // pixels from the pen position on the baseline to the letter's upper left corner
    };

    Glyphs();
    ~Glyphs();
    bool Has(FontStyle style, int letter) { return Measure(style, letter).Index != 0; }
    // Returns the width of the letter as a fraction of the letter size.
    float Advance(FontStyle style, int letter) { return Measure(style, letter).Advance; }
    // Returns the letter's position in the texture and draws it there on first use. `pixels` is the letter size,
    // `outline` the width of the outline; both are rounded to quarters of a pixel.
    const Glyph& Draw(FontStyle style, int letter, float pixels, float outline = 0);
    const std::shared_ptr<Texture>& Picture(); // the texture with all letters drawn so far
    int TextureWidth() const { return TextureSize; }
    int ClearCount() const { return m_ClearCount; } // how often the texture was full and was cleared

private:
    static constexpr int TextureSize = 2048;
    struct GlyphMetrics {
        uint32_t Index = 0;
        float Advance = 0;
    };
    const GlyphMetrics& Measure(FontStyle style, int letter);
    FT_FaceRec_* Face(FontStyle style) const { return m_Faces[style == FontStyle::Title ? 0 : 1]; }
    bool FindSpace(int width, int height, Glyph& drawn);

    FT_LibraryRec_* m_Library = nullptr;
    FT_FaceRec_* m_Faces[2]{};
    FT_StrokerRec_* m_Stroker = nullptr;
    std::string m_Files[2];
    std::unordered_map<uint64_t, GlyphMetrics> m_Measured;
    std::unordered_map<uint64_t, Glyph> m_Drawn;
    std::vector<uint8_t> m_Pixels;
    std::shared_ptr<Texture> m_Picture;
    int m_RowX = 1, m_RowY = 1, m_RowHeight = 0;
    int m_ChangedFrom = TextureSize, m_ChangedTo = 0; // changed rows, not yet uploaded to the texture
    int m_ClearCount = 0;
};

}
