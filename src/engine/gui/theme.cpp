/*
 * Reads the shared look of the interface from a parsed element tree and resolves names to colours,
 * skins, text styles and motions. Read fills the theme's maps; the Set functions apply one
 * attribute to a skin or style and also serve the definitions in Read itself. Mistakes go to the
 * error handler together with their location, and reading continues with a substitute value.
 * Definitions can build on others, so a definition has to be read before the one that refers to
 * it.
 */
#include "engine/gui/theme.h"

#include "engine/base/text.h"
#include "engine/base/type_names.h"
#include "engine/motion/tween.h"

#include <algorithm>
#include <cmath>

namespace engine::gui {

// With the numbers 1 and 3, the condition holds on pages 1 and 3; with IsNot it holds on the
// others.
bool Condition::Holds(int page) const { return Contains(Numbers, page) != IsNot; }

std::optional<float> ReadFloat(std::string_view text)
{
    const std::optional<float> number = ReadNumber<float>(text);
    // Infinity and NaN are refused, because they would spread through later layout calculations.
    return number && std::isfinite(*number) ? number : std::nullopt;
}

float ReadFloat(const Attribute& attribute, std::string_view text, const ErrorHandler& onError)
{
    const std::optional<float> number = ReadFloat(text);
    if (!number) onError(attribute.Location, Format("{0}: \"{1}\" is not a number", attribute.Name, text));
    return number.value_or(0);
}

// Reads "name:numbers", with an optional "!" in front for the opposite. "!statu:1,3" gives IsNot,
// the name statu and the numbers 1 and 3. A missing colon or name is an error and gives no
// condition.
std::optional<Condition> ReadCondition(const Attribute& attribute, const ErrorHandler& onError)
{
    Condition condition;
    std::string_view text = Trim(attribute.Value);
    if (!text.empty() && text.front() == '!') {
        condition.IsNot = true;
        text.remove_prefix(1);
    }
    const size_t colon = text.find(':');
    condition.PageSetName = text.substr(0, colon);
    if (colon == text.npos || condition.PageSetName.empty()) {
        onError(attribute.Location,
                Format("{0}: \"{1}\" should read like statu:1,3", attribute.Name, attribute.Value));
        return {};
    }
    // A number that cannot be read is reported and becomes page 0; a fraction loses its decimals.
    for (const std::string_view number : Split(text.substr(colon + 1), ','))
        condition.Numbers.push_back(int(ReadFloat(attribute, number, onError)));
    return condition;
}

namespace {
std::string Upper(std::string_view text)
{
    std::string upper(text);
    // std::toupper accepts only values of unsigned char, and a plain char may be negative.
    for (char& c : upper) c = char(std::toupper(static_cast<unsigned char>(c)));
    return upper;
}
}

std::optional<Color> Theme::FindColor(std::string_view text) const
{
    text = Trim(text);
    if (text.empty()) return {};
    // Names that start with # are compared in upper case, as Read stores them, so #ff8800 finds
    // #FF8800. Other names must match exactly. The theme is asked first, so it can give a
    // hexadecimal colour another value.
    const auto named = text[0] == '#' ? m_Colors.find(Upper(text)) : m_Colors.find(text);
    if (named != m_Colors.end()) return named->second;
    return ReadColor(text);
}

Color Theme::ColorOf(const Attribute& attribute, std::string_view text, const ErrorHandler& onError) const
{
    const std::optional<Color> color = FindColor(text);
    if (!color) onError(attribute.Location, Format("{0}: no colour \"{1}\"", attribute.Name, text));
    // Opaque magenta makes a wrong colour name easy to spot on the screen.
    return color.value_or(Color{1, 0, 1, 1});
}

namespace {
template <class Map>
auto* FindIn(const Map& map, const std::string& name)
{
    const auto found = map.find(name);
    return found == map.end() ? nullptr : &found->second;
}
}

const Skin* Theme::FindSkin(const std::string& name) const { return FindIn(m_Skins, name); }
const TextStyle* Theme::FindStyle(const std::string& name) const { return FindIn(m_Styles, name); }
const MotionPlan* Theme::FindMotion(const std::string& name) const { return FindIn(m_Motions, name); }

// Returns false only if the attribute's name does not belong to a skin, so that the caller can
// treat it otherwise or report it. A bad value is reported here and still gives true.
bool Theme::SetSkin(Skin& skin, const Attribute& attribute, const ErrorHandler& onError) const
{
    const std::string& name = attribute.Name;
    const std::vector<std::string_view> words = Words(attribute.Value);
    // Words that are left out give 0 or the fallback colour and are no error.
    const auto number = [&](size_t i) { return i < words.size() ? ReadFloat(attribute, words[i], onError) : 0; };
    const auto color = [&](size_t i, Color fallback) {
        return i < words.size() ? ColorOf(attribute, words[i], onError) : fallback;
    };
    // Replaces the whole skin, including what earlier attributes have set, so it belongs before
    // the attributes that adjust it. An empty value removes the skin.
    if (name == "skin") {
        if (const Skin* found = FindSkin(attribute.Value))
            skin = *found;
        else if (!attribute.Value.empty())
            onError(attribute.Location, Format("no skin \"{0}\"", attribute.Value));
        else
            skin = {};
    } else if (name == "fill") {
        // "red>blue" runs from red at the top to blue at the bottom; "red" alone sets both.
        const size_t arrow = attribute.Value.find('>');
        skin.TopColor = ColorOf(attribute, std::string_view(attribute.Value).substr(0, arrow), onError);
        skin.BottomColor = arrow == std::string::npos
                               ? skin.TopColor
                               : ColorOf(attribute, std::string_view(attribute.Value).substr(arrow + 1), onError);
    } else if (name == "radius") {
        skin.Radius = number(0);
    } else if (name == "skew") {
        skin.Skew = number(0);
    } else if (name == "line") {
        skin.LineWidth = number(0);
        skin.LineColor = color(1, {1, 1, 1, 1});
    } else if (name == "lip") {
        skin.LipHeight = number(0);
        skin.LipColor = color(1, {0, 0, 0, 1});
    } else if (name == "shadow") {
        skin.ShadowDown = number(0);
        skin.ShadowBlur = number(1);
    } else if (name == "ink") {
        skin.Ink = color(0, {});
    } else {
        return false;
    }
    return true;
}

// Follows the same rule as SetSkin: false means an unknown attribute name, not a bad value. A
// "style" attribute overwrites the settings made before it.
bool Theme::SetStyle(TextStyle& style, const Attribute& attribute, const ErrorHandler& onError) const
{
    const std::string& name = attribute.Name;
    const std::vector<std::string_view> words = Words(attribute.Value);
    if (name == "style") {
        if (const TextStyle* found = FindStyle(attribute.Value))
            style = *found;
        else
            onError(attribute.Location, Format("no text style \"{0}\"", attribute.Value));
    } else if (name == "font") {
        style.IsTitle = attribute.Value == "title";
    } else if (name == "size") {
        style.Size = ReadFloat(attribute, attribute.Value, onError);
    } else if (name == "color") {
        style.Color = ColorOf(attribute, attribute.Value, onError);
    } else if (name == "outline") {
        // "2 black 1" sets the width to 2, the colour to black and Drop to 1. Without a second
        // word the style keeps its outline colour, but without a third word Drop returns to 0.
        style.Outline = words.empty() ? 0 : ReadFloat(attribute, words[0], onError);
        if (words.size() > 1) style.OutlineColor = ColorOf(attribute, words[1], onError);
        style.Drop = words.size() > 2 ? ReadFloat(attribute, words[2], onError) : 0;
    } else {
        return false;
    }
    return true;
}

namespace {
Ease EaseOf(const Attribute& attribute, const ErrorHandler& onError)
{
    static constexpr std::pair<std::string_view, Ease> all[] = {
        {"out", Ease::OutQuad},   {"in", Ease::InQuad},    {"inout", Ease::InOutQuad},
        {"linear", Ease::Linear}, {"back", Ease::OutBack}, {"bounce", Ease::OutBounce}};
    for (const auto& [name, ease] : all) {
        if (name == attribute.Value) return ease;
    }
    onError(attribute.Location, Format("no ease \"{0}\"", attribute.Value));
    return Ease::OutQuad;
}
}

// Builds a motion from an optional ready-made one, the element's own attributes and its steps.
MotionPlan Theme::ReadMotion(const Element& element, const ErrorHandler& onError) const
{
    MotionPlan plan;
    // "use" replaces the whole plan, so it is handled in a pass of its own. The other attributes
    // then win wherever they stand in the element.
    for (const Attribute& attribute : element.Attributes) {
        if (attribute.Name == "use") {
            if (const MotionPlan* ready = FindMotion(attribute.Value))
                plan = *ready;
            else
                onError(attribute.Location, Format("no ready-made motion \"{0}\"", attribute.Value));
        }
    }
    for (const Attribute& attribute : element.Attributes) {
        if (attribute.Name == "name")
            plan.Name = attribute.Value;
        else if (attribute.Name == "loop")
            plan.IsLoop = attribute.Value != "0" && attribute.Value != "no";
        else if (attribute.Name == "on")
            plan.Trigger = ReadCondition(attribute, onError);
        else if (attribute.Name != "use")
            onError(attribute.Location, Format("a motion has no \"{0}\"", attribute.Name));
    }
    // Steps are added to those taken over by "use"; they do not replace them.
    for (const Element& child : element.Children) {
        if (child.Tag != "do") {
            onError(child.Location, Format("a motion has no <{0}>", child.Tag));
            continue;
        }
        MotionStep step;
        step.Ease = Ease::OutQuad;
        for (const Attribute& attribute : child.Attributes) {
            const std::string& name = attribute.Name;
            if (name == "at") {
                step.Start = ReadFloat(attribute, attribute.Value, onError);
            } else if (name == "for") {
                step.Duration = ReadFloat(attribute, attribute.Value, onError);
            } else if (name == "ease") {
                step.Ease = EaseOf(attribute, onError);
            } else if (name == "of") {
                step.Target = attribute.Value;
            } else if (name == "call") {
                step.Call = attribute.Value;
            } else if (name == "play") {
                step.Play = attribute.Value;
            } else if (const auto what = FromName<MotionStep::Property>(name)) {
                // Both kinds of value travel in a Color: a number occupies the first component and
                // leaves the rest 0.
                const auto value = [&](std::string_view text) {
                    if (*what == MotionStep::Property::Color) return ColorOf(attribute, text, onError);
                    return Color{ReadFloat(attribute, text, onError), 0, 0, 0};
                };
                const std::string_view text = attribute.Value;
                const size_t arrow = text.find('>');
                MotionStep::Change change;
                change.ChangedProperty = *what;
                // "0>1" changes from 0 to 1. "1" and ">1" set only the target and leave From
                // unset.
                if (arrow != text.npos && arrow > 0) change.From = value(text.substr(0, arrow));
                change.To = value(arrow == text.npos ? text : text.substr(arrow + 1));
                step.Changes.push_back(change);
            } else {
                onError(attribute.Location, Format("a motion's step has no \"{0}\"", name));
            }
        }
        plan.Steps.push_back(std::move(step));
    }
    // Steps may be written in any order. Those with the same start keep their order, with the
    // steps of "use" first.
    std::stable_sort(plan.Steps.begin(), plan.Steps.end(),
                     [](const MotionStep& a, const MotionStep& b) { return a.Start < b.Start; });
    // The motion lasts until its latest step ends: a step at 0.2 for 0.5 makes it at least 0.7
    // long. A longer length taken over by "use" remains.
    for (const MotionStep& step : plan.Steps) plan.Length = std::max(plan.Length, step.Start + step.Duration);
    return plan;
}

// Goes through the children once for each kind. Colours come first, because skins, styles and
// motions look them up, so their place in the file does not matter. Within one kind the order of
// the file counts. Reading another theme into the same object adds to it and replaces entries of
// the same name.
void Theme::Read(const Element& root, const ErrorHandler& onError)
{
    const auto eachOf = [&](std::string_view tag, auto read) {
        for (const Element& element : root.Children) {
            if (element.Tag == tag) read(element, element.Get("name"));
        }
    };
    eachOf("color", [&](const Element& element, const std::string& name) {
        const Attribute* value = element.Find("value");
        if (!value) return onError(element.Location, "a colour needs its value");
        // Stored in upper case to match the search in FindColor.
        m_Colors[name[0] == '#' ? Upper(name) : name] = ColorOf(*value, value->Value, onError);
    });
    eachOf("skin", [&](const Element& element, const std::string& name) {
        Skin skin;
        for (const Attribute& attribute : element.Attributes) {
            if (attribute.Name == "name") continue;
            // Copies a skin that was read earlier and overwrites attributes handled before it, so
            // "like" belongs in front of the changes.
            if (attribute.Name == "like") {
                if (const Skin* like = FindSkin(attribute.Value)) skin = *like;
            } else if (attribute.Name == "chosen") {
                // Only the name is kept and nothing is looked up here, so the chosen skin may be
                // defined further down.
                skin.Chosen = attribute.Value;
            } else if (!SetSkin(skin, attribute, onError)) {
                onError(attribute.Location, Format("a skin has no \"{0}\"", attribute.Name));
            }
        }
        m_Skins[name] = skin;
    });
    eachOf("style", [&](const Element& element, const std::string& name) {
        TextStyle style;
        for (const Attribute& attribute : element.Attributes) {
            if (attribute.Name != "name" && !SetStyle(style, attribute, onError))
                onError(attribute.Location, Format("a text style has no \"{0}\"", attribute.Name));
        }
        // Stored after its attributes are read, so a style can start from the earlier one of the
        // same name and replace it.
        m_Styles[name] = style;
    });
    // The right side of the assignment is evaluated first, so a motion can "use" the earlier one
    // whose name it takes over.
    eachOf("motion",
           [&](const Element& element, const std::string& name) { m_Motions[name] = ReadMotion(element, onError); });
}

}
