#include "engine/base/files.h"
#include "engine/base/text.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>

using namespace engine;

namespace {

std::map<std::string, size_t> ReadPlaces() // of each text, in the language that has most
{
    std::map<std::string, size_t> places;
    for (const auto& file : std::filesystem::directory_iterator("content/texts")) {
        for (const std::string_view line : Split(*ReadFile(file.path().string()), '\n')) {
            const auto cells = Split(line, '\t');
            if (cells.size() < 3 || line[0] == '#') continue;
            for (size_t i = 2; i < cells.size(); ++i) {
                size_t& most = places[std::string(cells[1])];
                most = std::max(most, PlacesIn(cells[i]));
            }
        }
    }
    return places;
}

// What stands between the brackets of a call, behind its first argument.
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

// "Not enough: {0}" tells a player nothing: whoever asks for a text by its key gives it all its values.
TEST(Texts, EachPlaceIsFilled)
{
    const auto places = ReadPlaces();
    int seen = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("src/game")) {
        if (file.path().extension() != ".cpp") continue;
        const std::string code = *ReadFile(file.path().string());
        constexpr std::string_view call = "Text(\"text_";
        for (size_t at = code.find(call); at != code.npos; at = code.find(call, at + 1)) {
            const size_t key = at + 6, end = code.find('"', key);
            const auto known = places.find(code.substr(key, end - key));
            if (known == places.end()) continue; // the first half of a key
            ++seen;
            EXPECT_GE(MoreArguments(code, key - 1), known->second) << file.path() << ": " << known->first;
        }
    }
    EXPECT_GT(seen, 100);
}
