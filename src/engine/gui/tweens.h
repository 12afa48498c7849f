/*
 * Declares functions that each start a tween on one widget within a scope and return it, so that
 * the caller can adjust it further. The default `caller` is evaluated where the function is
 * called, so it names the calling code.
 */
#pragma once
#include "engine/gui/widget.h"
#include "engine/motion/tween.h"

// Tweens for widgets, in real time. Positions are in the units of Widget::X() and Y().
namespace engine {

Tween MoveTo(Scope& scope, Widget& widget, Vec2 position, float seconds,
             const SourceLocation& caller = SourceLocation::current());
Tween MoveXTo(Scope& scope, Widget& widget, float x, float seconds,
              const SourceLocation& caller = SourceLocation::current());
Tween ScaleTo(Scope& scope, Widget& widget, float scale, float seconds,
              const SourceLocation& caller = SourceLocation::current());
Tween FadeTo(Scope& scope, Widget& widget, float alpha, float seconds,
             const SourceLocation& caller = SourceLocation::current());
Tween AmountTo(Scope& scope, Widget& widget, float amount, float seconds,
               const SourceLocation& caller = SourceLocation::current());
Tween MoveAlong(Scope& scope, Widget& widget, std::vector<Vec2> positions, float secondsForEach,
                const SourceLocation& caller = SourceLocation::current());

}
