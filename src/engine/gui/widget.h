#pragma once
#include "engine/base/living.h"
#include "engine/base/math.h"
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
struct Flat;
struct Frame;
struct Node;
struct Parts;
struct Props;
struct Skin;
struct Span;
class Fingers;
class Inspector;
class Motions;
class Painter;
class TextBlock;
}

using Handler = std::function<void()>;

// A set of pages, or a motion: by its name or its place.
struct Key {
    Key(int place) : Place(place) {}
    Key(const char* name) : Name(name) {}
    Key(const std::string& name) : Name(name) {}
    Key(std::string_view name) : Name(name) {}
    std::string_view Name;
    int Place = -1;
};

// One element of the interface. A package says how it looks, code says what it does. An operation that does not fit
// the element is an error that names it. Keep a Ref beyond the current call. Units of a screen 720 wide, y down.
class Widget final : public Living {
public:
    ~Widget();

    // Finding. "a.b.0": names and child numbers; elements without a name are looked through. "" is the widget itself.
    Widget& At(std::string_view path);   // missing: an error with form, package and path
    Widget* Find(std::string_view path); // or none
    Widget& Child(int i);
    int ChildCount() const;
    bool IsWithin(const Widget& around) const; // or that widget itself
    Widget* Parent() const;                    // the nearest with a name, a cell or a form; none above a form
    std::string Path() const;
    const std::string& Name() const { return m_Name; }
    void SetName(const std::string& name) { m_Name = name; }

    Widget& Add(std::string_view address); // "Battle/RoleItem" made as its last child
    void Remove();                         // destroys it; hide what is needed again
    template <class T>
    T& Logic(); // the object that drives this widget, made of it at the first call

    // Showing
    void SetText(std::string_view text);
    const std::string& Text() const; // also what was typed
    template <class... A>
    void SetValues(const A&... values) // for the {0}, {1} of its key
    {
        const FormatValue list[] = {FormatValue(values)...};
        SetValueList(list);
    }
    void SetValueList(std::span<const FormatValue> values);
    void SetShown(int letters); // the first so many, in their final lines; -1: all
    int Letters() const;        // without markup
    void SetPicture(std::string_view address);
    void SetPicture(std::shared_ptr<const Texture> picture);
    engine::Figure* GetFigure() const; // of a picture that shows an animated one; none until it is there
    void SetAmount(float amount);      // bars and pictures, 0 to 1
    float Amount() const { return m_Amount; }

    int Page(Key pages = 0) const;
    bool HasPages(Key pages = 0) const;
    void SetPage(int page) { SetPage(0, page); } // of the first pages
    void SetPage(Key pages, int page);

    // Motions, on real time. Playing again starts afresh, and the former `done` is not called.
    void Play(Key motion, Handler done = {});
    void Stop(Key motion);
    bool IsPlaying(Key motion) const;
    bool HasMotion(Key motion) const;
    void Finish(Key motion, bool withCalls = true); // jumps to the end state
    void Hook(std::string_view call, Handler handler);
    void SettleMotions();                  // all in it but loops end, and call nobody any more
    void PlayAll(std::string_view motion); // of each widget in it that has one, outside lists

    void PlayEffect(int id = 0); // 0: the one its package names
    // Starts or stops the effects that the package names for this widget and its children, except in lists. Forms
    // call this when they open and close.
    void PlayEffects(bool areOn);
    bool HasEffect() const;
    void Host(Ref<SceneObject> object); // shown at its middle, 100 units to the metre; goes with it
    Ref<SceneObject> Hosted() const;

    // Touch
    void OnClick(Handler handler); // the only one
    void OnPress(Handler handler);
    void OnRelease(Handler handler);           // always comes after a press
    void Watch(Scope& scope, Handler handler); // clicks on it or in it, beside the handlers
    void WakeAfter(float seconds); // of a form that comes by itself: no touch before, nor while taps rain on it
    bool IsPressed() const;

    // Lists: cell i is item i, the same widgets are used again in the same order.
    void SetCells(
        int count, const std::function<void(int, Widget&)>& draw = {},
        const std::function<std::string(int)>& item = {}); // names the <item> of a row, where there are several
    Widget& Cell(int i);
    int Count() const;
    bool IsInView(int i) const;
    void ScrollTo(int i, bool asFirst = false, bool glide = false);
    float Scroll() const;
    void SetScroll(float units);
    float ScrollRange() const;
    void OnScroll(Handler handler);

    // Place and look. x and y are the upper left corner in the parent; scaling and turning go about the middle.
    float X() const { return Settled().m_Place.X; }
    float Y() const { return Settled().m_Place.Y; }
    float Width() const { return Settled().m_Size.X; }
    float Height() const { return Settled().m_Size.Y; }
    Vec2 PointIn(const Widget& other, Vec2 point = {}) const;
    void SetX(float x) { SetNear(0, x); }
    void SetY(float y) { SetNear(1, y); }
    void SetMiddle(Vec2 point) { SetX(point.X - Width() / 2), SetY(point.Y - Height() / 2); }
    void SetWidth(float width) { SetSize(0, width); }
    void SetHeight(float height) { SetSize(1, height); }
    float Scale() const { return m_Scale.X; }
    void SetScale(float scale) { m_Scale = {scale, scale < 0 ? -scale : scale}; } // negative mirrors
    void SetScale(Vec2 scale) { m_Scale = scale; }
    float Rotation() const { return m_Rotation; }
    void SetRotation(float degrees) { m_Rotation = degrees; }
    float Alpha() const { return m_Alpha; }
    void SetAlpha(float alpha) { m_Alpha = alpha; }
    engine::Color Color() const { return m_Color; }
    void SetColor(engine::Color color);
    void SetColor(std::string_view name); // of the look, or #RRGGBB
    float Wipe() const { return m_Wipe; }
    void SetWipe(float amount) { m_Wipe = amount; } // 0 whole, 1 gone
    int Order() const { return m_Order; }
    void SetOrder(int order); // among its siblings, the last on top

    bool IsVisible() const { return m_IsVisible && m_IsOnPage; }
    void SetVisible(bool isVisible);
    bool IsShown() const; // with all around it
    void SetTouchable(bool isTouchable) { m_IsTouchable = isTouchable; }
    bool IsGrey() const { return m_IsGrey; }
    void SetGrey(bool isGrey) { m_IsGrey = isGrey; }
    bool IsEnabled() const { return m_IsEnabled; }
    void SetEnabled(bool isEnabled) { m_IsEnabled = isEnabled; } // else grey and without clicks
    bool IsSelected() const { return m_IsSelected; }             // a `check` turns before its click
    void SetSelected(bool isSelected) { m_IsSelected = isSelected; }
    const gui::Node& Source() const { return *m_Node; }
    void ShowSamples(); // what its package shows when a form is looked at

private:
    bool HasAmount() const; // a bar or a picture
    struct Driver {
        std::type_index Type;
        std::shared_ptr<void> Object;
    };

    Widget(const std::shared_ptr<const gui::Node>& root, const gui::Node& node, Widget* parent);
    void Make();
    void Tie();
    [[noreturn]] void Fail(std::string_view what) const;
    gui::Parts& Rare();
    std::vector<Driver>& Drivers();

    // pages
    int PageSet(Key key) const;
    Widget* PagesFor(const std::string& name, int& set);
    void Turned(int set, int former);
    void TakePage(bool isFirst);
    void TakeProps(const gui::Props& props, float fade);

    // layout
    const Widget& Settled() const;
    void Stale();   // its children want new places
    void Resized(); // it may want another size itself
    void Arrange();
    void PlaceChildren();
    Vec2 PlaceRows(bool isMeasuring);
    void PlaceAlone(Widget& child);
    void Fix(Vec2 place, Vec2 size);
    float Measure(const gui::Span& span, int axis, float whole, float other, bool isInRow);
    float Natural(int axis, float other);
    void SetNear(int axis, float value);
    void SetSize(int axis, float value);
    gui::Span& OwnSpan(int axis);
    const gui::Span& SpanOf(int axis) const;
    gui::Flat ToParent() const;
    gui::Flat ToScreen() const;

    // the rest
    Widget* Step(std::string_view name, int number);
    bool IsLink() const { return !m_Name.empty() || m_IsMade; } // counts in paths
    void Collect(std::vector<Widget*>& links) const;
    void WriteText();
    void Draw(gui::Painter& painter, const gui::Frame& frame);
    const Widget* Hole(); // what it leaves free, while that is visible
    void DrawSelf(gui::Painter& painter, const gui::Frame& frame, const gui::Skin& skin);
    void DrawPicture(gui::Painter& painter, const gui::Frame& frame);
    void Detach();
    void SortChildren();

    std::shared_ptr<const gui::Node> m_Root; // keeps the package's elements
    const gui::Node* m_Node;
    const gui::Props* m_Props;
    Widget* m_Parent;
    std::vector<std::unique_ptr<Widget>> m_Children;
    std::string m_Name;
    Vec2 m_Place, m_Size, m_Shift, m_Scale{1, 1};
    float m_Rotation = 0, m_Alpha = 1, m_Wipe = 0, m_Amount = 1, m_Press = 0;
    engine::Color m_Color;
    int m_Order = 0;
    uint32_t m_Changes = 0; // those of the node that its pages ask for
    bool m_IsMade = false, m_IsVisible = true, m_IsOnPage = true, m_IsTouchable = true, m_IsGrey = false,
         m_IsEnabled = true, m_IsSelected = false, m_IsStale = true, m_IsBelowStale = true, m_IsFitted = false,
         m_IsSpare = false, m_IsOrdered = false;
    std::unique_ptr<gui::TextBlock> m_Text;
    std::unique_ptr<gui::Parts> m_Parts; // what few widgets have

    friend class Gui;
    friend class gui::Fingers;
    friend class gui::Inspector;
    friend class gui::Motions;
    friend struct gui::Parts;
};

template <class T>
T& Widget::Logic()
{
    for (const Driver& driver : Drivers()) {
        if (driver.Type == typeid(T)) return *static_cast<T*>(driver.Object.get());
    }
    std::shared_ptr<T> made;
    if constexpr (std::is_constructible_v<T, Widget&>)
        made = std::make_shared<T>(*this);
    else
        made = std::make_shared<T>();
    Drivers().push_back({typeid(T), made});
    return *made;
}

}
