#pragma once
#include "game/save/reward_data.h"
#include "game/ui/game_form.h"

namespace game {

struct VOMallOpenBoxGiftForm {
    int BoxIndex = 0;
    CommonGetRewardFormData Reward; // as drawn, and what the popup says in the end
};

// A chest opens, one card after the other. A tap hurries it along.
class MallOpenBoxGiftForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void PlayBoxOpen();
    void PlayCardOpen();
    void BgClick();
    void ShowCard();  // the next one
    void CountHeld(); // from what the player had before it to what he has with it

    CommonGetRewardFormData m_Popup;
    std::vector<VOUIItemInfo> m_Reward;         // not shown yet
    int m_Before = 0, m_After = 0, m_Limit = 0; // of the shown card's item; the limit: fragments for the next star
    engine::Tween m_Count;
};

}
