#pragma once
#include "engine/gui/widget.h"
#include "engine/motion/tween.h"

// Tweens for widgets, in real time. Positions are in the units of Widget::X() and Y().
namespace engine {

Tween MoveTo(Scope& scope, Widget& widget, Vec2 place, float seconds, const Place& from = Place::current());
Tween MoveXTo(Scope& scope, Widget& widget, float x, float seconds, const Place& from = Place::current());
Tween ScaleTo(Scope& scope, Widget& widget, float scale, float seconds, const Place& from = Place::current());
Tween FadeTo(Scope& scope, Widget& widget, float alpha, float seconds, const Place& from = Place::current());
Tween AmountTo(Scope& scope, Widget& widget, float amount, float seconds, const Place& from = Place::current());
Tween Along(Scope& scope, Widget& widget, std::vector<Vec2> places, float secondsForEach,
            const Place& from = Place::current());

}
