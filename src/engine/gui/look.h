#pragma once
#include "engine/base/math.h"
#include "engine/gui/element.h"

#include <array>
#include <map>
#include <optional>

namespace engine {
enum class Ease : uint8_t;
}

// The one look of the game: Look.xml names colours, skins, text styles and ready-made motions.
namespace engine::gui {

// A drawn shape. Lengths in units.
struct Skin {
    Color Top{0, 0, 0, 0}, Bottom{0, 0, 0, 0};
    float Radius = 0, Skew = 0;
    float Line = 0; // within the edge
    Color LineColor{0, 0, 0, 0};
    float Lip = 0; // the hard lower edge, below the box
    Color LipColor{0, 0, 0, 0};
    float ShadowDown = 0, ShadowBlur = 0;
    std::optional<Color> Ink; // of texts on it, which then have no outline
    std::string Chosen;       // the skin of a chosen button

    bool IsFilled() const { return Top.A > 0 || Bottom.A > 0; }
    bool operator==(const Skin&) const = default;
};

struct TextStyle {
    bool IsTitle = false; // slanted lettering, else the plain script
    float Size = 26;
    engine::Color Color;
    float Outline = 0, Drop = 0; // its width, and how far it sinks below the letters
    engine::Color OutlineColor{0, 0, 0, 1};
    bool operator==(const TextStyle&) const = default;
};

// A page condition: "statu:1,3", "!statu:0".
struct Condition {
    std::string Pages;
    std::vector<int> Numbers;
    bool IsNot = false;
    bool Holds(int page) const;
    bool operator==(const Condition&) const = default;
};

struct MotionStep {
    enum class What : uint8_t { Dx, Dy, Scale, Alpha, Rot, Color, Amount, Wipe };
    struct Change {
        What Value = What::Alpha;
        std::optional<engine::Color> From; // single numbers stand in R
        engine::Color To;
    };
    float At = 0, For = 0;
    engine::Ease Ease{};
    std::string Of; // a path, else the widget itself
    std::vector<Change> Changes;
    std::string Call, Play;
};

constexpr auto EnumNames(MotionStep::What)
{
    return std::array{"dx", "dy", "scale", "alpha", "rot", "color", "amount", "wipe"};
}

struct MotionPlan {
    std::string Name;
    std::vector<MotionStep> Steps; // in the order of their time
    float Length = 0;
    bool IsLoop = false;
    std::optional<Condition> On; // plays whenever such a page is turned to
};

class Look {
public:
    void Read(const Element& root, const Complain& complain);

    std::optional<engine::Color> FindColor(std::string_view text) const; // a name, #RRGGBB or #RRGGBBAA
    engine::Color ColorOf(const Attribute& from, std::string_view text, const Complain& complain) const;
    const Skin* FindSkin(const std::string& name) const;
    const TextStyle* FindStyle(const std::string& name) const;
    const MotionPlan* FindMotion(const std::string& name) const;

    // One attribute of a shape or a text; false: not one of these.
    bool SetSkin(Skin& skin, const Attribute& attribute, const Complain& complain) const;
    bool SetStyle(TextStyle& style, const Attribute& attribute, const Complain& complain) const;
    MotionPlan ReadMotion(const Element& element, const Complain& complain) const;

private:
    std::map<std::string, engine::Color, std::less<>> m_Colors;
    std::map<std::string, Skin, std::less<>> m_Skins;
    std::map<std::string, TextStyle, std::less<>> m_Styles;
    std::map<std::string, MotionPlan, std::less<>> m_Motions;
};

std::optional<float> NumberOf(std::string_view text);
float NumberOf(const Attribute& from, std::string_view text, const Complain& complain); // 0 when it is none
std::optional<Condition> ConditionOf(const Attribute& from, const Complain& complain);

}
