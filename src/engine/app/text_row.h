#pragma once
#include "engine/app/texts.h"
#include "engine/base/fields.h"

namespace engine {

// A text of the dictionary in all languages; "|" is a line break.
struct TextRow : DataRow {
    std::string Key, ChineseSimplified, ChineseTraditional, English, Korean;

    void Fields(Archive& a) override
    {
        a("Id", Id)("Key", Key)("ChineseSimplified", ChineseSimplified)("ChineseTraditional", ChineseTraditional);
        a("English", English)("Korean", Korean);
    }
};

// All languages, in the order of their columns in content/texts/.
inline constexpr Language Languages[] = {Language::English, Language::ChineseSimplified, Language::ChineseTraditional,
                                         Language::Korean};
std::string& TextIn(Language language, TextRow& row);

}
