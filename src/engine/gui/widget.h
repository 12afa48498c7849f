#pragma once
#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/base/scope.h"
#include "engine/base/text.h"

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace engine {

class Figure;
class Gui;
class SceneObject;
class Texture;
class Widget;

namespace gui {
struct Transform2D;
struct PaintState;
struct Node;
struct Parts;
struct Props;
struct Skin;
struct AxisLayout;
class TouchHandler;
class Inspector;
class Motions;
class Painter;
class TextBlock;
}

using Handler = std::function<void()>;

// Identifies a page set or a motion, either by its name or by its index in the package.
struct NameOrIndex {
    NameOrIndex(int index) : Index(index) {}
    NameOrIndex(const char* name) : Name(name) {}
    NameOrIndex(const std::string& name) : Name(name) {}
    NameOrIndex(std::string_view name) : Name(name) {}
    std::string_view Name;
    int Index = -1;
};

// One element of the interface. The package defines its appearance, code its behaviour. Throws if an operation does
// not suit the kind of element. Code that keeps a widget beyond the current call must use a Ref. All lengths are in
// units of a screen 720 wide, y down.
class Widget final : public RefTarget {
public:
    ~Widget();

    // Finding. A path contains names and child numbers: "a.b.0". Elements without a name are skipped: their children
    // belong to the next named element above. "" is the widget itself.
    Widget& At(std::string_view path);   // throws if no widget has this path
    Widget* Find(std::string_view path); // null: no widget has this path
    Widget& Child(int i);
    int ChildCount() const;
    bool IsWithin(const Widget& ancestor) const; // also true if `ancestor` is this widget
    Widget* Parent() const;                      // nearest ancestor with a name, or a cell or form; null for a form
    std::string Path() const;
    const std::string& Name() const { return m_Name; }
    void SetName(const std::string& name) { m_Name = name; }

    Widget& Add(std::string_view address); // creates an item ("Battle/RoleItem") as the last child
    void Remove();                         // destroys the widget; hide it instead if it is needed again
    template <class T>
    T& Logic(); // the controller object of type T for this widget; created on first call

    // Functions for texts, pictures and pages
    void SetText(std::string_view text);
    const std::string& Text() const; // for text fields: what the player typed
    template <class... A>
    void SetValues(const A&... values) // replaces {0}, {1} … in the widget's text
    {
        const FormatValue list[] = {FormatValue(values)...};
        SetValueList(list);
    }
    void SetValueList(std::span<const FormatValue> values);
    // shows only the first letters of the text; line breaks stay the same; -1: all
    void SetVisibleLetters(int letters);
    int LetterCount() const; // number of letters in the text, without markup
    void SetPicture(std::string_view address);
    void SetPicture(std::shared_ptr<const Texture> picture);
    // Returns the animated figure that this picture shows; null: not an animated figure.
    engine::Figure* GetFigure() const;
    void SetAmount(float amount); // for bars and pictures: the visible part, 0–1
    float Amount() const { return m_Amount; }

    int PageIndex(NameOrIndex pages = 0) const;
    bool HasPages(NameOrIndex pages = 0) const;
    void SetPage(int page) { SetPage(0, page); } // sets the page of the widget's first page set
    void SetPage(NameOrIndex pages, int page);

    // Motions, in real time. Playing a motion again restarts it without calling the previous `done`.
    void Play(NameOrIndex motion, Handler done = {});
    void Stop(NameOrIndex motion);
    bool IsPlaying(NameOrIndex motion) const;
    bool HasMotion(NameOrIndex motion) const;
    void Finish(NameOrIndex motion, bool withCalls = true); // jumps to the end state of this motion
    void OnMotionCall(std::string_view call, Handler handler);
    void FinishMotions(); // sets all motions in the widget except loops to their end state, without calling handlers
    // Plays `motion` on this widget and on all widgets inside it, except the cells of lists.
    void PlayAll(std::string_view motion);

    void PlayEffect(int id = 0); // `id` 0: the effect named in the package
    // Starts or stops all effects that the package names in this widget and its children. Called when a form is shown
    // or hidden.
    void PlayEffects(bool areOn);
    bool HasEffect() const;
    // Shows the object at the widget's middle, at 100 interface units per metre. The widget owns the object and
    // destroys it.
    void Host(Ref<SceneObject> object);
    Ref<SceneObject> Hosted() const;

    // Functions for touches
    void OnClick(Handler handler); // replaces the previous click handler
    void OnPress(Handler handler);
    void OnRelease(Handler handler); // every press is followed by one release
    // Calls `handler` for each click on this widget or its children, in addition to their own handlers.
    void WatchClicks(Scope& scope, Handler handler);
    // Call it where a click begins to do something else, for example "take out" instead of "put in". The second tap
    // of a double tap is then ignored, because it was meant for the former action.
    void IgnoreDoubleTap();

    // Functions for lists. Cell i shows item i. SetCells sets the number of cells, reuses existing ones and calls
    // `draw` for each. `item` returns the name of the <item> for cell i, if the list has several kinds.
    void SetCells(int count, const std::function<void(int, Widget&)>& draw = {},
                  const std::function<std::string(int)>& item = {});
    Widget& Cell(int i);
    int CellCount() const;
    bool IsInView(int i) const;
    void ScrollTo(int i, bool asFirst = false, bool glide = false);
    float ScrollPosition() const;
    void SetScrollPosition(float units);
    float ScrollRange() const;
    void OnScroll(Handler handler);

    // Position and appearance. X and Y are the upper left corner in the parent. Scale and rotation are applied around
    // the middle.
    float X() const { return UpdateLayout().m_Position.X; }
    float Y() const { return UpdateLayout().m_Position.Y; }
    float Width() const { return UpdateLayout().m_Size.X; }
    float Height() const { return UpdateLayout().m_Size.Y; }
    Vec2 PointIn(const Widget& other, Vec2 point = {}) const;
    void SetX(float x) { SetNear(0, x); }
    void SetY(float y) { SetNear(1, y); }
    void SetMiddle(Vec2 point)
    {
        SetX(point.X - Width() / 2);
        SetY(point.Y - Height() / 2);
    }
    void SetWidth(float width) { SetSize(0, width); }
    void SetHeight(float height) { SetSize(1, height); }
    float Scale() const { return m_Scale.X; }
    void SetScale(float scale) { m_Scale = {scale, scale < 0 ? -scale : scale}; } // negative: the widget is mirrored
    float Rotation() const { return m_Rotation; }
    void SetRotation(float degrees) { m_Rotation = degrees; }
    float Alpha() const { return m_Alpha; }
    void SetAlpha(float alpha) { m_Alpha = alpha; }
    engine::Color Color() const { return m_Color; }
    void SetColor(engine::Color color);
    void SetColor(std::string_view name); // a colour name from Look.xml, or #RRGGBB
    float Wipe() const { return m_Wipe; }
    void SetWipe(float amount) { m_Wipe = amount; } // 0: the widget is fully visible; 1: invisible
    int Order() const { return m_Order; }
    void SetOrder(int order); // drawing order among siblings; the highest is on top

    bool IsVisible() const { return m_IsVisible && m_IsOnPage; }
    void SetVisible(bool isVisible);
    bool IsShown() const; // true: the widget and all its ancestors are visible
    void SetTouchable(bool isTouchable) { SetFlag(&Widget::m_IsTouchable, isTouchable); }
    bool IsGrey() const { return m_IsGrey; }
    void SetGrey(bool isGrey) { m_IsGrey = isGrey; }
    bool IsEnabled() const { return m_IsEnabled; }
    void SetEnabled(bool isEnabled) { m_IsEnabled = isEnabled; } // false: the widget is grey and ignores clicks
    bool IsSelected() const { return m_IsSelected; }             // in OnClick, `check` buttons return the new value
    void SetSelected(bool isSelected) { m_IsSelected = isSelected; }
    const gui::Node& GetNode() const { return *m_Node; }
    void ShowSamples(); // fills lists and texts with the sample data of the package, for previews

private:
    bool HasAmount() const;
    struct LogicObject {
        std::type_index Type;
        std::shared_ptr<void> Object;
    };

    Widget(const std::shared_ptr<const gui::Node>& root, const gui::Node& node, Widget* parent);
    void Make();
    void FollowPages();
    [[noreturn]] void Fail(std::string_view what) const;
    gui::Parts& EnsureParts();
    void SetFlag(bool Widget::*flag, bool value); // for the flags that IsReachable reads
    bool IsReachable() const { return IsVisible() && !m_IsUnused && m_IsTouchable; } // false: touches pass through it
    std::vector<LogicObject>& LogicObjects();

    // Functions for page sets
    int FindPageSet(NameOrIndex key) const;
    Widget* FindPageSetOwner(const std::string& name, int& set);
    void OnPageChanged(int set, int previous);
    void ApplyPages(bool isFirst);
    void ApplyProps(const gui::Props& props, float fade);

    // Functions for positions and sizes
    const Widget& UpdateLayout() const;
    void InvalidateLayout(); // marks the positions of the widget's children as outdated
    void InvalidateSize();   // marks the widget's own size as outdated
    void Arrange();
    void PlaceChildren();
    Vec2 PlaceRows(bool isMeasuring);
    void PlaceAlone(Widget& child);
    void SetBounds(Vec2 position, Vec2 size);
    float Measure(const gui::AxisLayout& layout, int axis, float parentSize, float other, bool isInRow);
    float NaturalSize(int axis, float other);
    void SetNear(int axis, float value);
    void SetSize(int axis, float value);
    gui::AxisLayout& OwnLayout(int axis);
    const gui::AxisLayout& LayoutOf(int axis) const;
    gui::Transform2D ToParent() const;
    gui::Transform2D ToScreen() const;

    // Functions for children, texts and drawing
    Widget* FindByNameOrIndex(std::string_view name, int number);
    bool IsInPaths() const { return !m_Name.empty() || m_IsItem; } // true: paths contain this widget's name or number
    void CollectChildren(std::vector<Widget*>& links) const;
    void WriteText();
    void Draw(gui::Painter& painter, const gui::PaintState& state);
    const Widget* Hole(); // the widget that this one leaves uncovered; null if that widget is hidden
    void DrawSelf(gui::Painter& painter, const gui::PaintState& state, const gui::Skin& skin);
    void DrawPicture(gui::Painter& painter, const gui::PaintState& state);
    void Detach();
    void SortChildren();

    std::shared_ptr<const gui::Node> m_Root; // keeps the package's elements alive
    const gui::Node* m_Node;
    const gui::Props* m_Props;
    Widget* m_Parent;
    std::vector<std::unique_ptr<Widget>> m_Children;
    std::string m_Name;
    Vec2 m_Position, m_Size, m_Shift, m_Scale{1, 1};
    float m_Rotation = 0, m_Alpha = 1, m_Wipe = 0, m_Amount = 1, m_Press = 0;
    engine::Color m_Color;
    int m_Order = 0;
    uint32_t m_Changes = 0;                     // bit i: m_Node->Changes[i] is applied
    double m_ChangedAt, m_PreviousChange = -10; // WallTime at the last two changes of IsReachable or of the action
    bool m_IsItem = false, m_IsVisible = true, m_IsOnPage = true, m_IsTouchable = true, m_IsGrey = false,
         m_IsEnabled = true, m_IsSelected = false, m_IsLayoutStale = true, m_HasStaleChildren = true,
         m_IsFitted = false, m_IsUnused = false, m_IsOrdered = false;
    std::unique_ptr<gui::TextBlock> m_Text;
    std::unique_ptr<gui::Parts> m_Parts; // created on first use

    friend class Gui;
    friend class gui::TouchHandler;
    friend class gui::Inspector;
    friend class gui::Motions;
    friend struct gui::Parts;
};

template <class T>
T& Widget::Logic()
{
    for (const LogicObject& driver : LogicObjects()) {
        if (driver.Type == typeid(T)) return *static_cast<T*>(driver.Object.get());
    }
    std::shared_ptr<T> made;
    if constexpr (std::is_constructible_v<T, Widget&>)
        made = std::make_shared<T>(*this);
    else
        made = std::make_shared<T>();
    LogicObjects().push_back({typeid(T), made});
    return *made;
}

}
