#include "game/save/json_repair.h"

#include <algorithm>
#include <cctype>
#include <span>

namespace game {

using engine::Json;

namespace {

using Members = std::span<const std::pair<std::string, Json>>;

bool HasMembers(const Json& json)
{
    return json.Kind == engine::JsonKind::Object || json.Kind == engine::JsonKind::List;
}
bool HasEntries(const Json& json) // true for a list, and for an object whose keys are numbers
{
    return json.Kind == engine::JsonKind::List ||
           (json.Kind == engine::JsonKind::Object && !json.Members.empty() &&
            std::all_of(json.Members.begin(), json.Members.end(),
                        [](const auto& member) { return std::isdigit(uint8_t(member.first[0])) != 0; }));
}

class JsonRepairer {
public:
    explicit JsonRepairer(const std::function<bool(const Json&)>& isAccepted) : m_IsAccepted(isAccepted) {}

    Json Repair(const Json& whole)
    {
        m_Root.Kind = whole.Kind;
        Add(m_Root, whole.Members, HasEntries(whole));
        return std::move(m_Root);
    }

private:
    // Adds `candidates` to `kept`, a part of m_Root. If m_IsAccepted rejects the result, adds each half of
    // `candidates` separately, and so on, until only the data that causes the error is left out.
    void Add(Json& kept, Members candidates, bool areEntries)
    {
        if (candidates.empty()) return;
        const size_t before = kept.Members.size();
        kept.Members.insert(kept.Members.end(), candidates.begin(), candidates.end());
        if (m_IsAccepted(m_Root)) return;
        kept.Members.resize(before);
        if (candidates.size() > 1) {
            Add(kept, candidates.first(candidates.size() / 2), areEntries);
            Add(kept, candidates.subspan(candidates.size() / 2), areEntries);
        } else if (HasMembers(candidates[0].second)) {
            AddPart(kept, candidates[0], areEntries);
        }
    }

    // Adds the acceptable part of a member. The plain values of a list entry are kept or dropped together: a hero
    // with half of the values is worse than a missing hero.
    void AddPart(Json& kept, const std::pair<std::string, Json>& rejected, bool isEntry)
    {
        const auto isPlain = [&](const auto& member) { return isEntry && !HasMembers(member.second); };
        std::vector<std::pair<std::string, Json>> rest;
        Json part;
        part.Kind = rejected.second.Kind;
        for (const auto& member : rejected.second.Members) (isPlain(member) ? part.Members : rest).push_back(member);
        kept.Members.emplace_back(rejected.first, std::move(part));
        if (m_IsAccepted(m_Root))
            Add(kept.Members.back().second, rest, HasEntries(rejected.second));
        else
            kept.Members.pop_back();
    }

    const std::function<bool(const Json&)>& m_IsAccepted;
    Json m_Root;
};

// Repairs a truncated text: cuts it after the last complete list, object or top-level member, and adds the missing
// closing brackets.
std::string CloseTruncated(std::string_view text)
{
    std::string open, closers; // closing brackets needed at the current position, and at `end`
    size_t end = 0;
    bool isQuoted = false;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (isQuoted) {
            if (c == '\\')
                ++i;
            else
                isQuoted = c != '"';
            continue;
        }
        const bool isClosing = c == '}' || c == ']';
        if (c == '"')
            isQuoted = true;
        else if (c == '{' || c == '[')
            open += c == '{' ? '}' : ']';
        else if (isClosing && (open.empty() || open.back() != c))
            break;
        else if (isClosing)
            open.pop_back();
        if (isClosing || (c == ',' && open.size() == 1)) {
            end = i + isClosing;
            closers = open;
        }
    }
    std::reverse(closers.begin(), closers.end());
    return std::string(text.substr(0, end)) + closers;
}

Json ParseReadable(const std::string& text)
{
    for (const std::string& tried : {text, CloseTruncated(text)}) {
        try {
            return engine::ParseJson(tried);
        } catch (const std::exception&) {}
    }
    return {};
}

}

Json RepairJson(const Json& whole, const std::function<bool(const Json&)>& isAccepted)
{
    return JsonRepairer(isAccepted).Repair(whole);
}

Json ParseDamagedJson(std::string text, bool isPlainJson)
{
    if (isPlainJson) return ParseReadable(text);
    Json json;
    // Tries these endings, so that a value whose second half is missing keeps its first half.
    for (const char* end : {"", "}", "\"}", "\\\"}"}) {
        try {
            json = engine::ParseJson(text + end);
            break;
        } catch (const std::exception&) {}
    }
    if (json.Kind != engine::JsonKind::Object) json = ParseReadable(text);
    for (auto& [key, value] : json.Members) value = ParseReadable(value.Text);
    std::erase_if(json.Members, [](const auto& member) { return member.second.Kind == engine::JsonKind::Null; });
    return json;
}

}
