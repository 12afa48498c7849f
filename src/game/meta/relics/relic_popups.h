#pragma once
#include "game/core/enums/heroes.h"
#include "game/meta/relics/relic_data.h"
#include "game/ui/game_form.h"

namespace game {

// The levels of the box. A touch on one that is still ahead shows what it holds.
class RelicBoxLevelPopupForm : public GameForm {
    void Bind() override;
    void Refresh() override;
    void ShowReward(int boxId, Widget& cell);
    void HideReward();
};

// What came out of a box, or of relics that merged. It offers to open the same box again.
class RelicGetPopupForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void SetTouchable(bool areButtons);
    int m_Keys[2] = {1, 10}; // that the buttons take
};

// One talent: what its steps need and give, and how far the hero is.
class RelicTalentInfoForm : public GameForm {
public:
    static std::any Sample() { return RelicTalentInfoData{HeroId::Daric, RelicTalentTypeEnum::AddAttackValue}; }

private:
    void Bind() override;
    void Refresh() override;
};

}
