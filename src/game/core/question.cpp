#include "game/core/question.h"

#include <algorithm>

namespace game {

// Returns the list of all queries. It is a local static, because queries are created before main() starts.
static std::vector<const QueryBase*>& AllQuestions()
{
    static std::vector<const QueryBase*> all;
    return all;
}

QueryBase::QueryBase(const char* name) : m_Name(name) { AllQuestions().push_back(this); }

std::vector<std::string> UnhandledQueries()
{
    std::vector<std::string> names;
    for (const QueryBase* question : AllQuestions()) {
        if (!question->HasHandler()) names.push_back(question->Name());
    }
    std::sort(names.begin(), names.end());
    return names;
}

}
