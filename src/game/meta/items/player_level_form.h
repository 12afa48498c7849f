#pragma once
#include "game/ui/window_form.h"

namespace game {

struct VOPlayerLevelRewardInfo;

// A level on the road, and what it brings.
class PlayerLevelNode : public View {
public:
    using View::View;
    // `reached`: the player's level and progress; 4.5 is halfway from level 4 to 5.
    void Show(const VOPlayerLevelRewardInfo& level, float reached);

private:
    void Bind() override;
    int m_NodeLevel = 0, m_RoleId = 0;
};

// The road of the player's levels, the lowest at the bottom. What they bring is taken here.
class PlayerLevelForm : public GameForm {
private:
    void Bind() override;
    void Refresh() override;
    void CurrentPos(bool ani); // scrolls to the first reward that waits, else to what comes next
    void ShowHeroes();
    int Row(int level) const; // the highest level is the first one

    int m_Highest = 0, m_Lowest = 0; // levels
};

class PlayerLevelTipsForm : public WindowForm {
    void Bind() override
    {
        Click("window.close", [this] { CloseBtn(); });
    }
    void CloseBtn() override;
};

}
