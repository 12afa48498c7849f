#pragma once
#include "engine/base/scope.h"
#include "engine/base/text.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace engine {

// One language per run; changing it restarts the game. The names are what is stored.
enum class Language { Unspecified = 0, ChineseSimplified = 8, ChineseTraditional = 9, English = 14, Korean = 25 };
std::string LanguageName(Language language);
std::optional<Language> LanguageByName(std::string_view name);
const char* PictureEnd(Language language); // of a language's pictures: cn, tw, en
Language MachineLanguage();                // what the device speaks; Unspecified for one that we do not

// The dictionary: texts by key in the current language, "|" standing for a line break.
class Texts {
public:
    void SetLanguage(Language language) { m_Language = language; } // before the load
    Language Current() const { return m_Language; }
    Loading Load(const std::string& asset); // of the packed text rows
    void Read(std::string_view bytes);      // a repeated or empty key is an error; what stood before it stays
    bool Has(const std::string& key) const { return m_Texts.contains(key); }
    const std::string& Find(const std::string& key) const; // missing: the key itself, logged once

private:
    Language m_Language = Language::English;
    std::unordered_map<std::string, std::string> m_Texts;
    Scope m_Scope;
};

std::string TextList(const std::string& key, std::span<const FormatValue> values);
template <class... A>
std::string Text(const std::string& key, const A&... values)
{
    if constexpr (sizeof...(values) == 0) {
        return TextList(key, {});
    } else {
        const FormatValue list[] = {FormatValue(values)...};
        return TextList(key, list);
    }
}

// Lines "name:value", "#" a comment.
class Config {
public:
    bool Read(std::string_view text);        // false at a broken line or a repeated name; those before it stay
    bool ReadBinary(std::string_view bytes); // name, value, name, value …, each after its length
    bool Has(const std::string& name) const { return m_Values.contains(name); }
    std::string Text(const std::string& name, std::string otherwise = "") const;
    bool Bool(const std::string& name, bool otherwise = false) const;
    int Int(const std::string& name, int otherwise = 0) const;
    float Float(const std::string& name, float otherwise = 0) const;

private:
    std::unordered_map<std::string, std::string> m_Values;
};

}
