#pragma once
#include "game/core/enums/battles.h"
#include "game/ui/view.h"

namespace game {

struct BattleShowGuidePointEventArgs;

// Around the leader and at the edge of the screen: who or what is beyond it, and how far from the leader.
class BattleFormPointGuidePanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override;
    void Show(const BattleShowGuidePointEventArgs& event);

    struct Indicator {
        const char* Component = "";
        Widget* Item = nullptr;
        GuideTypeEnum Type = {}; // that shows it
        int Look = 0, Metres = -1;
        bool IsSpare = false;
    };
    Indicator& Take(GuideTypeEnum type, int look);
    void Place(Indicator& indicator, Vec2 point, float distance);

    std::vector<Indicator> m_Indicators; // used again and again
    Widget* m_Skills = nullptr;          // at the right edge too
};

}
