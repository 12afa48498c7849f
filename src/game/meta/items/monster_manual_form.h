#pragma once
#include "game/ui/game_form.h"

namespace game {

struct DRMonsterManual;

// A monster of the album, with the stage where it first appears and the reward for its entry.
class MonsterNode : public View {
public:
    using View::View;
    void Show(const DRMonsterManual* row);

private:
    void Bind() override;
    int m_Id = 0;
};

// The monster album. The first monster is at the bottom.
class MonsterManualForm : public GameForm {
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void ShowMonsters(const std::vector<const DRMonsterManual*>& monsters);
    bool m_ScrollToReward = false; // scroll to the next reward at the next refresh
};

}
