#pragma once
#include "game/ui/window_form.h"

namespace game {

struct VOPlayerLevelRewardInfo;

// A player level in the list, with its rewards.
class PlayerLevelNode : public View {
public:
    using View::View;
    // `reached` is the player's level plus the progress to the next: 4.5 is halfway from level 4 to 5.
    void Show(const VOPlayerLevelRewardInfo& level, float reached);

private:
    void Bind() override;
    int m_NodeLevel = 0, m_RoleId = 0;
};

// Lists the player levels, the lowest at the bottom. The player collects their rewards here.
class PlayerLevelForm : public GameForm {
private:
    void Bind() override;
    void Refresh() override;
    void CurrentPos(bool ani); // scrolls to the first reward that is ready, else to the player's next levels
    void ShowHeroes();
    int ListIndex(int level) const; // 0: highest level

    int m_Highest = 0, m_Lowest = 0; // highest and lowest player level in the list
};

class PlayerLevelTipsForm : public WindowForm {
    void Bind() override
    {
        BindClick("window.close", [this] { CloseBtn(); });
    }
    void CloseBtn() override;
};

}
