/*
 * Helpers for placing a guide's highlight on a widget and for moving a widget along a path of
 * points.
 */
#include "game/unused/ui_extension.h"

namespace game::UIExtension {

Vec2 GuidePointChange(const engine::Widget& target, const engine::Widget& window)
{
    return GuidePointChange(target, target.X(), target.Y(), window);
}

Vec2 GuidePointChange(const engine::Widget& target, float x, float y, const engine::Widget& window)
{
    // Relative to the target's own corner: a target at (100, 50), sized 40 by 20, asked for (130,
    // 50) gives (50, 10).
    const Vec2 centre{x - target.X() + target.Width() / 2, y - target.Y() + target.Height() / 2};
    // PointIn answers relative to the window; adding its position leads to its parent.
    return target.PointIn(window, centre) + Vec2{window.X(), window.Y()};
}

engine::Tween TweenPath(Scope& scope, engine::Widget& widget, const std::vector<Vec2>& points,
                        const std::vector<float>& seconds)
{
    engine::Sequence path(scope);
    for (size_t i = 0; i < points.size(); ++i) path.Add(engine::MoveTo(scope, widget, points[i], seconds.at(i)));
    return path.RealTime();
}

}
