#pragma once
#include "engine/base/random.h"
#include "engine/base/type_names.h"
#include "engine/motion/tween.h"
#include "game/core/engine_names.h"

#include <algorithm>
#include <span>

namespace engine {
class SceneObject;
class Widget;
}

// General helper functions for objects, vectors, colours, texts and timers.
namespace game {

namespace CustomExtension {

template <class E>
E ToEnum(std::string_view text) // throws if the name is unknown
{
    if (const auto value = engine::FromName<E>(text)) return *value;
    engine::Fail("unknown enum name \"{0}\"", text);
}

// Returns `object` or a child with this name, also an inactive one. null: not found.
engine::SceneObject* FindChildByName(engine::SceneObject& object, std::string_view name);
void ClearAllChildren(engine::SceneObject* object);

Vec3 Rotate(Vec3 vector, Vec3 axis, float degrees);                // angles below 0.1° change nothing
Vec3 RotateWithTarget(Vec3 point, Vec3 centre, float degrees);     // around the vertical axis through the centre
Vec3 RotatePointAroundPivot(Vec3 point, Vec3 pivot, Vec3 degrees); // around all three axes
Color GetColorFromHex(std::string_view text); // also accepts colour names; (0, 0, 0, 0) if invalid

// SmoothLookAtAroundY and SmoothRotate turn the object: fast at first, then slower, and exactly to the target.
Routine SmoothLookAtAroundY(Ref<engine::SceneObject> object, Vec3 target, float duration);
Routine SmoothRotate(Ref<engine::SceneObject> object, Quat target, float duration);

// Random characters that DOText shows for the part of the text that is not written yet.
enum class ScrambleMode { None, All, Uppercase, Lowercase, Numerals, Custom };

// DOText writes a text letter by letter, DOTextNew word by word. `duration` is the time for the whole text if
// `isTotalDuration`, else for each three bytes. isRich false: tags are shown as text in angle brackets.
engine::Tween DOText(Scope& scope, engine::Widget& text, const std::string& endValue, float duration,
                     bool isTotalDuration, bool isRich = true, ScrambleMode scrambleMode = ScrambleMode::None,
                     const std::string& scrambleChars = "");
engine::Tween DOTextNew(Scope& scope, engine::Widget& text, const std::string& endValue, float secondsPerWord);

}

namespace CommonUtility {

template <class T>
std::vector<T>& ListRandom(std::vector<T>& list) // shuffles `list` itself and returns it
{
    for (size_t i = 0; i < list.size(); ++i)
        std::swap(list[i], list[size_t(The<engine::VisualRandom>().Int(0, int(list.size())))]);
    return list;
}

float Axis2Angle(float x, float y, bool isInDegrees);
Vec3 Bezier2(Vec3 from, Vec3 control, Vec3 to, float t);
Vec3 Bezier3(Vec3 from, Vec3 control1, Vec3 control2, Vec3 to, float t);
void GetBezier2Path(std::span<Vec3> path, Vec3 from, Vec3 control, Vec3 to); // the path does not contain `from`

}

// Extends the timer by this time; endless timers stay endless.
void ChangeTotalTime(engine::GameTimer& timer, float seconds);

}
