#include "game/core/query.h"

#include <algorithm>

namespace game {

// Returns the list of all queries. It is a local static, because queries are created before main() starts.
static std::vector<const QueryBase*>& AllQueries()
{
    static std::vector<const QueryBase*> all;
    return all;
}

QueryBase::QueryBase(const char* name) : m_Name(name) { AllQueries().push_back(this); }

std::vector<std::string> UnhandledQueries()
{
    std::vector<std::string> names;
    for (const QueryBase* query : AllQueries()) {
        if (!query->HasHandler()) names.push_back(query->Name());
    }
    std::sort(names.begin(), names.end());
    return names;
}

}
