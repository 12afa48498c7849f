#pragma once
#include "game/save/reward_data.h"
#include "game/ui/game_form.h"

namespace game {

// Shows what the player has just received, cell by cell; on some rewards it offers to double them or to draw one
// more.
class CommonGetRewardForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void Closed() override;
    void CloseWhenShown();
    void CloseByTouch();
    void PlayEffects();

    // An advert may end after the popup has closed: it is paid out all the same.
    using Shown = std::shared_ptr<CommonGetRewardFormData>;
    void Double(const Shown& shown);
    void Extra(const Shown& shown);
    void Add(const Shown& shown, const std::vector<VOUIItemInfo>& entries);

    Shown m_Viewdata;
    bool m_IsPlayOver = false, m_IsAdding = false;
    double m_LastTouch = 0; // beside the buttons, or the end of the reveal: real time
};

}
