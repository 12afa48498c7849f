/*
 * Gives each distinct text one number through a single table that all threads share under a lock.
 * The constructor looks the text up and appends it if it is new; Text goes back from the number to
 * the stored string.
 */
#include "engine/base/name.h"

#include <deque>
#include <mutex>
#include <unordered_map>

namespace engine {

namespace {
// Never destroyed, because static constants contain names.
struct AllNames {
    std::mutex Lock;
    std::deque<std::string> Texts{""};
    std::unordered_map<std::string_view, int> Numbers{{"", 0}};
};

AllNames& All()
{
    static AllNames& names = *new AllNames;
    return names;
}
}

Name::Name(std::string_view text)
{
    AllNames& names = All();
    const std::lock_guard lock(names.Lock);
    if (const auto found = names.Numbers.find(text); found != names.Numbers.end()) {
        m_Number = found->second;
        return;
    }
    m_Number = int(names.Texts.size());
    // The key is a view of the string in the deque, not of the argument. Appending to a deque does
    // not move its elements, so the keys and the references that Text returns stay valid.
    names.Numbers.emplace(names.Texts.emplace_back(text), m_Number);
}

const std::string& Name::Text() const
{
    AllNames& names = All();
    const std::lock_guard lock(names.Lock);
    return names.Texts[size_t(m_Number)];
}

}
