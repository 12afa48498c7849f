#include "game/core/question.h"

#include <algorithm>

namespace game {

// Returns the list of all questions. It is a local static, because questions are created before main() starts.
static std::vector<const QuestionBase*>& AllQuestions()
{
    static std::vector<const QuestionBase*> all;
    return all;
}

QuestionBase::QuestionBase(const char* name) : m_Name(name) { AllQuestions().push_back(this); }

std::vector<std::string> UnansweredQuestions()
{
    std::vector<std::string> names;
    for (const QuestionBase* question : AllQuestions()) {
        if (!question->IsAnswered()) names.push_back(question->Name());
    }
    std::sort(names.begin(), names.end());
    return names;
}

}
