#include "game/save/check_sum.h"

#include "engine/base/text.h"

namespace game {

namespace {

// Text before and after the number of the check sum.
struct CheckSumMember {
    std::string_view Begin, End;
};
constexpr CheckSumMember Kinds[] = { // indexed by CheckSumKind
    {R"("CheckSum":")", R"("})"},
    {R"("0":{"id":0,"num":)", "}}"},
    {R"("CheckSum":{"CheckSum":")", R"("}})"}};

int SumOf(std::string_view text) // FNV-1a: every change of a single byte changes the result
{
    uint32_t sum = 2166136261u;
    for (const char c : text) sum = (sum ^ uint8_t(c)) * 16777619u;
    return int(sum);
}

}

std::string AddCheckSum(std::string text, CheckSumKind kind)
{
    const auto& [begin, end] = Kinds[size_t(kind)];
    const int sum = SumOf(text);
    text.pop_back(); // remove the closing brace
    if (text.size() > 1) text += ',';
    return text.append(begin).append(std::to_string(sum)).append(end);
}

std::string RemoveCheckSum(const std::string& text)
{
    for (const CheckSumKind kind : {CheckSumKind::Module, CheckSumKind::Bag, CheckSumKind::Archive}) {
        const auto& [begin, end] = Kinds[size_t(kind)];
        const size_t at = text.rfind(begin);
        if (at == std::string::npos || at == 0 || !text.ends_with(end)) continue;
        // An older release mistook the check sum for an item and added items after it. Ignores such an old check sum.
        if (text.find_first_not_of("-0123456789", at + begin.size()) != text.size() - end.size()) continue;
        const std::string rest = text.substr(0, at - (text[at - 1] == ',')) + "}";
        if (AddCheckSum(rest, kind) != text) engine::Fail("wrong check sum");
        return rest;
    }
    return text;
}

bool HasValidCheckSum(const std::string& text)
{
    try {
        return RemoveCheckSum(text) != text;
    } catch (const std::exception&) {
        return false;
    }
}

}
