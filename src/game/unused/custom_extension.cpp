/*
 * Collects free functions that need no state of their own: searching and clearing object trees,
 * rotating points, reading colours, turning objects over time, writing texts gradually and
 * computing curves. The two Smooth routines run as coroutines that do one step per frame and check
 * their object again after each wait. The text functions return a tween whose callbacks own copies
 * of what they need, because they run long after the function has returned.
 */
#include "game/unused/custom_extension.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/gui/widget.h"
#include "engine/world/object.h"

#include <cmath>

namespace game {

using engine::SceneObject;

namespace CustomExtension {

SceneObject* FindChildByName(SceneObject& object, std::string_view name)
{
    return object.Name() == name ? &object : object.Find(name);
}

void ClearAllChildren(SceneObject* object)
{
    if (!object) return;
    // Works on a copy of the pointers, so the loop does not depend on the live child list if
    // Destroy changes it.
    const std::vector<SceneObject*> children(object->Children().begin(), object->Children().end());
    for (SceneObject* child : children) child->Destroy();
}

Vec3 Rotate(Vec3 vector, Vec3 axis, float degrees)
{
    return std::abs(degrees) < 0.1f ? vector : engine::AngleAxis(degrees, axis) * vector;
}

Vec3 RotateWithTarget(Vec3 point, Vec3 centre, float degrees)
{
    // The factor is pi / 180. Positive angles turn +X towards +Z: around the origin, (1, 5, 0) at
    // 90 degrees becomes (0, 5, 1). The height stays as it is.
    const float angle = degrees * 0.017453292f, sine = std::sin(angle), cosine = std::cos(angle);
    const float x = point.X - centre.X, z = point.Z - centre.Z;
    return {x * cosine - z * sine + centre.X, point.Y, z * cosine + x * sine + centre.Z};
}

Vec3 RotatePointAroundPivot(Vec3 point, Vec3 pivot, Vec3 degrees)
{
    return engine::Euler(degrees) * (point - pivot) + pivot;
}

Color GetColorFromHex(std::string_view text)
{
    constexpr std::pair<std::string_view, std::string_view> names[] = {
        {"red", "#F00"},      {"cyan", "#0FF"},         {"blue", "#00F"},    {"darkblue", "#0000A0"},
        {"green", "#008000"}, {"lightblue", "#ADD8E6"}, {"yellow", "#FF0"},  {"purple", "#800080"},
        {"lime", "#0F0"},     {"fuchsia", "#F0F"},      {"white", "#FFF"},   {"silver", "#C0C0C0"},
        {"grey", "#808080"},  {"black", "#000"},        {"teal", "#008080"}, {"orange", "#FFA500"},
        {"brown", "#A52A2A"}, {"maroon", "#800000"},    {"navy", "#000080"}, {"olive", "#808000"},
        {"magenta", "#F0F"},  {"aqua", "#0FF"}};
    for (const auto& [name, color] : names) {
        // Only exact lower-case names match. The loop may go on after a match, since no name
        // begins with '#' and the replaced text cannot match again.
        if (text == name) text = color;
    }
    return engine::ReadColor(text).value_or(Color{0, 0, 0, 0});
}

Routine SmoothLookAtAroundY(Ref<SceneObject> object, Vec3 target, float duration)
{
    // Raises or lowers the target to the object's height, so that the direction is horizontal and
    // the object does not tilt towards it. The height is read once, at the start.
    if (object) target.Y = object->Position().Y;
    for (float passed = 0; passed < duration && object; co_await EndOfFrame{}) {
        passed += The<engine::Clock>().Elapsed();
        const Vec3 offset = target - object->Position();
        // A zero offset has no direction to look in. The wait is in the loop's increment, so
        // `continue` still waits for the next frame.
        if (offset == Vec3{}) continue;
        object->SetRotation(
            Slerp(object->Rotation(), engine::LookRotation(offset), std::min(passed / duration, 1.f)));
    }
}

// A duration of 0 or less leaves the object as it is, because the loop never starts.
Routine SmoothRotate(Ref<SceneObject> object, Quat target, float duration)
{
    for (float passed = 0; passed < duration && object; co_await EndOfFrame{}) {
        passed += The<engine::Clock>().Elapsed();
        // Starts from the current rotation, not the first one, so the steps add up. With duration
        // 1 and frames of 0.25 s, the rest of the angle is 75%, 37.5%, about 9% and then 0.
        object->SetRotation(Slerp(object->Rotation(), target, std::min(passed / duration, 1.f)));
    }
}

namespace {
// An empty result tells DOText to hide the unwritten letters instead of scrambling them. Custom
// with an empty `own` therefore acts like None.
std::string CharsOf(ScrambleMode mode, const std::string& own)
{
    const std::string upper = "ABCDEFGHIJKLMNOPQRSTUVWXYZ", lower = "abcdefghijklmnopqrstuvwxyz",
                      digits = "1234567890";
    switch (mode) {
    case ScrambleMode::None: return "";
    case ScrambleMode::All: return upper + lower + digits;
    case ScrambleMode::Uppercase: return upper;
    case ScrambleMode::Lowercase: return lower;
    case ScrambleMode::Numerals: return digits;
    case ScrambleMode::Custom: return own;
    }
    return "";
}

// Keeps the first letters, tags and spaces, and replaces all other letters by random ones.
std::string Scramble(const std::string& text, int letters, const std::string& chars)
{
    std::string all;
    for (size_t at = 0; at < text.size();) {
        // A '[' without a later ']' is treated as an ordinary letter.
        const size_t from = at, end = text[at] == '[' ? text.find(']', at) : text.npos;
        const bool isTag = end != text.npos;
        const bool isGap = !isTag && engine::Utf8Next(text, at) <= ' ';
        if (isTag) at = end + 1;
        // The order of the tests matters: a tag does not use up a letter, but a space does. With
        // letters = 2, "a b" keeps "a " and replaces the "b".
        if (isTag || letters-- > 0 || isGap)
            all.append(text, from, at - from);
        else
            all += The<engine::VisualRandom>().OneOf(chars);
    }
    return all;
}
}

engine::Tween DOText(Scope& scope, engine::Widget& text, const std::string& endValue, float duration,
                     bool isTotalDuration, bool isRich, ScrambleMode scrambleMode, const std::string& scrambleChars)
{
    const std::string plain = engine::Replace(engine::Replace(endValue, "[color=#e11c1c]", ""), "[/color]", "");
    // The cast drops the fraction: 30 bytes give 9.99, so 9, and a duration of 0.1 becomes 0.9 s.
    // The length excludes only the two colour tags removed above.
    if (!isTotalDuration) duration *= float(int(float(plain.size()) * 0.333f));
    const std::string end = isRich ? endValue : engine::Replace(engine::Replace(endValue, "[", "<"), "]", ">");
    const std::string chars = CharsOf(scrambleMode, scrambleChars);
    // The text must be set before LetterCount, which counts the letters of the widget's present
    // text.
    text.SetText(end);
    const int count = text.LetterCount();
    const auto show = [end, chars, count, field = Ref(&text)](float letters) {
        if (!field) return;
        // -1 removes the limit. It is also used while scrambling, where Scramble itself supplies
        // the characters for the unwritten part.
        field->SetVisibleLetters(chars.empty() && int(letters) < count ? int(letters) : -1);
        if (!chars.empty()) field->SetText(Scramble(end, int(letters), chars));
    };
    show(0);
    // Both tween callbacks share this value and outlive this call, so it cannot be a local
    // variable.
    const auto shown = std::make_shared<float>(0.f);
    return engine::TweenTo(
               scope, [shown] { return *shown; },
               [shown, show](float letters) {
                   *shown = letters;
                   show(letters);
               },
               float(count), duration)
        .Ease(engine::Ease::Linear)
        .RealTime();
}

engine::Tween DOTextNew(Scope& scope, engine::Widget& text, const std::string& endValue, float secondsPerWord)
{
    std::vector<std::string> words;
    for (const std::string_view word : engine::Split(endValue, ' ')) words.emplace_back(word);
    text.SetText("");
    const auto shown = std::make_shared<float>(0.f);
    // Counted before `words` is moved into the callback below.
    const float count = float(words.size());
    return engine::TweenTo(
               scope, [shown] { return *shown; },
               [shown, words = std::move(words), field = Ref(&text)](float so) {
                   *shown = so;
                   // The cast rounds down, so a word appears only when its full time has passed:
                   // at 2.7, two words are shown.
                   if (field) field->SetText(engine::Join(std::span(words).first(size_t(so)), " "));
               },
               count, count * secondsPerWord)
        .Ease(engine::Ease::Linear)
        .RealTime();
}

}

namespace CommonUtility {

float Axis2Angle(float x, float y, bool isInDegrees)
{
    // atan2 takes y first. The angle is 0 along +X and 90 degrees along +Y.
    const float angle = std::atan2(y, x);
    return isInDegrees ? engine::Degrees(angle) : angle;
}

Vec3 Bezier2(Vec3 from, Vec3 control, Vec3 to, float t)
{
    const float u = 1 - t;
    // The weights add up to 1; at t = 0.5 they are 0.25, 0.5 and 0.25.
    return from * (u * u) + control * (2 * t * u) + to * (t * t);
}

Vec3 Bezier3(Vec3 from, Vec3 control1, Vec3 control2, Vec3 to, float t)
{
    const float u = 1 - t;
    return from * (u * u * u) + control1 * (3 * t * u * u) + control2 * (3 * t * t * u) + to * (t * t * t);
}

void GetBezier2Path(std::span<Vec3> path, Vec3 from, Vec3 control, Vec3 to)
{
    // Four entries get t = 0.25, 0.5, 0.75 and 1, so the last one is `to`. An empty span is left
    // alone.
    for (size_t i = 0; i < path.size(); ++i) path[i] = Bezier2(from, control, to, float(i + 1) / float(path.size()));
}

}

void ChangeTotalTime(engine::GameTimer& timer, float seconds)
{
    timer.TotalTime += seconds;
    // Times is -1 for endless timers. Only whole intervals count: 5 more seconds at an interval of
    // 2 add 2 repetitions.
    if (timer.IntervalTime > 0 && timer.Times != -1) timer.Times += int(seconds / timer.IntervalTime);
}

}
