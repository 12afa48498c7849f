#pragma once
#include "engine/gui/widget.h"
#include "engine/input/input.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

namespace gui {
class Canvas;
class Glyphs;
class Theme;
class PackageSource;
class Packages;
class Painter;
class Pictures;
}

// What the interface needs from the game. The game sets these fields when it starts.
struct GuiSources {
    std::function<std::string(const std::string& key)> Text = [](const std::string& key) { return key; };
    std::string Language = "cn"; // suffix of the pictures in this language: cn, tw or en
    // Returns the model of the animated figure that `address` names; empty: `address` names no figure.
    std::function<std::string(const std::string& address)> Figure = [](const std::string&) { return ""; };
    // Loads the effect with this id and passes its object to `then`. The object is null if the id is unknown or
    // `scope` has ended.
    std::function<void(int id, Scope& scope, std::function<void(Ref<SceneObject>)> then)> Effect;
};

// The user interface: owns all widgets, handles their input and draws them. Access: `The<Gui>()`.
class Gui {
public:
    Gui();
    ~Gui();

    // Creates a form, hidden, and returns its root widget. `address` is "package/form" ("Ui_Mall/MallForm") or the
    // form's name alone. Throws if the form does not exist. Widget::Remove destroys the form; Widget::SetOrder sets
    // which form is drawn on top.
    Widget& Make(std::string_view address);
    Widget& Root() { return *m_Root; } // root of all forms, 720 units wide
    bool Has(std::string_view address);

    // Called by the main loop: HandleTouch for each touch that Input reports, then Frame and Draw once per frame.
    bool HandleTouch(const Touch& touch); // true: the interface handles this touch, not the scene
    void Frame(float realSeconds);
    void Draw();

    Vec2 FromPixels(Vec2 pixels) const; // converts pixels (y up, as in cameras and touches) to a point in Root()
    Vec2 ToPixels(Vec2 point) const;
    // Returns the point in Root() where the main camera shows `position`; empty: no camera, or `position` is behind
    // it.
    std::optional<Vec2> FromWorld(Vec3 position) const;
    void SetWindow(Vec2 pixels); // only for tests: Frame reads the real window size

    // Returns the widget that a touch at `pixels` would reach; null: the touch would go to the joystick or the scene.
    Widget* WidgetAt(Vec2 pixels);
    bool IsTyping() const;               // true: a text field has the keyboard
    Vec2 MiddleOf(const Widget& widget); // in pixels, as for WidgetAt
    bool CanTouch(const Widget& widget); // true: a touch on the middle of `widget` reaches it or a widget inside it
    bool IsNew(const Widget& widget);    // true: the player has not seen the widget yet, so a tap on it is not valid

    GuiSources Sources;
    const gui::Theme& Theme() const;
    gui::Packages& Packages() { return *m_Packages; }
    void SetPackageSource(std::unique_ptr<gui::PackageSource> source); // call before the first form is made
    gui::Pictures& Pictures() { return *m_Pictures; }
    gui::Glyphs& Glyphs() { return *m_Glyphs; }
    void CollectShapes(); // fills the lists of shapes that Draw shows

private:
    const gui::Props& PropsOf(const gui::Node& node, uint32_t changes);
    std::string FullAddress(std::string_view address);
    std::unique_ptr<Widget> MakeFrom(std::string_view address, Widget* parent);
    void StartScrolling(Widget& list);

    std::unique_ptr<gui::PackageSource> m_Source;
    std::unique_ptr<gui::Packages> m_Packages;
    std::unique_ptr<gui::Glyphs> m_Glyphs;
    std::unique_ptr<gui::Pictures> m_Pictures;
    std::unique_ptr<gui::Painter> m_Painter;
    std::unique_ptr<gui::Canvas> m_Canvas;
    std::unique_ptr<gui::Motions> m_Motions;
    std::unique_ptr<gui::TouchHandler> m_TouchHandler;
    std::unique_ptr<Widget> m_Root;
    std::vector<std::unique_ptr<Widget>> m_Removed;       // widgets that are destroyed in the next frame
    std::unordered_map<std::string, std::string> m_Forms; // package names, by form name
    struct PropsCache;
    std::unique_ptr<PropsCache> m_PropsCache;
    Vec2 m_Window{720, 1440};
    Vec2 m_Column; // offset in pixels from the window's upper left corner to the upper left corner of Root()
    float m_Scale = 1;

    friend class Widget;
};

}
