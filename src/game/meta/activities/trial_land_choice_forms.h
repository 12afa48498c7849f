#pragma once
#include "game/meta/activities/trial_land_view.h"
#include "game/ui/game_form.h"

#include <functional>

// Pages where the player chooses a talent and a group of enemies before a layer of the tower. The game is paused
// meanwhile. Neither page can be closed without a choice; each then calls the function passed to Open.
namespace game {

class TalentCard : public View {
public:
    using View::View;
    std::function<void(const VOTalentSelectCardInfo&)> OnPick;
    void Show(const VOTalentSelectCardInfo& card);

private:
    void Bind() override;
    VOTalentSelectCardInfo m_Card;
};

// Offers three talents. The player takes one, or the same one twice for diamonds or an advert, and can redraw the
// offer a few times. Closes by itself if no talent is left.
class TrialLandBuffSelectForm : public GameForm {
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void OnClosed() override;

    void DrawTalents();
    void ChangeBtn();
    void SelectTalent(const VOTalentSelectCardInfo& card, const Widget& from);
    void ReceiveTalent(int times);
    void DoubleReceiveTalent();

    VOTalentSelectInfo m_ViewData;
    int m_RefreshNumber = 0;
    int m_SelectTalent = 0;
    bool m_CanClick = true; // false while an advert is running
    engine::Tween m_Flight; // animation of the chosen card
};

class TrialLandMonsterSelectItemCom : public View {
public:
    using View::View;
    std::function<void(const VOTrialLandMonsterSelectInfo&)> OnPick;
    void Show(const VOTrialLandMonsterSelectInfo& group);
};

// Offers two groups of enemies. The stronger group gives a higher reward.
class TrialLandMonsterSelectForm : public GameForm {
public:
    using Callback = std::function<void(const VOTrialLandMonsterSelectInfo&)>;

private:
    void OnOpened() override;
    void SelectMonster(const VOTrialLandMonsterSelectInfo& group);
};

}
