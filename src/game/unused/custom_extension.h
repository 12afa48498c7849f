#pragma once
#include "engine/base/random.h"
#include "engine/base/spelled.h"
#include "engine/motion/tween.h"
#include "game/core/engine_names.h"

#include <algorithm>
#include <span>

namespace engine {
class SceneObject;
class Widget;
}

// Small operations on the engine's things, for whoever needs them next.
namespace game {

namespace CustomExtension {

template <class E>
E ToEnum(std::string_view text) // unknown: an error that quotes it
{
    if (const auto value = engine::FromName<E>(text)) return *value;
    engine::Fail("\"{0}\" is none of its names", text);
}

engine::SceneObject* FindChildByName(engine::SceneObject& object, std::string_view name); // or itself; inactive too
void ClearAllChildren(engine::SceneObject* object);

Vec3 Rotate(Vec3 vector, Vec3 axis, float degrees);                // below 0.1° it stays as it is
Vec3 RotateWithTarget(Vec3 point, Vec3 centre, float degrees);     // about the vertical through the centre
Vec3 RotatePointAroundPivot(Vec3 point, Vec3 pivot, Vec3 degrees); // about each axis
Color GetColorFromHex(std::string_view text);                      // or a name; unreadable: (0, 0, 0, 0)

// Fast at first, and exactly there at the end.
Routine SmoothLookAtAroundY(Ref<engine::SceneObject> object, Vec3 target, float duration);
Routine SmoothRotate(Ref<engine::SceneObject> object, Quat target, float duration);

// What stands where a text that writes itself has not come to yet.
enum class ScrambleMode { None, All, Uppercase, Lowercase, Numerals, Custom };

// A text that writes itself, letter by letter or word by word. `duration` is that of three bytes unless it is whole.
// Of a text that is not rich its tags are read out, in angle brackets.
engine::Tween DOText(Scope& scope, engine::Widget& text, const std::string& endValue, float duration, bool isWhole,
                     bool isRich = true, ScrambleMode scrambleMode = ScrambleMode::None,
                     const std::string& scrambleChars = "");
engine::Tween DOTextNew(Scope& scope, engine::Widget& text, const std::string& endValue, float secondsPerWord);

}

namespace CommonUtility {

template <class T>
std::vector<T>& ListRandom(std::vector<T>& list) // shuffled where it is
{
    for (size_t i = 0; i < list.size(); ++i)
        std::swap(list[i], list[size_t(The<engine::LookRandom>().Int(0, int(list.size())))]);
    return list;
}

float Axis2Angle(float x, float y, bool isInDegrees);
Vec3 Bezier2(Vec3 from, Vec3 control, Vec3 to, float t);
Vec3 Bezier3(Vec3 from, Vec3 control1, Vec3 control2, Vec3 to, float t);
void GetBezier2Path(std::span<Vec3> path, Vec3 from, Vec3 control, Vec3 to); // without `from`

}

void ChangeTotalTime(engine::GameTimer& timer, float seconds); // longer by so much; an endless one stays endless

}
