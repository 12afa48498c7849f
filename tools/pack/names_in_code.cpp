/*
 * Searches the game's code as plain text for text keys and row numbers and compares them with the
 * packed tables. The constructor of Checker loads the keys and ids from the assets, then CheckFile
 * goes through one file after another and adds what has no match to Errors. A table that gave no
 * rows switches off the checks that need it, so the assets have to be packed first.
 */
#include "pack/names_in_code.h"

#include "engine/app/text_row.h"
#include "engine/base/files.h"
#include "engine/base/text.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <set>

namespace pack {

namespace fs = std::filesystem;
using namespace engine;

namespace {

std::string Read(const fs::path& file) { return ReadFile(file).value_or(""); }

std::vector<std::string> PackedRows(const fs::path& assets, const std::string& table) // rows in binary form
{
    // A file that cannot be read gives no bytes and thus no rows. NextRow must move `at` forward,
    // as nothing else ends the loop.
    const std::string bytes = Read(assets / "Assets/GameMain/Configs/DataTables" / (table + ".bytes"));
    std::vector<std::string> rows;
    for (size_t at = 0; at < bytes.size();) rows.emplace_back(NextRow(bytes, at));
    return rows;
}

// The cast is needed because a byte above 127 can be a negative char, for which isalnum is
// undefined.
bool IsWord(char letter) { return std::isalnum(uint8_t(letter)) || letter == '_'; }

// Each name is a file name, a key of m_Ids and, with "Id" added, the type of a constant.
constexpr const char* Tables[] = {"UISound", "GameSound", "UIEffect", "GameEffect", "Music", "Residue"};

class Checker {
public:
    explicit Checker(const fs::path& assets)
    {
        for (const std::string& bytes : PackedRows(assets, "Localization")) {
            TextRow row;
            ReadBinaryRow(bytes, row);
            m_Keys.insert(row.Key);
        }
        for (const char* table : Tables) {
            for (const std::string& row : PackedRows(assets, table)) {
                size_t begin = 0;
                // The id is the first value of a row, so the rest is not decoded.
                m_Ids[table].insert(ReadVarInt(row, begin));
            }
        }
    }

    void CheckFile(const std::string& name, std::string_view code)
    {
        const auto reportError = [&](size_t at, const std::string& text) {
            const auto line = std::count(code.begin(), code.begin() + std::ptrdiff_t(at), '\n') + 1;
            Errors.push_back(Format("{0}:{1} {2}", name, long(line), text));
        };
        constexpr std::string_view begin = "\"text_";
        for (size_t at = code.find(begin); at != code.npos; at = code.find(begin, at + 1)) {
            // `at` is the opening quote. For "text_ok" at 0 the closing quote is at 8, so the key
            // has 8 - 0 - 1 = 7 letters.
            const std::string_view key = code.substr(at + 1, code.find('"', at + 1) - at - 1);
            if (!m_Keys.empty() && !HasKey(key)) reportError(at, Format("{0}: there is no such text", key));
        }
        for (const char* table : Tables) { // finds constants like "constexpr GameSoundId ExplosionSound = 10035;"
            const std::string type = "constexpr " + std::string(table) + "Id ";
            for (size_t at = code.find(type); at != code.npos; at = code.find(type, at + 1)) {
                const std::string_view line = code.substr(at, code.find_first_of("\n", at) - at);
                const size_t equals = line.find(" = ");
                // A constant whose value does not begin with a digit is passed over.
                if (equals == line.npos || !std::isdigit(uint8_t(line[equals + 3]))) continue;
                const std::string_view number = line.substr(equals + 3, line.find(';') - equals - 3);
                if (!m_Ids[table].empty() && !m_Ids[table].contains(ToInt(number)))
                    reportError(at, Format("{0}: there is no such row in {1}", number, table));
            }
        }
        for (size_t open = code.find('('); open != code.npos; open = code.find('(', open + 1)) {
            size_t from = open;
            while (from > 0 && IsWord(code[from - 1])) --from;
            const std::string table = FindTable(code.substr(from, open - from));
            if (table.empty() || m_Ids[table].empty()) continue; // a table without rows is reported elsewhere
            // The search ends at the next parenthesis, so a number inside a nested call is judged
            // by the name of that call.
            const size_t end = std::min(code.find_first_of("();", open + 1), code.size());
            for (size_t at = open + 1; at < end; ++at) {
                if (!std::isdigit(uint8_t(code[at])) || IsWord(code[at - 1]) || code[at - 1] == '.') continue;
                // Letters are taken along, so that "0x2710" is one word and fails the test for
                // digits below.
                size_t last = at;
                while (last < end && IsWord(code[last])) ++last;
                const std::string_view number = code.substr(at, last - at);
                const bool isId =
                    number.size() >= 4 && number.size() <= 6 &&
                    std::all_of(number.begin(), number.end(), [](char c) { return std::isdigit(uint8_t(c)); });
                // Numbers that are no ids themselves: 10017 in "10017 + level", and 2500 in "2500.f".
                const bool isOther = code.substr(last, 2) == " +" || code[last] == '.';
                if (isId && !isOther && !m_Ids[table].contains(ToInt(number)))
                    reportError(at, Format("{0}: there is no such row in {1}", number, table));
                at = last;
            }
        }
    }

    std::vector<std::string> Errors;

private:
    // For "text_hero_{0}" the beginning is "text_hero_". The keys are sorted, so if any key begins
    // like this, the first one that is not less than the beginning does.
    bool HasKey(std::string_view key) const
    {
        const std::string_view begin = key.substr(0, key.find('{'));
        if (begin == key && !key.ends_with('_')) return m_Keys.contains(key);
        const auto first = m_Keys.lower_bound(begin);
        return first != m_Keys.end() && first->starts_with(begin);
    }

    // "Music" is tried first and has no variant for the UI. "PlaySound" gives "GameSound".
    static std::string FindTable(std::string_view call) // returns "UISound" for "PlayUISound"; "": another function
    {
        const bool isUI = call.find("UI") != call.npos;
        for (const char* kind : {"Music", "Sound", "Effect"}) {
            if (call.find(kind) == call.npos) continue;
            return kind == std::string_view("Music") ? kind : (isUI ? "UI" : "Game") + std::string(kind);
        }
        return "";
    }

    std::set<std::string, std::less<>> m_Keys;
    std::map<std::string, std::set<int>> m_Ids;
};

}

std::vector<std::string> CheckNamesInCode(const fs::path& code, const fs::path& assets)
{
    Checker checker(assets);
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(code)) {
        if (entry.is_regular_file()) files.push_back(entry.path());
    }
    // The order of a directory iterator is unspecified; sorting keeps the order of the errors the
    // same in each run.
    std::sort(files.begin(), files.end());
    for (const fs::path& file : files) checker.CheckFile(file.lexically_normal().generic_string(), Read(file));
    return checker.Errors;
}

}
