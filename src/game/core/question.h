#pragma once
#include "engine/base/scope.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace game {

class QuestionBase {
public:
    QuestionBase(const QuestionBase&) = delete;
    const char* Name() const { return m_Name; }
    virtual bool IsAnswered() const = 0;

protected:
    explicit QuestionBase(const char* name);
    ~QuestionBase() = default;

private:
    const char* m_Name;
};

std::vector<std::string> UnansweredQuestions(); // names of all questions that no feature answers at the moment

// A function that another feature implements. That feature may not exist yet: until then, calls return the default
// value.
//  inline const Question<bool(int difficulty)> OwnsNoAds{"OwnsNoAds", false};
//  OwnsNoAds.AnswerWith(m_Scope, [this](int difficulty) { return HasNoAds(difficulty); });
template <class>
class Question;

template <class R, class... A>
class Question<R(A...)> final : public QuestionBase {
public:
    explicit Question(const char* name, R otherwise = {}) : QuestionBase(name), m_Otherwise(std::move(otherwise)) {}

    R operator()(A... arguments) const
    {
        const auto answer = m_Answer; // copied: the handler may end its own scope
        return answer ? (*answer)(arguments...) : m_Otherwise;
    }
    // Sets the function that runs when this question is called. Valid until the scope ends or AnswerWith is called
    // again.
    void AnswerWith(engine::Scope& scope, std::function<R(A...)> answer) const
    {
        if (!scope.IsOpen()) return;
        auto given = std::make_shared<std::function<R(A...)>>(std::move(answer));
        m_Answer = given;
        scope.AtEnd([this, given] {
            if (m_Answer == given) m_Answer = nullptr;
        });
    }
    bool IsAnswered() const override { return m_Answer != nullptr; }

private:
    R m_Otherwise;
    mutable std::shared_ptr<std::function<R(A...)>> m_Answer;
};

}
