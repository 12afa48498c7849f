/*
 * Lays out marked-up text in three stages, each of which keeps its result until its input changes.
 * Parse turns the text into letters with size, colour and font; Break divides them into lines,
 * using Fill for each trial width; Arrange shrinks or cuts lines that are too wide and gives each
 * letter its pen position. The setters only mark the text as unparsed, so the work happens at the
 * next measurement or arrangement. Lines refer to letters by index, so a change to the letters
 * makes the lines invalid.
 */
#include "engine/gui/text_block.h"

#include "engine/base/text.h"
#include "engine/gui/gui.h"

#include <algorithm>

namespace engine::gui {

namespace {
constexpr float LineStep = 1.28f;      // line height as a fraction of the letter size
constexpr float MiddleHeight = 0.365f; // height of a letter's middle above the baseline, as a fraction of its size
constexpr float Smallest = 0.6f;
constexpr float ShortestEnd = 0.25f; // minimum width of the last line as a fraction of the whole width

bool IsIdeograph(int code) { return code >= 0x2E80; }
bool EndsSentence(int code) { return code == U'。' || code == U'！' || code == U'？'; } // Chinese punctuation only
bool CannotStartLine(int code)
{
    // The literal ends with a zero character; the "- 1" below keeps it out of the search.
    static constexpr char32_t marks[] = U"，。！？、；：）》」』】”’…·,.!?;:)]}%";
    return std::find(std::begin(marks), std::end(marks) - 1, char32_t(code)) != std::end(marks) - 1;
}
}

void TextBlock::SetText(std::string_view text)
{
    if (m_Text == text) return;
    m_Text = text;
    m_IsParsed = false;
}

void TextBlock::SetStyle(const TextStyle& style, bool isWrapped, Align align)
{
    if (m_Style == style && m_IsWrapped == isWrapped && m_Align == align) return;
    m_Style = style;
    m_IsWrapped = isWrapped;
    m_Align = align;
    m_IsParsed = false;
}

void TextBlock::Parse(const Theme& theme, Glyphs& glyphs)
{
    if (m_IsParsed) return;
    m_IsParsed = true;
    m_IsCut = false;
    // No real width is -1, so these values force the next Break and Arrange to work again.
    m_BrokenWidth = -1;
    m_Arranged = {-1, -1};
    m_Letters.clear();
    m_Pictures.clear();

    struct OpenTags {
        std::vector<std::optional<Color>> Colors;
        std::vector<float> Sizes;
        int Bold = 0;
    } open;
    bool isMissing = false;
    const auto takeTag = [&](std::string_view tag) {
        const size_t equals = tag.find('=');
        const std::string_view name = tag.substr(0, equals);
        const std::string_view value = equals == tag.npos ? std::string_view() : tag.substr(equals + 1);
        if (name == "color") {
            // An unknown colour is pushed as an empty entry. Its closing tag then removes that
            // entry and not the colour of an enclosing tag.
            if (!value.empty()) open.Colors.push_back(theme.FindColor(value));
        } else if (name == "size") {
            if (const auto size = ReadFloat(value)) open.Sizes.push_back(*size);
        } else if (tag == "b") {
            ++open.Bold;
        } else if (name == "img") {
            if (value.empty()) return true;
            Letter letter;
            letter.Size = open.Sizes.empty() ? m_Style.Size : open.Sizes.back();
            letter.Picture = int(m_Pictures.size());
            m_Pictures.emplace_back(value);
            m_Letters.push_back(letter);
        } else if (tag == "/color") {
            if (!open.Colors.empty()) open.Colors.pop_back();
        } else if (tag == "/size") {
            if (!open.Sizes.empty()) open.Sizes.pop_back();
        } else if (tag == "/b") {
            open.Bold = std::max(open.Bold - 1, 0);
        } else if (tag != "/img") {
            // False leaves the bracket in the text: "[1]" is shown as written, because 1 is no
            // known tag.
            return false;
        }
        return true;
    };
    for (size_t at = 0; at < m_Text.size();) {
        if (m_Text[at] == '[') {
            const size_t end = m_Text.find(']', at);
            if (end != std::string::npos && takeTag(std::string_view(m_Text).substr(at + 1, end - at - 1))) {
                at = end + 1;
                continue;
            }
        }
        Letter letter;
        letter.Code = Utf8Next(m_Text, at);
        // Dropping the carriage return makes "\r\n" a single line break.
        if (letter.Code == '\r') continue;
        letter.Size = open.Sizes.empty() ? m_Style.Size : open.Sizes.back();
        letter.Style = m_Style.IsTitle ? FontStyle::Title : open.Bold > 0 ? FontStyle::Bold : FontStyle::Plain;
        if (!open.Colors.empty() && open.Colors.back()) {
            letter.HasColor = true;
            letter.Color = *open.Colors.back();
        }
        // One character missing from the title font is enough to move the whole title to the bold
        // font below, so that a title does not mix fonts.
        isMissing |= m_Style.IsTitle && letter.Code > ' ' && !glyphs.Has(FontStyle::Title, letter.Code);
        m_Letters.push_back(letter);
    }
    const bool hasSigns =
        std::any_of(m_Letters.begin(), m_Letters.end(), [](const Letter& one) { return one.Code >= 0x2E80; });
    // The title font lacks about a third of the traditional Chinese characters. In that language, all titles use the
    // plain font, so that they look alike.
    isMissing |= m_Style.IsTitle && hasSigns && The<Gui>().Sources.Language == "tw";
    // Small Chinese titles would be unreadable in the slanted font with an outline: use the bold plain font without
    // outline.
    m_IsDense = m_Style.IsTitle && m_Style.Size <= 24 && hasSigns;
    // The fonts are settled in a second pass, because one letter anywhere in the text can change
    // the font of all others. A plain letter that only the title font contains borrows it from
    // there.
    for (Letter& letter : m_Letters) {
        if (isMissing || m_IsDense) letter.Style = FontStyle::Bold;
        if (letter.Style == FontStyle::Plain && letter.Code > ' ' && !glyphs.Has(FontStyle::Plain, letter.Code) &&
            glyphs.Has(FontStyle::Title, letter.Code))
            letter.Style = FontStyle::Title;
    }
}

float TextBlock::Advance(const Letter& letter, Glyphs& glyphs)
{
    if (letter.Picture >= 0) return letter.Size * 1.2f;
    return letter.Code == '\n' ? 0 : letter.Size * glyphs.Advance(letter.Style, letter.Code);
}

void TextBlock::Break(float width, Glyphs& glyphs)
{
    // m_BrokenWidth holds the requested width, even if the lines end up narrower, so a repeated
    // call with the same width returns here.
    if (m_BrokenWidth == width) return;
    m_BrokenWidth = width;
    m_Arranged = {-1, -1};
    Fill(width, glyphs);
    const size_t count = m_Lines.size();
    if (width <= 0 || count < 2) return;
    // In a width of 400, a last line narrower than 100 is too short, and left or right aligned
    // text is balanced as well.
    const bool isShortEnd = m_Lines.back().Width < width * ShortestEnd;
    if (m_Align != Align::Center && !isShortEnd) return;
    // Prefer one line per sentence. Otherwise use the smallest width that needs the same number of lines, so that the
    // lines have similar lengths.
    Fill(width, glyphs, 0.5f);
    const bool isBySentence = std::all_of(m_Lines.begin(), m_Lines.end(), [&](const Line& line) {
        return line.End > line.First && EndsSentence(m_Letters[size_t(line.End - 1)].Code);
    });
    // The layout by sentence is kept only if it needs no more lines than the plain one.
    if (isBySentence && m_Lines.size() == count) return;
    // Halves the interval between an even share of the width and the full width. With width 400
    // and two lines it starts at 200 to 400 and tries 300, then 250 if that fitted or 350 if not.
    // `wide` stays the full width or the last width that fitted without splitting a word.
    float narrow = width / float(count), wide = width;
    while (wide - narrow > 4) {
        const float middle = (narrow + wide) / 2;
        const bool isWhole = Fill(middle, glyphs) && m_Lines.size() <= count;
        (isWhole ? wide : narrow) = middle;
        // Text that is not centred only needs a last line of sufficient length, so the first such
        // width will do.
        if (isWhole && m_Align != Align::Center && m_Lines.back().Width >= width * ShortestEnd) break;
    }
    // The last trial may have been one that failed, so the lines are filled again.
    Fill(wide, glyphs);
}

// Adds letters to a line until one does not fit, then goes back to the last place where a break is
// allowed. Without such a place the word is split at the letter that does not fit.
bool TextBlock::Fill(float width, Glyphs& glyphs, float earliest)
{
    bool isWhole = true;
    m_Lines.clear();
    const int count = int(m_Letters.size());
    Line line;
    int breakBefore = -1;         // index of the last letter before which the line may break; -1: unknown
    bool isAfterSentence = false; // true: `breakBefore` follows the end of a sentence, where a break is preferred
    float widthAtBreak = 0;
    for (int i = 0; i < count; ++i) {
        const Letter& letter = m_Letters[size_t(i)];
        if (letter.Code == '\n') {
            line.End = i;
            // An empty line takes the size of its line break, so that it still has a height.
            if (line.Size == 0) line.Size = letter.Size;
            m_Lines.push_back(line);
            line = {i + 1, i + 1, 0, 0};
            breakBefore = -1;
            isAfterSentence = false;
            continue;
        }
        const int before = i > line.First ? m_Letters[size_t(i - 1)].Code : 0;
        // A line may break after a space and on either side of an ideograph, but not before a
        // space or closing punctuation.
        if (i > line.First && !CannotStartLine(letter.Code) && letter.Code != ' ' &&
            (before == ' ' || IsIdeograph(before) || IsIdeograph(letter.Code))) {
            // With `earliest` 0.5 and width 400, a sentence end counts once the line is wider than
            // 200. From then on, only a later sentence end moves the break.
            const bool isSentenceEnd = EndsSentence(before) && line.Width > width * earliest;
            if (!isAfterSentence || isSentenceEnd) {
                breakBefore = i;
                widthAtBreak = line.Width;
            }
            isAfterSentence |= isSentenceEnd;
        }
        const float advance = Advance(letter, glyphs);
        // The first letter of a line is placed even if it is too wide; otherwise the loop would
        // never advance. Spaces may hang over the edge, and half a unit is allowed for rounding.
        if (width > 0 && line.Width + advance > width + 0.5f && i > line.First && letter.Code != ' ') {
            const bool hasBreak = breakBefore > line.First;
            line.End = hasBreak ? breakBefore : i;
            if (hasBreak) line.Width = widthAtBreak;
            isWhole &= hasBreak;
            m_Lines.push_back(line);
            // The loop's increment leads back to the first letter of the new line: if letter 12
            // does not fit and the break is before 9, i becomes 8 and the loop goes on with 9.
            i = line.End - 1;
            line = {line.End, line.End, 0, 0};
            breakBefore = -1;
            isAfterSentence = false;
            continue;
        }
        line.Width += advance;
        line.Size = std::max(line.Size, letter.Size);
    }
    // The last line is added even if it is empty, so there is at least one line for callers that
    // use front() or back().
    line.End = count;
    if (line.Size == 0) line.Size = m_Style.Size;
    m_Lines.push_back(line);
    for (Line& one : m_Lines) { // spaces at the end of a line do not count towards its width
        for (int i = one.End - 1; i >= one.First && m_Letters[size_t(i)].Code == ' ' && width > 0; --i)
            one.Width -= Advance(m_Letters[size_t(i)], glyphs);
    }
    return isWhole;
}

float TextBlock::NaturalWidth(const Theme& theme, Glyphs& glyphs)
{
    Parse(theme, glyphs);
    Break(0, glyphs);
    float widest = 0;
    for (const Line& line : m_Lines) widest = std::max(widest, line.Width);
    return widest;
}

float TextBlock::HeightIn(float width, const Theme& theme, Glyphs& glyphs)
{
    Parse(theme, glyphs);
    Break(m_IsWrapped ? width : 0, glyphs);
    float height = 0;
    for (const Line& line : m_Lines) height += line.Size * LineStep;
    return height;
}

void TextBlock::Cut(float width, Glyphs& glyphs)
{
    Line& line = m_Lines.front();
    Letter dots = m_Letters[size_t(line.First)];
    dots.Code = 0x2026;
    dots.Picture = -1;
    const float room = width / m_ShrinkFactor - Advance(dots, glyphs);
    float used = 0;
    int end = line.First;
    while (end < line.End && used + Advance(m_Letters[size_t(end)], glyphs) <= room)
        used += Advance(m_Letters[size_t(end++)], glyphs);
    m_Letters.erase(m_Letters.begin() + end, m_Letters.begin() + line.End);
    m_Letters.insert(m_Letters.begin() + end, dots);
    line.End = end + 1;
    line.Width = used + Advance(dots, glyphs);
    m_IsCut = true;
}

void TextBlock::Arrange(Vec2 size, bool isFixed, const Theme& theme, Glyphs& glyphs)
{
    // A cut block has lost letters that may fit in the new size.
    if (m_IsCut && m_Arranged != size) m_IsParsed = false; // parse again to restore the cut letters
    Parse(theme, glyphs);
    if (m_Arranged == size) return;
    Break(m_IsWrapped ? size.X : 0, glyphs);
    // Stored after Break, which resets it when it breaks the lines anew.
    m_Arranged = size;
    m_ShrinkFactor = 1;
    if (isFixed && !m_IsWrapped && size.X > 0) {
        float widest = 0;
        for (const Line& line : m_Lines) widest = std::max(widest, line.Width);
        // A line of 300 in a box of 240 shrinks to 0.8. A line of 500 would need 0.48, gets 0.6
        // and is still 300 wide, so it is cut.
        if (widest > size.X) m_ShrinkFactor = std::max(size.X / widest, Smallest);
        if (m_Lines.size() == 1 && widest * m_ShrinkFactor > size.X + 0.5f) Cut(size.X, glyphs);
    }
    float height = 0;
    for (const Line& line : m_Lines) height += line.Size * LineStep * m_ShrinkFactor;
    // Negative if the text is higher than the box; it then extends equally beyond the top and
    // bottom.
    float y = (size.Y - height) / 2;
    for (const Line& line : m_Lines) {
        const float room = size.X - line.Width * m_ShrinkFactor;
        float x = m_Align == Align::Center ? room / 2 : m_Align == Align::Right ? room : 0;
        // For a line of size 20 without shrinking, the baseline is 20 * (0.64 + 0.365) = 20.1
        // below the line's top. This puts the middle of the letters at the middle of the line, and
        // letters of different sizes share one baseline.
        const float baseLine = y + line.Size * m_ShrinkFactor * (LineStep / 2 + MiddleHeight);
        for (int i = line.First; i < line.End; ++i) {
            Letter& letter = m_Letters[size_t(i)];
            letter.X = x;
            letter.Y = baseLine;
            x += Advance(letter, glyphs) * m_ShrinkFactor;
        }
        y += line.Size * LineStep * m_ShrinkFactor;
    }
}

}
