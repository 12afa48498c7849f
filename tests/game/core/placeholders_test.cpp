#include "engine/base/files.h"
#include "engine/base/text.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>

using namespace engine;

namespace {

std::map<std::string, size_t> CountByKey() // text key → maximum number of placeholders in any language
{
    std::map<std::string, size_t> placeholders;
    for (const auto& file : std::filesystem::directory_iterator("content/texts")) {
        const std::string texts = *ReadFile(file.path().string());
        for (const std::string_view line : Split(texts, '\n')) {
            const auto cells = Split(line, '\t');
            if (cells.size() < 3 || line[0] == '#') continue;
            for (size_t i = 2; i < cells.size(); ++i) {
                size_t& max = placeholders[std::string(cells[1])];
                max = std::max(max, CountPlaceholders(cells[i]));
            }
        }
    }
    return placeholders;
}

// Returns the number of arguments after the first argument of a call.
size_t MoreArguments(std::string_view code, size_t at)
{
    size_t commas = 0;
    bool isQuoted = false;
    for (int depth = 0; at < code.size(); ++at) {
        const char letter = code[at];
        if (letter == '"' && code[at - 1] != '\\') isQuoted = !isQuoted;
        if (isQuoted) continue;
        if (letter == '(' || letter == '{' || letter == '[') ++depth;
        if ((letter == ')' || letter == '}' || letter == ']') && --depth < 0) return commas;
        commas += letter == ',' && depth == 0;
    }
    return commas;
}

}

// Code that uses a text by its key must pass values for all its placeholders. Otherwise players see "Not enough:
// {0}".
TEST(Texts, CodePassesAllValuesOfItsTexts)
{
    const auto placeholders = CountByKey();
    int seen = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("src/game")) {
        if (file.path().extension() != ".cpp") continue;
        const std::string code = *ReadFile(file.path().string());
        constexpr std::string_view call = "Text(\"text_";
        for (size_t at = code.find(call); at != code.npos; at = code.find(call, at + 1)) {
            const size_t key = at + 6, end = code.find('"', key);
            const auto known = placeholders.find(code.substr(key, end - key));
            if (known == placeholders.end()) continue; // the code only contains the start of this key
            ++seen;
            EXPECT_GE(MoreArguments(code, key - 1), known->second) << file.path() << ": " << known->first;
        }
    }
    EXPECT_GT(seen, 100);
}
