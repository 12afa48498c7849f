#pragma once
#include "game/meta/activities/trial_land_view.h"
#include "game/ui/game_form.h"

#include <functional>

// What the player chooses before a layer of the tower. The game stands still meanwhile, and neither page can be left
// without a choice; its answer is the function with which it was opened.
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

// One of three talents: once, or twice for something. They can be drawn anew a few times. With none left to take the
// page closes by itself.
class TrialLandBuffSelectForm : public GameForm {
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void Closed() override;

    void Draw();
    void ChangeBtn();
    void SelectTalent(const VOTalentSelectCardInfo& card, const Widget& from);
    void ReceiveTalent(int times);
    void DoubleReceiveTalent();

    VOTalentSelectInfo m_ViewData;
    int m_RefreshNumber = 0;
    int m_SelectTalent = 0;
    bool m_CanClick = true; // nothing is under way
    engine::Tween m_Flight; // of the chosen one
};

class TrialLandMonsterSelectItemCom : public View {
public:
    using View::View;
    std::function<void(const VOTrialLandMonsterSelectInfo&)> OnPick;
    void Show(const VOTrialLandMonsterSelectInfo& group);
};

// One of two groups of enemies: the harder one brings more.
class TrialLandMonsterSelectForm : public GameForm {
public:
    using Answer = std::function<void(const VOTrialLandMonsterSelectInfo&)>;

private:
    void Opened() override { ComesUncalled(); }
    void Refresh() override;
    void SelectMonster(const VOTrialLandMonsterSelectInfo& group);
};

}
