#pragma once
#include "engine/gui/glyphs.h"
#include "engine/gui/package.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine::gui {

// Breaks one text into lines and positions its letters. Markup: [color=red], [size=30], [b], [img=package/item] and
// their closing tags.
class TextBlock {
public:
    struct Letter {
        int Code = 0; // character code; 0: a picture instead of a letter
        gui::FontStyle Style = FontStyle::Plain;
        bool HasColor = false;
        float Size = 0, X = 0, Y = 0; // letter size; pen position from the block's upper left corner
        engine::Color Color;
        int Picture = -1;
    };

    void SetText(std::string_view text);
    const std::string& Text() const { return m_Text; }
    void SetStyle(const TextStyle& style, bool isWrapped, Align align);
    const TextStyle& Style() const { return m_Style; }
    bool IsWrapped() const { return m_IsWrapped; }

    float NaturalWidth(const Theme& theme, Glyphs& glyphs); // width of the longest line without wrapping
    float HeightIn(float width, const Theme& theme, Glyphs& glyphs);
    // Positions the letters in a box. With `isFixed`, a line that is too wide shrinks to at least 60 % and is then
    // cut with "…". The text is centred vertically.
    void Arrange(Vec2 size, bool isFixed, const Theme& theme, Glyphs& glyphs);
    std::span<const Letter> Letters() const { return m_Letters; }
    const std::string& Picture(const Letter& letter) const { return m_Pictures[size_t(letter.Picture)]; }
    int LetterCount() const { return int(m_Letters.size()); }
    bool IsCut() const { return m_IsCut; }
    bool IsDense() const { return m_IsDense; } // true: small Chinese letters with many strokes; drawn without outline
    float ShrinkFactor() const { return m_ShrinkFactor; } // factor applied to all letter sizes
    int VisibleLetters = -1;

private:
    struct Line {
        int First = 0, End = 0;
        float Width = 0, Size = 0;
    };
    void Parse(const Theme& theme, Glyphs& glyphs);
    void Break(float width, Glyphs& glyphs); // breaks the text into lines; width 0: only at line breaks in the text
    // Fills the lines up to `width`. A sentence that ends beyond the fraction `earliest` of the width also ends its
    // line. False: a word had to be split.
    bool Fill(float width, Glyphs& glyphs, float earliest = 1);
    void Cut(float width, Glyphs& glyphs);
    static float Advance(const Letter& letter, Glyphs& glyphs);

    std::string m_Text;
    TextStyle m_Style;
    gui::Align m_Align = Align::Left;
    bool m_IsWrapped = false, m_IsParsed = false, m_IsCut = false, m_IsDense = false;
    float m_ShrinkFactor = 1, m_BrokenWidth = -1;
    Vec2 m_Arranged{-1, -1};
    std::vector<Letter> m_Letters;
    std::vector<Line> m_Lines;
    std::vector<std::string> m_Pictures;
};

}
