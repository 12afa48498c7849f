#pragma once
#include "game/meta/recruit/recruit_events.h"
#include "game/save/views/recruit_view.h"
#include "game/ui/game_form.h"

namespace game {

// Shows the recruiting pools as notices on a wall, with their featured heroes and prices. Once a day, the player can
// watch an advert instead of paying for a draw.
class RecruitForm : public GameForm {
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void Update(float elapsed, float realElapsed) override;
    const VORecruitCardInfo& Card() const { return m_RecruitCardInfos.at(size_t(m_CurCardIndex)); }
    void Recruit(int times);
    void RecruitFree();
    void AskForDiamonds(int times);

    std::vector<VORecruitCardInfo> m_RecruitCardInfos; // recruiting pools that are open: one or two
    int m_CurCardIndex = 0;
    bool m_IsClick = false; // true: a recruiting button was clicked, and its result is pending
};

// Shows a pool's probabilities and the number of draws until its guaranteed heroes.
class RecruitProbabilityDetailsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
    void ShowGuide();
    void ShowHeroes(Widget& column, const std::vector<VORecruitRuleRoleInfo>& lines);
};

}
