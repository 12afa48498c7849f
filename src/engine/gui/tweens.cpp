/*
 * Starts tweens on the properties of a widget. Most functions hand a getter and a setter for one
 * property to Start, which binds them to the widget and calls detail::StartTween. MoveAlong calls
 * StartTween itself, because it animates a place along a path, not a property.
 */
#include "engine/gui/tweens.h"

#include <algorithm>

namespace engine {

namespace {
template <class Get, class Set, class V>
Tween Start(Scope& scope, Widget& widget, Get get, Set set, V to, float seconds, const SourceLocation& caller)
{
    Widget* const moved = &widget; // valid as long as the tween: destroying the widget ends the tween
    return detail::StartTween(
               scope, moved, [moved, get] { return get(*moved); },
               [moved, set](const V& value) { set(*moved, value); }, to, seconds, caller)
        .RealTime();
}

void Set(Widget& widget, Vec2 position)
{
    widget.SetX(position.X);
    widget.SetY(position.Y);
}
}

Tween MoveTo(Scope& scope, Widget& widget, Vec2 position, float seconds, const SourceLocation& caller)
{
    return Start(
        scope, widget,
        [](Widget& w) {
            return Vec2{w.X(), w.Y()};
        },
        [](Widget& w, Vec2 to) { Set(w, to); }, position, seconds, caller);
}

Tween MoveXTo(Scope& scope, Widget& widget, float x, float seconds, const SourceLocation& caller)
{
    return Start(
        scope, widget, [](Widget& w) { return w.X(); }, [](Widget& w, float to) { w.SetX(to); }, x, seconds, caller);
}

Tween ScaleTo(Scope& scope, Widget& widget, float scale, float seconds, const SourceLocation& caller)
{
    // The setter keeps the vertical scale positive: on the way from 1 to -1 the widget shrinks to
    // nothing, then grows mirrored, for example (-0.5, 0.5).
    return Start(
        scope, widget, [](Widget& w) { return w.Scale(); }, [](Widget& w, float to) { w.SetScale(to); }, scale,
        seconds, caller);
}

Tween FadeTo(Scope& scope, Widget& widget, float alpha, float seconds, const SourceLocation& caller)
{
    return Start(
        scope, widget, [](Widget& w) { return w.Alpha(); }, [](Widget& w, float to) { w.SetAlpha(to); }, alpha,
        seconds, caller);
}

Tween AmountTo(Scope& scope, Widget& widget, float amount, float seconds, const SourceLocation& caller)
{
    return Start(
        scope, widget, [](Widget& w) { return w.Amount(); }, [](Widget& w, float to) { w.SetAmount(to); }, amount,
        seconds, caller);
}

Tween MoveAlong(Scope& scope, Widget& widget, std::vector<Vec2> positions, float secondsForEach,
                const SourceLocation& caller)
{
    // The present position becomes place 0, so the first leg starts where the widget is and an
    // empty list still leaves one place.
    positions.insert(positions.begin(), Vec2{widget.X(), widget.Y()});
    Widget* const moved = &widget;
    const float count = float(positions.size() - 1);
    const auto go = [moved, places = std::move(positions)](float at) {
        // The whole part of `at` selects the leg, the rest the point on it: 1.25 is a quarter of
        // the way from places[1] to places[2]. At the very end both indices are the last place, so
        // nothing is read past it.
        const size_t leg = std::min(size_t(std::max(at, 0.f)), places.size() - 1);
        Set(*moved, Lerp(places[leg], places[std::min(leg + 1, places.size() - 1)], at - float(leg)));
    };
    // Linear, because another ease would stretch over the whole path instead of each leg. Every
    // leg takes the same time, however long it is.
    return detail::StartTween(
               scope, moved, [] { return 0.f; }, go, count, secondsForEach * count, caller)
        .Ease(Ease::Linear)
        .RealTime();
}

}
