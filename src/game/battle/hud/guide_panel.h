#pragma once
#include "game/battle/hud/sign_areas.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/core/enums/battles.h"
#include "game/ui/view.h"

namespace game {

struct BattleShowGuidePointEventArgs;

inline constexpr int GuardedCarIcon = 1; // value of GuidePoint::IconId in StoryCollection: 0: gear, 1: car

// Markers at the edge of the screen that show direction and distance of targets outside the screen. They move aside
// for heroes, recruits and other signs.
class BattleFormPointGuidePanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    void Show(const BattleShowGuidePointEventArgs& event);

    struct Indicator {
        const char* Component = "";
        Widget* Item = nullptr;
        GuideTypeEnum Type = {}; // kind of the targets that the marker shows
        int IconId = 0, Metres = -1;
        Vec2 Point;       // position of the target on the screen plane
        Vec2 Destination; // position to which the marker moves
        bool IsSpare = false;
    };
    Indicator& GetIndicator(GuideTypeEnum type, int iconId, Vec2 point);
    void MoveIndicator(Indicator& indicator, Vec2 point, float distance);
    // Returns the nearest position at the same edge of the screen where the marker covers nothing. null: no room
    std::optional<Vec2> FindFreePosition(const Indicator& indicator, Vec2 wished, bool isAtSide) const;
    Vec2 ClampToPanel(const Widget& item, Vec2 point) const;

    std::vector<Indicator> m_Indicators; // markers, reused for new targets
    ScreenAreas m_CoveredAreas;          // areas in this panel that markers must not cover
};

}
