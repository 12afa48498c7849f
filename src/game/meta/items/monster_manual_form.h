#pragma once
#include "game/ui/game_form.h"

namespace game {

struct DRMonsterManual;

// A monster of the album: where it was first seen, and what knowing it brings.
class MonsterNode : public View {
public:
    using View::View;
    void Show(const DRMonsterManual* row);

private:
    void Bind() override;
    int m_Id = 0;
};

// The album of monsters, the first at the bottom.
class MonsterManualForm : public GameForm {
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void ShowMonsters(const std::vector<const DRMonsterManual*>& monsters);
    bool m_LookAt = false; // scroll to the next reward at the next filling
};

}
