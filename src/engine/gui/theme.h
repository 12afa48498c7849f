#pragma once
#include "engine/base/math.h"
#include "engine/gui/element.h"

#include <array>
#include <map>
#include <optional>

namespace engine {
enum class Ease : uint8_t;
}

// The visual style of the whole interface: Look.xml names colours, skins, text styles and reusable motions.
namespace engine::gui {

// A filled shape with border and shadow. Lengths are in interface units.
struct Skin {
    Color TopColor{0, 0, 0, 0}, BottomColor{0, 0, 0, 0};
    float Radius = 0, Skew = 0;
    float LineWidth = 0; // width of the border, drawn inside the edge
    Color LineColor{0, 0, 0, 0};
    float LipHeight = 0; // height of the solid lower edge, drawn below the box
    Color LipColor{0, 0, 0, 0};
    float ShadowDown = 0, ShadowBlur = 0;
    std::optional<Color> Ink; // colour of texts on this shape; such texts have no outline
    std::string Chosen;       // name of the skin used while a button is selected

    bool IsFilled() const { return TopColor.A > 0 || BottomColor.A > 0; }
    bool operator==(const Skin&) const = default;
};

struct TextStyle {
    bool IsTitle = false; // true: the slanted title font; false: the plain font
    float Size = 26;
    engine::Color Color;
    float Outline = 0, Drop = 0; // width of the outline; how far it is drawn below the letters, like a shadow
    engine::Color OutlineColor{0, 0, 0, 1};
    bool operator==(const TextStyle&) const = default;
};

// A condition on the current page of a page set: "statu:1,3" (page 1 or 3), "!statu:0" (any page but 0).
struct Condition {
    std::string PageSetName;
    std::vector<int> Numbers;
    bool IsNot = false;
    bool Holds(int page) const;
    bool operator==(const Condition&) const = default;
};

struct MotionStep {
    enum class Property : uint8_t { Dx, Dy, Scale, Alpha, Rot, Color, Amount, Wipe };
    struct Change {
        Property ChangedProperty = Property::Alpha;
        std::optional<engine::Color> From; // start value; if it is a plain number, it is stored in R
        engine::Color To;
    };
    float Start = 0, Duration = 0;
    engine::Ease Ease{};
    std::string Target; // path of the widget that moves; empty: the widget that owns the motion
    std::vector<Change> Changes;
    std::string Call, Play;
};

constexpr auto EnumNames(MotionStep::Property)
{
    return std::array{"dx", "dy", "scale", "alpha", "rot", "color", "amount", "wipe"};
}

struct MotionPlan {
    std::string Name;
    std::vector<MotionStep> Steps; // steps of the motion, sorted by time
    float Length = 0;
    bool IsLoop = false;
    std::optional<Condition> Trigger; // the motion plays each time this condition becomes true
};

class Theme {
public:
    void Read(const Element& root, const ErrorHandler& onError);

    std::optional<engine::Color> FindColor(std::string_view text) const; // accepts a name, #RRGGBB or #RRGGBBAA
    engine::Color ColorOf(const Attribute& attribute, std::string_view text, const ErrorHandler& onError) const;
    const Skin* FindSkin(const std::string& name) const;
    const TextStyle* FindStyle(const std::string& name) const;
    const MotionPlan* FindMotion(const std::string& name) const;

    // Applies one XML attribute to a shape or a text style. False: shapes or text styles have no such attribute.
    bool SetSkin(Skin& skin, const Attribute& attribute, const ErrorHandler& onError) const;
    bool SetStyle(TextStyle& style, const Attribute& attribute, const ErrorHandler& onError) const;
    MotionPlan ReadMotion(const Element& element, const ErrorHandler& onError) const;

private:
    std::map<std::string, engine::Color, std::less<>> m_Colors;
    std::map<std::string, Skin, std::less<>> m_Skins;
    std::map<std::string, TextStyle, std::less<>> m_Styles;
    std::map<std::string, MotionPlan, std::less<>> m_Motions;
};

std::optional<float> ReadFloat(std::string_view text);
float ReadFloat(const Attribute& attribute, std::string_view text, const ErrorHandler& onError); // 0 if not a number
std::optional<Condition> ReadCondition(const Attribute& attribute, const ErrorHandler& onError);

}
