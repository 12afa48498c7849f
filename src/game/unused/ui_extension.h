#pragma once
#include "engine/gui/tweens.h"
#include "game/core/engine_names.h"

#include <vector>

namespace game::UIExtension {

// Returns the centre of `target` in the coordinates of the parent of `window`, where a guide places its finger or
// highlight. Includes the positions of all parents and of scrolled lists.
Vec2 GuidePointChange(const engine::Widget& target, const engine::Widget& window);
// Returns the centre that `target` would have at (x, y) in its parent, in the coordinates of the parent of `window`.
Vec2 GuidePointChange(const engine::Widget& target, float x, float y, const engine::Widget& window);

// Moves a widget to one point after the other; the move to points[i] takes seconds[i]. Throws if there are fewer
// times than points.
engine::Tween TweenPath(Scope& scope, engine::Widget& widget, const std::vector<Vec2>& points,
                        const std::vector<float>& seconds);

}
