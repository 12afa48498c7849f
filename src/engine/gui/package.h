#pragma once
#include "engine/gui/look.h"

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <set>

// Packages as the game uses them: every template filled in, every attribute read. Touches no service, so the packer
// checks with the same code that the game runs.
namespace engine::gui {

enum class Kind : uint8_t { Box, Text, Pic, Button, List, Bar, Input };
enum class Along : uint8_t { None, X, Y };
enum class Align : uint8_t { Left, Center, Right };
enum class WipeKind : uint8_t { None, Burn, Halftone, Clock }; // Clock: clockwise from above
enum class Touching : uint8_t { Usual, None, Pass, Block };
constexpr auto EnumNames(Along) { return std::array{"none", "x", "y"}; }
constexpr auto EnumNames(Align) { return std::array{"left", "center", "right"}; }
constexpr auto EnumNames(WipeKind) { return std::array{"none", "burn", "halftone", "clock"}; }
constexpr auto EnumNames(Touching) { return std::array{"usual", "none", "pass", "block"}; }

struct Offset { // "50%", "100%-40", "24"
    float Part = 0, Units = 0;
    bool IsSet = false;
    float Of(float whole) const { return whole * Part + Units; }
    bool operator==(const Offset&) const = default;
};

struct Span { // along one axis: from the near edge, the far edge, the middle; and its size
    Offset Near, Far, Middle, Size;
    bool operator==(const Span&) const = default;
};

// Everything that a page may change about an element.
struct Props {
    Span Across, Down;
    gui::Skin Skin;
    TextStyle Style;
    bool HasOwnColor = false; // else it takes the ink of what it stands on
    engine::Color Color;      // of everything but texts
    float Alpha = 1, Scale = 1, Rot = 0, Amount = 1;
    bool IsGrey = false, HasSheen = false, IsWrapped = false;
    WipeKind Wipe = WipeKind::None;
    Touching Touch = Touching::Usual;
    Along Flow = Along::None;
    float GapX = 0, GapY = 0;
    std::optional<gui::Align> Align;
    std::string Key, Text, Src;
};

struct PageSet {
    std::string Name;
    int Start = 0;
};

struct Node {
    struct Change { // <on if="…" …/>
        Condition If;
        float Fade = 0;
        std::vector<Attribute> Attributes;
    };
    struct Row { // a sample row of a list
        std::vector<Attribute> Values;
    };

    gui::Kind Kind = gui::Kind::Box;
    std::string Name;
    std::vector<Attribute> Attributes; // those of Props
    Props Base;
    std::optional<Condition> Show;
    std::vector<Change> Changes;
    std::vector<PageSet> Pages;
    std::vector<MotionPlan> Motions;
    std::vector<std::unique_ptr<Node>> Children;
    Spot Where;

    Along Scrolls = Along::None;
    int ScrollAxis() const { return Scrolls == Along::X ? 0 : 1; }
    bool IsClipped = false, Bleeds = false, IsSnapping = false, IsFitting = false, IsCheck = false,
         WaitsForEffect = false, LeadsBack = false;
    int Columns = 1, Most = 0; // of a list; of an input's letters
    int Effect = 0;
    std::string Hole;
    std::optional<Condition> Sets;  // the page that a button turns to
    std::optional<Condition> Costs; // pages on which a button takes something from the player
    std::string Reveals;
    std::vector<std::shared_ptr<const Node>> Items; // of a list; found when its package is complete
    std::vector<std::string> ItemNames;

    std::optional<Attribute> Sample;
    std::vector<Row> Samples;
};

// What packages refer to beyond themselves. The packer looks into content/, the game into its assets.
class PackageSource {
public:
    virtual ~PackageSource() = default;
    virtual std::optional<std::string> Read(const std::string& package) = 0; // "Ui_Mall", "Look"
    virtual bool HasPicture(const std::string& address) { return true; }
    virtual bool HasText(const std::string& key) { return true; }
    virtual bool HasEffect(int id) { return true; }
};

class Packages {
public:
    Packages(PackageSource& source, Complain complain);

    // None, and a complaint, when there is no such thing.
    std::shared_ptr<const Node> Find(const std::string& package, const std::string& name);
    bool Has(const std::string& package, const std::string& name); // without a complaint
    std::vector<std::string> FormsOf(const std::string& package);
    void Check(const std::string& package); // reads all that is in it

    const gui::Look& Look() const { return m_Look; }
    Props PropsOf(const Node& node, uint32_t changes) const; // with these of its Changes

private:
    struct Package {
        std::string Name;
        std::map<std::string, Element, std::less<>> Items;
        std::vector<std::string> Order;
        std::map<std::string, std::shared_ptr<const Node>, std::less<>> Made;
        std::set<std::string, std::less<>> Making;
        std::map<std::string, bool> Endless; // templates
    };
    Package& Open(const std::string& name);
    const Element* TemplateFor(const Package& package, const std::string& name);
    bool HoldsItself(Package& package, const std::string& name);
    Element Fill(Package& package, Element element, int depth);
    std::unique_ptr<Node> Make(Package& package, const Element& element, std::vector<const Node*>& around);
    void MakeList(Package& package, const Element& element, Node& node, std::vector<const Node*>& around);
    bool SetProp(Props& props, const Attribute& attribute, const Complain& complain) const;
    bool SetNode(Node& node, const Attribute& attribute);
    void CheckCondition(const std::vector<const Node*>& around, const Condition& condition, const Spot& where);
    void CheckValue(const Attribute& attribute);
    void CheckNames(const Package& package, const Node& node);

    PackageSource& m_Source;
    Complain m_Complain; // each complaint once, however often a template is used
    gui::Look m_Look;
    std::map<std::string, Package, std::less<>> m_Packages;
};

}
