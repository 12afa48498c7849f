#pragma once
#include "game/battle/population/battle_enemy_manager.h"
#include "game/core/enums/battles.h"
#include "game/ui/view.h"

namespace game {

struct BattleShowGuidePointEventArgs;

inline constexpr int GuardedCarIcon = 1; // value of GuidePoint::IconId in StoryCollection: 0: gear, 1: car

// Markers at the edge of the screen that show direction and distance of targets outside the screen.
class BattleFormPointGuidePanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void OnOpened() override;
    void Show(const BattleShowGuidePointEventArgs& event);

    struct Indicator {
        const char* Component = "";
        Widget* Item = nullptr;
        GuideTypeEnum Type = {}; // kind of the targets that the marker shows
        int IconId = 0, Metres = -1;
        Vec2 Point; // position of the target on the screen plane
        bool IsSpare = false;
        float Side = 0; // direction in which the marker avoids fighters: −1 left/up, 1 right/down; 0: no fighters
    };
    Indicator& GetIndicator(GuideTypeEnum type, int iconId, Vec2 point);
    void MoveIndicator(Indicator& indicator, Vec2 point, float distance);
    void FindFightersOnScreen(Vec3 leader);
    void FadeSkills(const GuidePoints& gears); // makes skill cards transparent while they cover a gear to collect
    // Moves a marker along the edge of the screen, so that it does not cover fighters. Returns the marker's opacity.
    float AvoidFighters(Indicator& indicator, Vec2& middle, float room, bool isBeside) const;
    void AvoidMessages(Vec2& middle, Vec2 half) const;

    // Messages that appear at the left edge for some seconds.
    std::vector<const Widget*> m_Messages;
    std::vector<Indicator> m_Indicators;  // markers, reused for new targets
    Widget* m_Skills = nullptr;           // panel with the skill cards at the right edge
    GuidePoints m_Friends;                // recruits that wait for a hero
    std::vector<Vec2> m_FighterPositions; // screen positions of recruits and enemies that a marker should not cover
};

}
