/*
 * Turns a packed table of texts into a dictionary for one language, and reads small files of named
 * values. A table of languages drives the conversions between a language, its name, its picture
 * suffix and its column in a row. The language is applied while rows are read, so it must be set
 * before loading; a later change leaves the stored texts as they are. Lookups then go through the
 * key, with or without values to format.
 */
#include "engine/app/texts.h"

#include "engine/app/text_row.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"

#include <cstdlib>

namespace engine {

namespace {

struct KnownLanguage {
    Language Value;
    const char* Name;
    const char* PictureSuffix;
    std::string TextRow::*Text;
};
// The first entry is also what Find returns for a language that is not listed, so it must stay
// first. Korean has its own texts but uses the "en" pictures.
constexpr KnownLanguage KnownLanguages[] = {
    {Language::Unspecified, "Unspecified", "en", &TextRow::English},
    {Language::ChineseSimplified, "ChineseSimplified", "cn", &TextRow::ChineseSimplified},
    {Language::ChineseTraditional, "ChineseTraditional", "tw", &TextRow::ChineseTraditional},
    {Language::English, "English", "en", &TextRow::English},
    {Language::Korean, "Korean", "en", &TextRow::Korean},
};

const KnownLanguage& Find(Language language)
{
    for (const KnownLanguage& known : KnownLanguages) {
        if (known.Value == language) return known;
    }
    return KnownLanguages[0];
}

}

std::string LanguageName(Language language) { return Find(language).Name; }
const char* PictureSuffix(Language language) { return Find(language).PictureSuffix; }
std::string& TextIn(Language language, TextRow& row) { return row.*Find(language).Text; }

std::optional<Language> LanguageByName(std::string_view name)
{
    for (const KnownLanguage& known : KnownLanguages) {
        if (name == known.Name) return known.Value;
    }
    return {};
}

Language MachineLanguage()
{
    // The first variable that is not empty decides alone: with LC_ALL "fr_FR" and LANG "ko_KR" the
    // result is Unspecified, not Korean.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (!value || !*value) continue;
        const std::string_view locale = value;
        // Must come before the test for "zh", which would also match these two.
        if (locale.starts_with("zh_TW") || locale.starts_with("zh_HK")) return Language::ChineseTraditional;
        if (locale.starts_with("zh")) return Language::ChineseSimplified;
        if (locale.starts_with("ko")) return Language::Korean;
        if (locale.starts_with("en") || locale.starts_with("C") || locale.starts_with("POSIX"))
            return Language::English;
        return Language::Unspecified;
    }
    return Language::English;
}

Loading Texts::Load(const std::string& asset)
{
    const LoadPromise promise;
    const auto bytes = The<Assets>().Load<TextAsset>(asset, 100);
    m_Scope.When(bytes, [this, promise, asset](const Asset<TextAsset>& loaded) {
        if (loaded.IsFailed()) return promise.Fail(loaded.Reason());
        try {
            // The former texts are dropped first, so after a failed read only the rows before the
            // error remain.
            m_Texts.clear();
            Read(loaded->Text);
            promise.Succeed();
        } catch (const std::exception& error) {
            promise.Fail(asset + ": " + error.what());
        }
    });
    return promise.Loading();
}

void Texts::Read(std::string_view bytes)
{
    for (size_t at = 0; at < bytes.size();) {
        TextRow row;
        ReadBinaryRow(NextRow(bytes, at), row);
        if (row.Key.empty()) Fail("text {0} has no key", row.Id);
        // Moves only the text out of the row, so the key is still intact for the message about a
        // repeated key.
        if (!m_Texts.emplace(row.Key, Replace(std::move(TextIn(m_Language, row)), "|", "\n")).second)
            Fail("there are two texts \"{0}\"", row.Key);
    }
}

// For an unknown key the result refers to the argument itself, so it must not outlive the caller's
// string.
const std::string& Texts::Find(const std::string& key) const
{
    const auto found = m_Texts.find(key);
    if (found != m_Texts.end()) return found->second;
    if (!key.empty()) LogOnce(Level::Warning, "text \"{0}\" is missing, showing its key", key);
    return key;
}

std::string TextWithValues(const std::string& key, std::span<const FormatValue> values)
{
    const std::string& text = The<Texts>().Find(key);
    if (CountPlaceholders(text) > values.size())
        LogOnce(Level::Warning, "text \"{0}\" has more placeholders than values, removing the rest", key);
    return values.empty() ? text : std::string(FormatValues(text, values));
}

bool Config::Read(std::string_view text)
{
    while (!text.empty()) {
        // A line break "\r\n" ends the line at "\r"; the "\n" then gives an empty line, which is
        // skipped.
        const size_t end = std::min(text.find_first_of("\r\n"), text.size());
        const std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.empty() || line[0] == '#') continue;
        const auto pieces = Split(line, ':');
        // A value cannot contain a colon: "a:b:c" has three pieces and is invalid.
        if (pieces.size() != 2 || pieces[0].empty()) return false;
        if (!m_Values.emplace(pieces[0], pieces[1]).second) return false;
    }
    return true;
}

bool Config::ReadBinary(std::string_view bytes)
{
    try {
        for (size_t at = 0; at < bytes.size();) {
            // The name is read before the value because both calls advance the same position.
            const std::string_view name = NextRow(bytes, at), value = NextRow(bytes, at);
            if (name.empty() || !m_Values.emplace(name, value).second) return false;
        }
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

std::string Config::Text(const std::string& name, std::string fallback) const
{
    const auto found = m_Values.find(name);
    return found == m_Values.end() ? fallback : found->second;
}

bool Config::Bool(const std::string& name, bool fallback) const
{
    // A stored text other than "True" or "true", such as "1", counts as false, even if the
    // fallback is true.
    const std::string text = Text(name, fallback ? "True" : "False");
    return text == "True" || text == "true";
}

int Config::Int(const std::string& name, int fallback) const
{
    // The fallback is for a missing name only; a value that is not a number gives 0.
    return Has(name) ? ReadNumber<int>(Text(name)).value_or(0) : fallback;
}

float Config::Float(const std::string& name, float fallback) const
{
    return Has(name) ? ReadNumber<float>(Text(name)).value_or(0) : fallback;
}

}
