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
class Look;
class PackageSource;
class Packages;
class Painter;
class Pictures;
}

// What the interface asks of the game, which fills this at its start.
struct GuiSources {
    std::function<std::string(const std::string& key)> Text = [](const std::string& key) { return key; };
    std::string Language = "cn"; // the end of a language's pictures: cn, tw, en
    // The model of the animated figure that an address names; empty: it names none.
    std::function<std::string(const std::string& address)> Figure = [](const std::string&) { return ""; };
    // The object of an interface effect, once it is there; none when it is unknown or `scope` has ended.
    std::function<void(int id, Scope& scope, std::function<void(Ref<SceneObject>)> then)> Effect;
};

// The interface: its widgets, their input and their picture. `The<Gui>()`.
class Gui {
public:
    Gui();
    ~Gui();

    // A form's root, hidden; "Ui_Mall/MallForm", or the form's name alone. Unknown: an error. `Remove` ends it,
    // SetOrder says what lies on top.
    Widget& Make(std::string_view address);
    Widget& Screen() { return *m_Screen; } // 720 wide; forms stand in it
    bool Has(std::string_view address);

    // The run's loop: touches come by Input, then once a frame after the steps.
    bool Take(const Touch& touch); // whether the interface has this finger
    double TouchTime() const;      // of the touch whose handlers run now; see InputEvent::When
    void Frame(float realSeconds);
    void Draw();

    Vec2 FromScreen(Vec2 pixels) const; // y up, as cameras and touches speak of; gives a point in Screen()
    Vec2 ToScreen(Vec2 point) const;
    std::optional<Vec2> FromWorld(Vec3 place) const; // where it is seen; none: behind the camera, or there is none
    void SetWindow(Vec2 pixels); // the tests' way; Frame asks the real one

    // What would get a touch there; none: the joystick or the scene.
    Widget* Under(Vec2 pixels);
    bool IsTyping() const;               // keys are letters just now
    Vec2 MiddleOf(const Widget& widget); // in pixels
    bool CanTouch(const Widget& widget); // a touch on its middle would be its own, or that of something in it
    bool IsNew(const Widget& widget);    // its form has just come up, there or by itself, and takes no touch yet

    GuiSources Sources;
    const gui::Look& Look() const;
    gui::Packages& Packages() { return *m_Packages; }
    void SetSource(std::unique_ptr<gui::PackageSource> source); // before the first form
    gui::Pictures& Pictures() { return *m_Pictures; }
    gui::Glyphs& Glyphs() { return *m_Glyphs; }
    const gui::Painter& Painted() const { return *m_Painter; }
    void Paint(); // lists what Draw shows

private:
    const gui::Props& PropsOf(const gui::Node& node, uint32_t changes);
    std::string FullAddress(std::string_view address);
    std::unique_ptr<Widget> MakeFrom(std::string_view address, Widget* parent);
    void Roll(Widget& list);

    std::unique_ptr<gui::PackageSource> m_Source;
    std::unique_ptr<gui::Packages> m_Packages;
    std::unique_ptr<gui::Glyphs> m_Glyphs;
    std::unique_ptr<gui::Pictures> m_Pictures;
    std::unique_ptr<gui::Painter> m_Painter;
    std::unique_ptr<gui::Canvas> m_Canvas;
    std::unique_ptr<gui::Motions> m_Motions;
    std::unique_ptr<gui::Fingers> m_Fingers;
    std::unique_ptr<Widget> m_Screen;
    std::vector<std::unique_ptr<Widget>> m_Removed;       // until the end of the frame
    std::unordered_map<std::string, std::string> m_Forms; // form to package
    struct Varied;
    std::unique_ptr<Varied> m_Varied;
    Vec2 m_Window{720, 1440};
    Vec2 m_Column; // pixels from the window's upper left corner to the screen's
    float m_Scale = 1;

    friend class Widget;
};

}
