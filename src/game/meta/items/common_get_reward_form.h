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
    using PopupData = std::shared_ptr<CommonGetRewardFormData>;
    void DoubleRewards(const PopupData& popup);
    void AddExtraReward(const PopupData& popup);
    void AddRewards(const PopupData& popup, const std::vector<VOUIItemInfo>& entries);

    PopupData m_Viewdata;
    bool m_IsPlayOver = false, m_IsAdding = false;
};

}
