#pragma once
#include "game/core/enums/heroes.h"
#include "game/meta/relics/relic_data.h"
#include "game/ui/game_form.h"

namespace game {

// Lists the levels of the relic box. A click on a level that is not reached yet shows its reward.
class RelicBoxLevelPopupForm : public GameForm {
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void ShowReward(int boxId, Widget& cell);
    void HideReward();
};

// Shows the relics from a box or a merge. After a box, it offers to open the same type of box again.
class RelicGetPopupForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void SetTouchable(bool isTouchable);
    int m_Keys[2] = {1, 10}; // number of keys that each of the two buttons uses
};

// Shows the steps of a relic talent, their bonuses, and the hero's progress.
class RelicTalentInfoForm : public GameForm {
public:
    static std::any Sample() { return RelicTalentInfoData{HeroId::Daric, RelicTalentTypeEnum::AddAttackValue}; }

private:
    void Bind() override;
    void Refresh() override;
};

}
