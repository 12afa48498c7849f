#pragma once
#include "engine/base/scope.h"
#include "engine/base/text.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace engine {

// A run uses one language; changing it restarts the game. Settings store the name of the value.
enum class Language { Unspecified = 0, ChineseSimplified = 8, ChineseTraditional = 9, English = 14, Korean = 25 };
std::string LanguageName(Language language);
std::optional<Language> LanguageByName(std::string_view name);
const char* PictureSuffix(Language language); // suffix in the names of the language's pictures: cn, tw or en
Language MachineLanguage();                   // the device's language; Unspecified: the game does not support it

// The dictionary: texts by key in the current language.
class Texts {
public:
    void SetLanguage(Language language) { m_Language = language; } // call before Load
    Language CurrentLanguage() const { return m_Language; }
    Loading Load(const std::string& asset); // asset: a packed file of TextRows
    void Read(std::string_view bytes);      // throws at a repeated or empty key, but keeps the texts read before it
    bool IsEmpty() const { return m_Texts.empty(); }
    bool Has(const std::string& key) const { return m_Texts.contains(key); }
    const std::string& Find(const std::string& key) const; // unknown key: logs this once and returns the key

private:
    Language m_Language = Language::English;
    std::unordered_map<std::string, std::string> m_Texts;
    Scope m_Scope;
};

std::string TextWithValues(const std::string& key, std::span<const FormatValue> values);
template <class... A>
std::string Text(const std::string& key, const A&... values)
{
    if constexpr (sizeof...(values) == 0) {
        return TextWithValues(key, {});
    } else {
        const FormatValue list[] = {FormatValue(values)...};
        return TextWithValues(key, list);
    }
}

// Named values from a text file with lines such as "name:value". Lines that begin with "#" are comments.
class Config {
public:
    bool Read(std::string_view text);        // false: invalid line or repeated name; values before it are kept
    bool ReadBinary(std::string_view bytes); // format: name, value, name, value …, each after its length
    bool Has(const std::string& name) const { return m_Values.contains(name); }
    std::string Text(const std::string& name, std::string fallback = "") const;
    bool Bool(const std::string& name, bool fallback = false) const;
    int Int(const std::string& name, int fallback = 0) const;
    float Float(const std::string& name, float fallback = 0) const;

private:
    std::unordered_map<std::string, std::string> m_Values;
};

}
