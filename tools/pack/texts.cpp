/*
 * Checks the text tables and packs them into a single table, "Localization". PackTexts turns each
 * line into a row, tests its key, translations, characters and placeholders, and reports problems
 * with file and line. Only after these tests does it replace the number names in the row's texts.
 * ReadTextKeys takes just the keys from the same tables, for code that must know which texts
 * exist.
 */
#include "pack/texts.h"

#include "engine/app/text_row.h"
#include "engine/base/lists.h"
#include "engine/gui/glyphs.h"
#include "game/core/setting_manager.h"
#include "pack/skills.h"

#include <algorithm>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <map>
#include <set>

namespace pack {

using namespace engine;

namespace {

// Returns the placeholders in a text: "0" and "1" for "{0} {1:D2}".
std::set<std::string> Placeholders(std::string_view text)
{
    // A set, so translations may reorder or repeat placeholders: "{1} {0}" matches "{0} {1}", and
    // "{0:D2}" matches "{0}".
    std::set<std::string> placeholders;
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1)) {
        const std::string_view inside = text.substr(at + 1, text.find('}', at) - at - 1);
        placeholders.emplace(inside.substr(0, inside.find(':')));
    }
    return placeholders;
}

// Finds characters that no font of the user interface contains. The game would draw them as boxes.
class FontCoverage {
public:
    FontCoverage()
    {
        FT_Init_FreeType(&m_Library);
        for (const gui::FontFile& font : gui::FontFiles()) {
            FT_Face face = nullptr; // null: the font is missing, which PackInterface reports
            if (FT_New_Face(m_Library, font.Installed, 0, &face) == 0) m_Faces.push_back(face);
        }
    }
    ~FontCoverage() { FT_Done_FreeType(m_Library); } // also frees the faces
    // A copy would free the same library a second time.
    FontCoverage(const FontCoverage&) = delete;

    std::string FindMissing(std::string_view text)
    {
        for (size_t at = 0; at < text.size();) {
            const size_t begin = at;
            const int letter = Utf8Next(text, at);
            // Control characters such as line breaks need no glyph. m_Known holds characters that
            // passed before, which saves asking the fonts again.
            if (letter < ' ' || m_Known.contains(letter)) continue;
            const auto draws = [letter](FT_Face face) { return FT_Get_Char_Index(face, FT_ULong(letter)) != 0; };
            // One font with the character is enough. If no font could be opened, every character
            // passes, so that missing fonts do not cause an error for each text.
            if (!m_Faces.empty() && std::none_of(m_Faces.begin(), m_Faces.end(), draws))
                return std::string(text.substr(begin, at - begin));
            m_Known.insert(letter);
        }
        return "";
    }

private:
    FT_Library m_Library = nullptr;
    std::vector<FT_Face> m_Faces;
    std::set<int> m_Known;
};

}

TextKeys ReadTextKeys(Job& job)
{
    TextKeys keys;
    // Duplicate and empty keys pass silently here, because PackTexts reports them.
    for (const std::string& file : job.List("texts", ".tsv"))
        EachLine(job, file, [&](const Line& line) { keys.emplace(line.OptionalCell(1)); });
    return keys;
}

void PackTexts(Job& job)
{
    FontCoverage fonts;
    const SkillTexts skills(job);
    std::vector<TextRow> texts;
    // Maps each key to the place of its first definition, as "file:line", across all tables.
    std::map<std::string, std::string> known;
    // This order fixes the cell numbers used below: 1 is the key, and the languages start at 2.
    std::vector<std::string> columns{"#", "key"};
    for (const Language language : Languages) columns.push_back(LanguageName(language));
    for (const std::string& file : job.List("texts", ".tsv")) {
        CheckColumns(job, file, columns);
        EachLine(job, file, [&](const Line& line) {
            const auto reportError = [&](const std::string& text) { job.Error(file, line.Number, text); };
            TextRow& row = texts.emplace_back();
            // Ids count from 1 through all tables, so inserting a line shifts the ids of all later
            // texts.
            row.Id = int(texts.size());
            row.Key = line.OptionalCell(1);
            // If the key exists, emplace keeps the old entry, so a third definition also names the
            // first one.
            const auto [entry, isNew] = known.emplace(row.Key, Format("{0}:{1}", file, line.Number));
            if (!isNew) reportError(Format("{0}: already defined in {1}", row.Key, entry->second));
            if (row.Key.empty()) reportError("key: empty; expected the name of the text");
            for (size_t i = 0; i < std::size(Languages); ++i) {
                std::string& text = TextIn(Languages[i], row);
                text = line.OptionalCell(i + 2);
                // Only languages that the settings offer must have a text. The others fall back to
                // English without an error.
                if (text.empty() && Contains(game::SettingManager::Languages, Languages[i]))
                    reportError(Format("{0}: no text in {1}", row.Key, LanguageName(Languages[i])));
                // The fallback and the placeholder test read row.English, so they rely on English
                // being filled before the other languages.
                if (text.empty()) text = row.English;
                if (const std::string letter = fonts.FindMissing(text); !letter.empty())
                    reportError(Format("{0}: no font can draw {1}", row.Key, letter));
                if (Placeholders(text) != Placeholders(row.English))
                    reportError(Format("{0}: \"{1}\" has other placeholders than the English text", row.Key, text));
            }
            // A separate loop, because the tests above must compare each language with the English
            // text as it was written.
            for (const Language language : Languages) {
                std::string& text = TextIn(language, row);
                text = skills.ReplaceNumberNames(row.Key, text);
            }
        });
    }
    for (const Language language : game::SettingManager::Languages) {
        const std::string name = Format("text_settings_language_{0}", int(language));
        if (job.Has("texts/lobby.tsv") && !known.contains(name))
            job.Error("texts/lobby.tsv", 1, Format("no text {0}, the name of {1}", name, LanguageName(language)));
    }
    WriteTable(job, "Localization", texts);
}

}
