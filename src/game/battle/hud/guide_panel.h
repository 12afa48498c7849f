#pragma once
#include "game/battle/population/battle_enemy_manager.h"
#include "game/core/enums/battles.h"
#include "game/ui/view.h"

namespace game {

struct BattleShowGuidePointEventArgs;

inline constexpr int GuardedCarLook = 1; // GuidePoint::Look of a StoryCollection that is the car; 0: a gear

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
        Vec2 Point; // where that is, beyond the picture
        bool IsSpare = false;
        float Side = 0; // along the edge, to which it steps aside: 1 or -1; 0: nobody is in its way
    };
    Indicator& Take(GuideTypeEnum type, int look, Vec2 point);
    void Place(Indicator& indicator, Vec2 point, float distance);
    void FindStanding(Vec3 leader);
    void FadeSkills(const GuidePoints& gears); // while a gear is below them
    float StepAside(Indicator& indicator, Vec2& middle, float room, bool isBeside) const; // how clearly it is seen

    std::vector<Indicator> m_Indicators; // used again and again
    Widget* m_Skills = nullptr;          // at the right edge too
    GuidePoints m_Friends;               // who wait to be fetched
    std::vector<Vec2> m_Standing;        // friends and enemies that a marker could cover
};

}
