#pragma once
#include "engine/gui/theme.h"

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <set>

// Reads interface packages: fills in all templates and parses all attributes. Uses no services of the engine, so the
// packer checks packages with the same code as the game.
namespace engine::gui {

enum class Kind : uint8_t { Box, Text, Pic, Button, List, Bar, Input };
enum class Axis : uint8_t { None, X, Y };
enum class Align : uint8_t { Left, Center, Right };
enum class WipeKind : uint8_t { None, Burn, Halftone, Clock }; // Clock: clockwise from the top
enum class Touching : uint8_t { Usual, None, Pass, Block };
constexpr auto EnumNames(Axis) { return std::array{"none", "x", "y"}; }
constexpr auto EnumNames(Align) { return std::array{"left", "center", "right"}; }
constexpr auto EnumNames(WipeKind) { return std::array{"none", "burn", "halftone", "clock"}; }
constexpr auto EnumNames(Touching) { return std::array{"usual", "none", "pass", "block"}; }

struct Offset { // a position or length: "50%", "100%-40" or "24"
    float Fraction = 0, Units = 0;
    bool IsSet = false;
    float ToUnits(float whole) const { return whole * Fraction + Units; }
    bool operator==(const Offset&) const = default;
};

// Position along one axis: distance from the near edge, from the far edge or from the middle; and the size.
struct AxisLayout {
    Offset Near, Far, Middle, Size;
    bool operator==(const AxisLayout&) const = default;
};

// All properties of an element that a page can change.
struct Props {
    AxisLayout LayoutX, LayoutY;
    gui::Skin Skin;
    TextStyle Style;
    bool HasOwnColor = false; // false: texts use the ink colour of the shape below them
    engine::Color Color;      // tint of everything except texts
    float Alpha = 1, Scale = 1, Rot = 0, Amount = 1;
    bool IsGrey = false, HasSheen = false, IsWrapped = false;
    WipeKind Wipe = WipeKind::None;
    Touching Touch = Touching::Usual;
    Axis Flow = Axis::None;
    float GapX = 0, GapY = 0;
    std::optional<gui::Align> Align;
    std::string Key, Text, Src;
};

struct PageSet {
    std::string Name;
    int Start = 0;
};

struct Node {
    struct Change { // an XML element <on if="…" …/>
        Condition If;
        float Fade = 0;
        std::vector<Attribute> Attributes;
    };
    struct Row { // sample data for one row of a list
        std::vector<Attribute> Values;
    };

    gui::Kind Kind = gui::Kind::Box;
    std::string Name;
    std::vector<Attribute> Attributes; // as written in the XML; Base holds the parsed values
    Props Base;
    std::optional<Condition> ShowCondition;
    std::vector<Change> Changes;
    std::vector<PageSet> Pages;
    std::vector<MotionPlan> Motions;
    std::vector<std::unique_ptr<Node>> Children;
    FileLocation Location;

    Axis ScrollableAxis = Axis::None;
    int ScrollAxisIndex() const { return ScrollableAxis == Axis::X ? 0 : 1; }
    // `Bleeds`: covers the whole window, whatever the size of its parent
    bool IsClipped = false, Bleeds = false, IsSnapping = false, IsFitting = false, IsCheck = false,
         WaitsForEffect = false, LeadsBack = false;
    int Columns = 1, MaxLetters = 0; // a list's columns; an input's limit (0: unlimited)
    int Effect = 0;
    std::string Hole;
    std::optional<Condition> PageToSelect; // the page that a click on this button selects
    std::string Reveals;
    std::vector<std::shared_ptr<const Node>> Items; // cell templates of a list
    std::vector<std::string> ItemNames;

    std::optional<Attribute> Sample;
    std::vector<Row> Samples;
};

// Gives access to the things that packages refer to. The packer looks in content/, the game in its assets.
class PackageSource {
public:
    virtual ~PackageSource() = default;
    // Returns the XML text of a package, such as "Ui_Mall" or "Look".
    virtual std::optional<std::string> Read(const std::string& package) = 0;
    virtual bool HasPicture(const std::string& address) { return true; }
    virtual bool HasText(const std::string& key) { return true; }
    virtual bool HasEffect(int id) { return true; }
};

class Packages {
public:
    Packages(PackageSource& source, ErrorHandler onError);

    // Returns a form or item. Null if the package has no item `name`, or if the item contains itself.
    std::shared_ptr<const Node> Find(const std::string& package, const std::string& name);
    bool Has(const std::string& package, const std::string& name);
    std::vector<std::string> FormsOf(const std::string& package);
    void Check(const std::string& package); // parses all items and reports their errors

    const gui::Theme& Theme() const { return m_Theme; }
    Props PropsOf(const Node& node, uint32_t changes) const; // bit i of `changes` applies node.Changes[i]

private:
    struct Package {
        std::string Name;
        std::map<std::string, Element, std::less<>> Items;
        std::vector<std::string> Order;
        std::map<std::string, std::shared_ptr<const Node>, std::less<>> Nodes;
        std::set<std::string, std::less<>> Making;
        std::map<std::string, bool> Recursive; // for each template: whether it contains itself
    };
    Package& Open(const std::string& name);
    const Element* TemplateFor(const Package& package, const std::string& name);
    bool ContainsItself(Package& package, const std::string& name);
    Element Fill(Package& package, Element element, int depth);
    std::unique_ptr<Node> Make(Package& package, const Element& element, std::vector<const Node*>& ancestors);
    void MakeList(Package& package, const Element& element, Node& node, std::vector<const Node*>& ancestors);
    bool SetProp(Props& props, const Attribute& attribute, const ErrorHandler& onError) const;
    bool SetNode(Node& node, const Attribute& attribute);
    void CheckCondition(const std::vector<const Node*>& ancestors, const Condition& condition,
                        const FileLocation& location);
    void CheckValue(const Attribute& attribute);
    void CheckNames(const Package& package, const Node& node);

    PackageSource& m_Source;
    ErrorHandler m_OnError; // reports each error only once, even if its template is used several times
    gui::Theme m_Theme;
    std::map<std::string, Package, std::less<>> m_Packages;
};

}
