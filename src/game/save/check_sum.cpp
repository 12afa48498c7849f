#include "game/save/check_sum.h"

#include "engine/base/text.h"

namespace game {

namespace {

constexpr std::string_view Key = R"("CheckSum":")", BagKey = R"("0":{"id":0,"num":)";

int SumOf(std::string_view text) // FNV-1a: no change of a single byte leaves it as it was
{
    uint32_t sum = 2166136261u;
    for (const char c : text) sum = (sum ^ uint8_t(c)) * 16777619u;
    return int(sum);
}

}

std::string AddCheckSum(std::string text, bool isBag)
{
    const int sum = SumOf(text);
    text.pop_back(); // the closing brace
    if (text.size() > 1) text += ',';
    return text.append(isBag ? BagKey : Key).append(std::to_string(sum)).append(isBag ? "}}" : "\"}");
}

std::string TakeCheckSum(const std::string& text)
{
    const bool isBag = text.ends_with("}}");
    const std::string_view key = isBag ? BagKey : Key;
    const size_t at = text.rfind(key);
    if (at == std::string::npos || at == 0) return text;
    // Only what ends the text counts: an older game keeps the sum in its bag, and puts new items behind it.
    if (text.find_first_not_of("-0123456789", at + key.size()) != text.size() - 2) return text;
    const std::string rest = text.substr(0, at - (text[at - 1] == ',')) + "}";
    if (AddCheckSum(rest, isBag) != text) engine::Fail("its check sum is another one");
    return rest;
}

}
