#include "engine/gui/tweens.h"

#include <algorithm>

namespace engine {

namespace {
template <class Get, class Set, class V>
Tween Start(Scope& scope, Widget& widget, Get get, Set set, V to, float seconds, const Place& from)
{
    Widget* const moved = &widget; // valid as long as the tween: destroying the widget ends the tween
    return detail::StartTween(
               scope, moved, [moved, get] { return get(*moved); },
               [moved, set](const V& value) { set(*moved, value); }, to, seconds, from)
        .RealTime();
}

void Set(Widget& widget, Vec2 place)
{
    widget.SetX(place.X);
    widget.SetY(place.Y);
}
}

Tween MoveTo(Scope& scope, Widget& widget, Vec2 place, float seconds, const Place& from)
{
    return Start(
        scope, widget,
        [](Widget& w) {
            return Vec2{w.X(), w.Y()};
        },
        [](Widget& w, Vec2 to) { Set(w, to); }, place, seconds, from);
}

Tween MoveXTo(Scope& scope, Widget& widget, float x, float seconds, const Place& from)
{
    return Start(
        scope, widget, [](Widget& w) { return w.X(); }, [](Widget& w, float to) { w.SetX(to); }, x, seconds, from);
}

Tween ScaleTo(Scope& scope, Widget& widget, float scale, float seconds, const Place& from)
{
    return Start(
        scope, widget, [](Widget& w) { return w.Scale(); }, [](Widget& w, float to) { w.SetScale(to); }, scale,
        seconds, from);
}

Tween FadeTo(Scope& scope, Widget& widget, float alpha, float seconds, const Place& from)
{
    return Start(
        scope, widget, [](Widget& w) { return w.Alpha(); }, [](Widget& w, float to) { w.SetAlpha(to); }, alpha,
        seconds, from);
}

Tween AmountTo(Scope& scope, Widget& widget, float amount, float seconds, const Place& from)
{
    return Start(
        scope, widget, [](Widget& w) { return w.Amount(); }, [](Widget& w, float to) { w.SetAmount(to); }, amount,
        seconds, from);
}

Tween Along(Scope& scope, Widget& widget, std::vector<Vec2> places, float secondsForEach, const Place& from)
{
    places.insert(places.begin(), Vec2{widget.X(), widget.Y()});
    Widget* const moved = &widget;
    const float count = float(places.size() - 1);
    const auto go = [moved, places = std::move(places)](float at) {
        const size_t leg = std::min(size_t(std::max(at, 0.f)), places.size() - 1);
        Set(*moved, Lerp(places[leg], places[std::min(leg + 1, places.size() - 1)], at - float(leg)));
    };
    return detail::StartTween(
               scope, moved, [] { return 0.f; }, go, count, secondsForEach * count, from)
        .Ease(Ease::Linear)
        .RealTime();
}

}
