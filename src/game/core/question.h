#pragma once
#include "engine/base/scope.h"

#include <functional>
#include <memory>

namespace game {

// How a feature asks another that may not exist yet. The default holds until somebody answers.
//     inline const Question<bool(int difficulty)> OwnsNoAds{false};
//     OwnsNoAds.AnswerWith(m_Scope, [this](int difficulty) { return HasNoAds(difficulty); });
template <class>
class Question;

template <class R, class... A>
class Question<R(A...)> {
public:
    explicit Question(R otherwise = {}) : m_Otherwise(std::move(otherwise)) {}
    Question(const Question&) = delete;

    R operator()(A... arguments) const
    {
        const auto answer = m_Answer; // who answers may end its own scope
        return answer ? (*answer)(arguments...) : m_Otherwise;
    }
    void AnswerWith(engine::Scope& scope,
                    std::function<R(A...)> answer) const // until the scope ends; the last counts
    {
        if (!scope.IsOpen()) return;
        auto given = std::make_shared<std::function<R(A...)>>(std::move(answer));
        m_Answer = given;
        scope.AtEnd([this, given] {
            if (m_Answer == given) m_Answer = nullptr;
        });
    }
    bool IsAnswered() const { return m_Answer != nullptr; }

private:
    R m_Otherwise;
    mutable std::shared_ptr<std::function<R(A...)>> m_Answer;
};

// Those that several features ask.
inline const Question<bool()> IsGuideOn{false};      // the guide leads the player through the lobby
inline const Question<bool()> CanResumeTower{false}; // a run on the road of trial was left unfinished
inline const Question<bool(int missionId, int stageId)> ChooseDailyStage{false}; // false: there is no such stage
inline const Question<int()> CurrentDailyStage{0}; // of the mission chosen last; 0: none
inline const Question<bool(int difficulty)> OwnsNoAds{false};
inline const Question<int(int itemId)> GetItemNum{0};                    // in the player's bag
inline const Question<bool(int roleId)> IsRoleUnLock{false};             // does the player own this hero?
inline const Question<float(int roleId)> GetRelicCombatpowerAddition{0}; // a share of the power
inline const Question<int(int roleId, int talentType)> GetRoleRelicTalentAddition{0};
inline const Question<int(int skillId)> GetChipCe{0};

}
