#pragma once
#include "engine/base/fields.h"

namespace engine {

// One text of the dictionary in all its languages; "|" breaks the line.
struct TextRow : DataRow {
    std::string Key, ChineseSimplified, ChineseTraditional, English, Korean;

    void Fields(Archive& a) override
    {
        a("Id", Id)("Key", Key)("ChineseSimplified", ChineseSimplified)("ChineseTraditional", ChineseTraditional);
        a("English", English)("Korean", Korean);
    }
};

}
