#pragma once
#include "game/save/reward_data.h"
#include "game/ui/game_form.h"

namespace game {

// Shows the rewards that the player has just received, cell by cell. For some rewards it offers an advert. Watching
// it doubles the rewards or adds another reward.
class CommonGetRewardForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void OnClosed() override;
    void Reveal(); // shows the rewards one after the other
    void PlayEffects();

    // Shared, because an advert can end after the popup has closed; its reward is granted all the same.
    using Shown = std::shared_ptr<CommonGetRewardFormData>;
    void Double(const Shown& shown);
    void Extra(const Shown& shown);
    void Add(const Shown& shown, const std::vector<VOUIItemInfo>& entries);

    Shown m_Viewdata;
    bool m_IsPlayOver = false, m_IsAdding = false;
};

}
