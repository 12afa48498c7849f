/*
 * Measures letters and draws them with FreeType into one grey pixel buffer, which is uploaded as a
 * texture. Draw looks a letter up by style, size and outline; if it is new, Draw renders it,
 * places it with FindSpace and widens the range of changed rows. Picture uploads just these rows,
 * so call it after drawing the letters it should show. When the buffer is full, all letters are
 * dropped, and positions and references returned earlier become invalid.
 */
#include "engine/gui/glyphs.h"

#include "engine/base/assets.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/draw/texture.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace engine::gui {

namespace {
// The order must match Face(), which takes entry 0 for Title and entry 1 for Plain and Bold.
constexpr FontFile Fonts[] = {
    {"Assets/GameMain/UI/Fonts/title.ttf", "/usr/share/fonts/truetype/smiley-sans/SmileySans-Oblique.ttf"},
    {"Assets/GameMain/UI/Fonts/plain.ttc", "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc"}};

std::string ReadFont(const FontFile& font)
{
    if (auto bytes = The<Assets>().Bytes(font.Asset)) return std::move(*bytes);
    return ReadFile(font.Installed).value_or("");
}

// The style takes the lowest two bits: letter 65 in Plain gives 65 * 4 + 1 = 261. Unicode letters
// need at most 21 bits, so the key stays below bit 32, where Draw adds the size.
uint64_t KeyOf(FontStyle style, int letter) { return uint64_t(letter) << 2 | uint64_t(style); }
}

std::span<const FontFile> FontFiles() { return Fonts; }

Glyphs::Glyphs()
{
    FT_Init_FreeType(&m_Library);
    FT_Stroker_New(m_Library, &m_Stroker);
    for (int i = 0; i < 2; ++i) {
        m_Files[i] = ReadFont(Fonts[i]);
        const auto* bytes = reinterpret_cast<const FT_Byte*>(m_Files[i].data());
        // FreeType reads these bytes without copying them, so m_Files must live as long as the
        // faces. A font that can't be opened leaves a null face: its letters measure as zero and
        // draw as empty.
        if (FT_New_Memory_Face(m_Library, bytes, FT_Long(m_Files[i].size()), 0, &m_Faces[i]) != 0) {
            m_Faces[i] = nullptr;
            Log(Level::Error, "the font {0} is missing or broken", Fonts[i].Asset);
        }
    }
}

Glyphs::~Glyphs()
{
    // The faces and the stroker belong to the library, so they must be released before it.
    for (FT_Face face : m_Faces) FT_Done_Face(face);
    FT_Stroker_Done(m_Stroker);
    FT_Done_FreeType(m_Library);
}

const Glyphs::GlyphMetrics& Glyphs::Measure(FontStyle style, int letter)
{
    const auto [found, isNew] = m_Measured.try_emplace(KeyOf(style, letter));
    GlyphMetrics& measured = found->second;
    FT_Face face = Face(style);
    if (!isNew || !face) return measured;
    measured.Index = FT_Get_Char_Index(face, FT_ULong(letter));
    if (FT_Load_Glyph(face, measured.Index, FT_LOAD_NO_SCALE | FT_LOAD_NO_BITMAP) == 0)
        measured.Advance = float(face->glyph->advance.x) / float(face->units_per_EM);
    return measured;
}

bool Glyphs::FindSpace(int width, int height, Glyph& drawn)
{
    // Letters fill rows from left to right, one pixel apart. At X = 2040 a letter 20 pixels wide
    // would pass 2048, so a new row starts below the tallest letter of this one.
    if (m_RowX + width + 1 > TextureSize) {
        m_RowY += m_RowHeight + 1;
        m_RowX = 1;
        m_RowHeight = 0;
    }
    if (m_RowY + height + 1 > TextureSize || width + 2 > TextureSize) return false;
    drawn.X = int16_t(m_RowX);
    drawn.Y = int16_t(m_RowY);
    m_RowX += width + 1;
    m_RowHeight = std::max(m_RowHeight, height);
    return true;
}

const Glyphs::Glyph& Glyphs::Draw(FontStyle style, int letter, float pixels, float outline)
{
    const auto quarter = [](float value) { return uint64_t(std::clamp(value * 4 + 0.5f, 0.f, 4095.f)); };
    // 20.3 pixels become 81 quarters, which is 20.25 pixels. The limit of 4095 keeps each number
    // within 12 bits, so size and border can't overlap in the key.
    const uint64_t size = std::max<uint64_t>(quarter(pixels), 4), border = quarter(outline);
    const uint64_t key = KeyOf(style, letter) | size << 32 | border << 48;
    if (const auto known = m_Drawn.find(key); known != m_Drawn.end()) return known->second;

    Glyph drawn;
    FT_Face face = Face(style);
    FT_Glyph glyph = nullptr;
    if (face && FT_Set_Char_Size(face, 0, FT_F26Dot6(size * 16), 72, 72) == 0 &&
        FT_Load_Glyph(face, Measure(style, letter).Index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) == 0) {
        if (style == FontStyle::Bold) {
            const FT_Pos weight = FT_Pos(size * 16) / 32; // stroke weight; a larger one would fill gaps in letters
            FT_Outline_Embolden(&face->glyph->outline, weight);
            // Emboldening shifts the outline right and up by half the weight; this centres it
            // again.
            FT_Outline_Translate(&face->glyph->outline, -weight / 2, -weight / 2);
        }
        FT_Get_Glyph(face->glyph, &glyph);
    }
    if (glyph && border > 0) {
        // FreeType counts in 1/64 pixel: an outline of 1.5 pixels is 6 quarters, and 6 * 16 = 96 =
        // 1.5 * 64.
        FT_Stroker_Set(m_Stroker, FT_Fixed(border * 16), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, m_Stroker, false, true);
    }
    if (glyph && FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* bitmap = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const int width = int(bitmap->bitmap.width), height = int(bitmap->bitmap.rows);
        if (width > 0 && height > 0 && !FindSpace(width, height, drawn)) {
            // The texture is full: clear it. Letters that are still visible are drawn again when they are next
            // needed.
            m_Drawn.clear();
            std::fill(m_Pixels.begin(), m_Pixels.end(), uint8_t(0));
            m_RowX = m_RowY = 1;
            m_RowHeight = 0;
            m_ChangedFrom = 0;
            m_ChangedTo = TextureSize;
            ++m_ClearCount;
            FindSpace(width, height, drawn);
        }
        if (width > 0 && height > 0 && width < TextureSize && height < TextureSize) {
            drawn.Width = int16_t(width);
            drawn.Height = int16_t(height);
            drawn.Left = float(bitmap->left);
            drawn.Up = float(bitmap->top);
            m_Pixels.resize(size_t(TextureSize) * TextureSize);
            for (int y = 0; y < height; ++y) {
                const uint8_t* row = bitmap->bitmap.buffer + y * bitmap->bitmap.pitch;
                std::copy(row, row + width, m_Pixels.begin() + size_t(drawn.Y + y) * TextureSize + size_t(drawn.X));
            }
            m_ChangedFrom = std::min<int>(m_ChangedFrom, drawn.Y);
            m_ChangedTo = std::max<int>(m_ChangedTo, drawn.Y + height);
        }
    }
    if (glyph) FT_Done_Glyph(glyph);
    // Letters without pixels, such as the space, and letters that failed are stored with zero
    // size, so they are not rendered again until the next clear.
    return m_Drawn[key] = drawn;
}

const std::shared_ptr<Texture>& Glyphs::Picture()
{
    m_Pixels.resize(size_t(TextureSize) * TextureSize);
    if (!m_Picture)
        m_Picture = std::make_shared<Texture>(TextureSize, TextureSize, PixelFormat::Grey, m_Pixels.data());
    if (m_ChangedFrom < m_ChangedTo)
        m_Picture->Update(0, m_ChangedFrom, TextureSize, m_ChangedTo - m_ChangedFrom,
                          m_Pixels.data() + size_t(m_ChangedFrom) * TextureSize);
    m_ChangedFrom = TextureSize;
    m_ChangedTo = 0;
    return m_Picture;
}

}
