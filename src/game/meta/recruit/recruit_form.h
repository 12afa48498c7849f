#pragma once
#include "game/meta/recruit/recruit_events.h"
#include "game/save/views/recruit_view.h"
#include "game/ui/game_form.h"

namespace game {

// Notices on a wall: whom they may bring, what one costs, and one a day for nothing.
class RecruitForm : public GameForm {
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void Update(float elapsed, float realElapsed) override;
    const VORecruitCardInfo& Card() const { return m_RecruitCardInfos.at(size_t(m_CurCardIndex)); }
    void Draw(int times);
    void DrawFree();
    void AskForDiamonds(int times);

    std::vector<VORecruitCardInfo> m_RecruitCardInfos; // one or two
    int m_CurCardIndex = 0;
    bool m_IsClick = false; // a draw is under way
};

// The odds of a pool, and how far its guarantees are.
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
