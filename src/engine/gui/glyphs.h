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

// The two scripts of the game, drawn letter by letter into one grey picture when they are first needed.
namespace engine::gui {

enum class Script : uint8_t { Title, Plain, Bold }; // Bold: the plain one, for titles that the first cannot write

struct FontFile {
    const char *Asset, *Installed; // in the game; where the packer finds it
};
std::span<const FontFile> FontFiles();

class Glyphs {
public:
    struct Drawn {
        int16_t X = 0, Y = 0, Width = 0, Height = 0; // in the picture
        float Left = 0, Up = 0;                      // pixels from the pen on the base line to its upper left corner
    };

    Glyphs();
    ~Glyphs();
    bool Has(Script script, int letter) { return Measure(script, letter).Index != 0; }
    float Advance(Script script, int letter) { return Measure(script, letter).Advance; } // of the size
    // `pixels` is the size of the letters, `outline` the width around them; both are kept to a quarter.
    const Drawn& Draw(Script script, int letter, float pixels, float outline = 0);
    const std::shared_ptr<Texture>& Picture(); // with all that was drawn so far
    int Width() const { return Side; }
    int Rounds() const { return m_Rounds; } // how often the picture was full and begun anew

private:
    static constexpr int Side = 2048;
    struct Measured {
        uint32_t Index = 0;
        float Advance = 0;
    };
    const Measured& Measure(Script script, int letter);
    FT_FaceRec_* Face(Script script) const { return m_Faces[script == Script::Title ? 0 : 1]; }
    bool Place(int width, int height, Drawn& drawn);

    FT_LibraryRec_* m_Library = nullptr;
    FT_FaceRec_* m_Faces[2]{};
    FT_StrokerRec_* m_Stroker = nullptr;
    std::string m_Files[2];
    std::unordered_map<uint64_t, Measured> m_Measured;
    std::unordered_map<uint64_t, Drawn> m_Drawn;
    std::vector<uint8_t> m_Pixels;
    std::shared_ptr<Texture> m_Picture;
    int m_RowX = 1, m_RowY = 1, m_RowHeight = 0;
    int m_ChangedFrom = Side, m_ChangedTo = 0; // rows
    int m_Rounds = 0;
};

}
