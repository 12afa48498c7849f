#pragma once
#include "game/save/reward_data.h"
#include "game/ui/game_form.h"

namespace game {

struct VOMallOpenBoxGiftForm {
    int BoxIndex = 0;
    CommonGetRewardFormData Reward; // the drawn cards, and the data of the popup that follows
};

// Opens a chest and shows its cards one after the other. A tap skips the animation.
class MallOpenBoxGiftForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void PlayBoxOpen();
    void PlayCardOpen();
    void BgClick();
    void ShowCard();     // shows the next card
    void AnimateOwned(); // counts up from the old to the new amount of the card's item that the player owns

    CommonGetRewardFormData m_Popup;
    std::vector<VOUIItemInfo> m_Reward; // cards not shown yet
    // Amounts of the card's item that the player owns. m_Limit: fragments needed for the next star; 0: no limit.
    int m_OwnedBefore = 0, m_OwnedAfter = 0, m_Limit = 0;
    engine::Tween m_Count;
};

}
