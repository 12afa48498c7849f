#include "engine/base/text.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

#include <regex>
#include <set>

// Each text that code names by its key must be there. A key that ends in "_" or has places is the beginning of some.
TEST(TextKeys, OfTheCodeAreInTheContent)
{
    const auto read = [](const std::filesystem::path& path) {
        std::ostringstream text;
        text << std::ifstream(path, std::ios::binary).rdbuf();
        return text.str();
    };
    std::set<std::string> keys;
    for (const auto& entry : std::filesystem::directory_iterator("content/texts")) {
        const std::string text = read(entry.path());
        for (const std::string_view line : engine::Split(text, '\n')) {
            const auto cells = engine::Split(line, '\t');
            if (cells.size() > 1 && cells[0].empty()) keys.emplace(cells[1]);
        }
    }
    ASSERT_GT(keys.size(), 100u);
    const std::regex literal("\"(text_[^\"]*)\"");
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src/game")) {
        if (!entry.is_regular_file()) continue;
        const std::string code = read(entry.path());
        for (std::sregex_iterator found(code.begin(), code.end(), literal), end; found != end; ++found) {
            const std::string key = (*found)[1], begin = key.substr(0, key.find('{'));
            const bool isBeginning = begin != key || key.ends_with('_');
            const auto first = keys.lower_bound(begin);
            EXPECT_TRUE(isBeginning ? first != keys.end() && first->starts_with(begin) : keys.contains(key))
                << entry.path().string() << ": " << key;
        }
    }
}
