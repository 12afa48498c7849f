#include "engine/base/text.h"
#include "pack/tables.h"
#include "tests/pack/packed.h"

#include <regex>

namespace pack {
void CheckReferences(Job&);
}

using Texts = std::vector<std::string>;

namespace {

// Returns a cell that follows a column's rule, but refers to `missingId`: [1,987654,1] for "[1, Item, count] or …".
std::string CellWith(const std::string& missingId, const std::string& names, bool isFlat)
{
    static const std::regex groups(R"(\[([^\]]*)\])"), references("[A-Z{]"), literals(R"(^'(.*)'$|^(\d+).*$)");
    for (std::sregex_iterator group(names.begin(), names.end(), groups), end; group != end; ++group) {
        Texts places;
        bool isIt = false;
        const std::string shape = (*group)[1];
        for (const std::string_view piece : engine::Split(shape, ',')) {
            const std::string place(engine::Trim(piece));
            std::smatch literal;
            if (place == "...") continue;
            if (std::regex_match(place, literal, literals)) {
                places.push_back(literal[1].str() + literal[2].str());
            } else if (std::regex_search(place, references)) {
                places.push_back(missingId);
                isIt = true;
            } else {
                places.emplace_back("1");
            }
        }
        if (isIt) return isFlat ? engine::Join(places, ",") : "[" + engine::Join(places, ",") + "]";
    }
    return missingId;
}

}

// Puts an id that does not exist into each column that refers to other rows, texts or files. The columns' own rules
// provide the cases, so new columns are tested automatically.
TEST(References, MissingRowsAndFilesAreReportedWithTheirLine)
{
    const TestFolder assets;
    const std::vector<pack::Rule> rules{{"", "", pack::CheckReferences}};
    ASSERT_EQ(pack::Pack("content", assets.Path, rules).Errors, Texts{}); // the unchanged content has no errors

    int tried = 0;
    // Breaks the hero rows in a second run of their own, because the checks of other tables need valid heroes.
    for (const bool areHeroes : {false, true}) {
        TestFolder bad;
        std::filesystem::copy("content", bad.Path, std::filesystem::copy_options::recursive);
        Texts expected;
        for (const auto& entry : std::filesystem::directory_iterator(bad.Path / "tables")) {
            const std::string table = entry.path().stem();
            if (entry.path().extension() != ".tsv" || areHeroes != (table == "NewRoleBase")) continue;
            const std::string file = "tables/" + table + ".tsv", text = bad.Read(file);
            std::vector<std::vector<std::string>> lines;
            for (const std::string_view line : engine::Split(text, '\n')) {
                auto& cells = lines.emplace_back();
                for (const std::string_view cell : engine::Split(line, '\t')) cells.emplace_back(cell);
            }
            const auto isRow = [](const auto& cells) { return cells.size() > 1 && cells[0].empty(); };
            const auto columns = pack::ColumnsOf(*pack::MakeRow(table));
            for (size_t column = 1; column < columns.size(); ++column) {
                const auto& [name, names] = columns[column];
                if (!std::regex_search(names, std::regex("[A-Z{]"))) continue;
                const std::string missingId = std::to_string(900001 + expected.size()); // no table has this id
                const bool isFlat = std::any_of(lines.begin() + 1, lines.end(), [&](const auto& cells) {
                    return isRow(cells) && !cells[column].empty() && cells[column][0] != '[';
                });
                for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
                    if (!isRow(*line)) continue;
                    (*line)[column] = CellWith(missingId, names, isFlat);
                    if (name == "Id") break; // change only one row: two equal ids would cause a different error
                }
                expected.push_back(engine::Format("{0}:[0-9]+ {1}: .*{2}.*", file, name, missingId));
            }
            bad.Write(file, engine::Join(lines, "\n", [](const Texts& cells) { return engine::Join(cells, "\t"); }));
        }

        const Texts errors = pack::Pack(bad.Path, assets.Path, rules).Errors;
        for (const std::string& one : expected) {
            const std::regex error(one);
            EXPECT_TRUE(std::any_of(errors.begin(), errors.end(), [&](const auto& text) {
                return std::regex_match(text, error);
            })) << one;
        }
        tried += int(expected.size());
    }
    EXPECT_GT(tried, 100);
}
