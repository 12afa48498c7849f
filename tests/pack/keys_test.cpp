/*
 * Searches the game's source code for keys of texts and for numbers of sounds and effects, and
 * checks that the content has them. The keys come from content/texts, but the numbers come from
 * the packed tables in build/assets, so the assets must be packed before this runs.
 */
#include "engine/base/fields.h"
#include "engine/base/text.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

#include <regex>
#include <set>

// What code names by a key or a number must be in the content.
namespace {

// A file that cannot be opened gives an empty string, which the tests notice by their checks for
// empty sets.
std::string Read(const std::filesystem::path& path)
{
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}

// The match points into `code`, so `each` must copy what it wants to keep.
template <class F>
void EachMatch(const std::regex& pattern, F each) // of the game's code
{
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src/game")) {
        if (!entry.is_regular_file()) continue;
        const std::string code = Read(entry.path());
        for (std::sregex_iterator found(code.begin(), code.end(), pattern), end; found != end; ++found)
            each(entry.path().string(), *found);
    }
}

std::set<int> Ids(const std::string& table)
{
    const std::string bytes = Read("build/assets/Assets/GameMain/Configs/DataTables/" + table + ".bytes");
    std::set<int> ids;
    for (size_t at = 0; at < bytes.size();) {
        // Each row begins with its size, and its first value is the id. Reading the id moves only
        // `begin`. With a size of 5 stored in one byte, `at` goes from 0 to 1 and then to 6, the
        // next row.
        const size_t size = size_t(engine::ReadPacked(bytes, at));
        size_t begin = at;
        ids.insert(engine::ReadPacked(bytes, begin));
        at += size;
    }
    return ids;
}

}

// A key that ends in "_" or has places is the beginning of some.
TEST(CodeNames, Texts)
{
    std::set<std::string> keys;
    for (const auto& entry : std::filesystem::directory_iterator("content/texts")) {
        const std::string text = Read(entry.path());
        for (const std::string_view line : engine::Split(text, '\n')) {
            const auto cells = engine::Split(line, '\t');
            if (cells.size() > 1 && cells[0].empty()) keys.emplace(cells[1]);
        }
    }
    ASSERT_GT(keys.size(), 100u);
    EachMatch(std::regex("\"(text_[^\"]*)\""), [&](const std::string& file, const std::smatch& found) {
        // "text_name_role_{0}" is cut to "text_name_role_". The first key that is not less than
        // this begins with it if any key does.
        const std::string key = found[1], begin = key.substr(0, key.find('{'));
        const bool isBeginning = begin != key || key.ends_with('_');
        const auto first = keys.lower_bound(begin);
        EXPECT_TRUE(isBeginning ? first != keys.end() && first->starts_with(begin) : keys.contains(key))
            << file << ": " << key;
    });
}

TEST(CodeNames, SoundsAndEffects)
{
    std::map<std::string, std::set<int>> tables;
    for (const char* table : {"UISound", "Music", "GameSound", "UIEffect", "GameEffect"})
        ASSERT_FALSE((tables[table] = Ids(table)).empty()) << table;
    const std::regex call("(\\w*(Music|Sound|Effect)\\w*)\\(([^;()]*)\\)"), number("\\b[0-9]{4,6}\\b");
    EachMatch(call, [&](const std::string& file, const std::smatch& found) {
        const std::string name = found[1], kind = found[2], arguments = found[3];
        const bool isUI = name.find("UI") != name.npos;
        // PlayUISound has the kind Sound and contains "UI", so its numbers are looked up in
        // UISound. Music has a single table.
        const std::string table = kind == "Music" ? kind : (isUI ? "UI" : "Game") + kind;
        for (std::sregex_iterator id(arguments.begin(), arguments.end(), number), end; id != end; ++id)
            EXPECT_TRUE(tables[table].contains(engine::ToInt(id->str())))
                << file << ": " << found.str() << " " << table;
    });
}
