#pragma once
#include "game/battle/finish/finish_rewards.h"
#include "game/save/views/stage_view.h"
#include "game/ui/game_form.h"

#include <any>
#include <memory>

namespace game {

// Suggestions after a defeat. Each one opens the page where the player can follow it.
class FinishFormDefeatTipsPanel : public View {
public:
    using View::View;
    void Show(const FinishedBattle& battle);
};

// The page after a battle: the rewards of a victory, or suggestions after a defeat. The game is paused meanwhile.
class FinishForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void OnOpenComplete() override;
    void OnClosed() override;

    void UpdateUI();
    void ArrangeRewards(); // then fires FinishPageArranged
    void ShowRewards();
    void ShowButtons();
    void ShowAdvert(); // then calls PlayOpenAni
    void PlayOpenAni();
    void ProgressAni();
    void ShowDoubleBtn();
    bool CanDouble() const;
    void OnBtnDoubleClick();
    void ShowDouble();
    void ShowSkipBtnState();
    void OnBtnContinueClick();
    void OnBtnChallengeAgainClick();
    void WillAssignOpenForm();
    bool IsTower() const;
    bool IsVictory() const { return m_Battle->Result == BattleFinishResultEnum::MISSION_SUCESS; }

    // Shared, because an advert can end after the page has closed.
    std::shared_ptr<FinishedBattle> m_Battle = std::make_shared<FinishedBattle>();

    FinishFormDefeatTipsPanel* m_DefeatTips = nullptr;
    bool m_IsReady = false;      // the opening animation has begun, and buttons work
    bool m_IsExitBattle = false; // the player has chosen how to leave
};

}
