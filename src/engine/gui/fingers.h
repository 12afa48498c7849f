#pragma once
#include "engine/gui/widget.h"
#include "engine/input/input.h"

#include <vector>

namespace engine::gui {

// Turns touches into presses, clicks, scrolling and typing.
class Fingers {
public:
    explicit Fingers(Gui& gui) : m_Gui(gui) {}
    bool Take(const Touch& touch);
    void Frame(float seconds);
    void Leave(Widget& widget); // call before removing `widget`: reports the release of its pressed buttons
    bool IsPressed(const Widget& widget) const;
    void StartScrolling(Widget& list); // updates the list in each frame until it has stopped
    Widget* Under(Vec2 point);
    void UpdateTapPanel(); // records the time when another panel appears at the position of the last tap
    // True if a touch at the time `when` was not meant for the form or button at `point`, because this appeared or
    // changed after the touch or shortly before it, or because the form still ignores touches. `when`: see
    // InputEvent.
    bool IsStaleTap(Vec2 point, double when);
    double TouchTime() const { return m_TouchTime; }
    Widget* Typing() const { return m_Typing.Get(); }

private:
    struct Finger {
        int Id = 0;
        // The widget below the finger, the button that is drawn pressed, and the widget that handles press and
        // release.
        Ref<Widget> Touched, Button, Presser;
        Ref<Widget> Dragged;
        bool HasDragged = false, IsReleased = false;
        bool IsLate = false;  // true: the touch was meant for a former page, so it can scroll but presses no button
        Vec2 From, Last, Now; // positions of the finger in units of Gui::Screen()
        float Speed = 0;
    };
    void Press(const Touch& touch, Vec2 point, Widget& touched, bool isLate);
    void Move(Finger& finger, Vec2 point);
    void Release(Finger& finger);
    void Click(Finger& finger, Vec2 point);
    void ReleaseList(Finger& finger); // lets the list that the finger scrolled slide to a stop
    void KeepScrolling(Widget& list, float seconds);
    void Type();
    void GoBack(); // handles Escape and a phone's "back" button: clicks the topmost widget with the attribute `back`
    static Widget* FindBack(Widget& widget);
    // Calls `search` for each child of `widget`, topmost first, and returns the first widget found; null: not found.
    template <class F>
    static Widget* FromFront(Widget& widget, F search);
    static Widget* Hit(Widget& widget, Vec2 point);
    static Widget* ClickedBy(Widget* touched); // the widget that a click on `touched` acts on; null: nothing happens
    static const Widget* FormOf(const Widget* widget);           // the form that contains the widget
    static const Widget* PanelOf(const Widget* widget);          // the popup panel around the widget, or its form
    static bool HasNewPrice(const Widget* touched, double when); // true: the price on this button has just appeared
    bool IsForFormerButton(Vec2 point, double when); // true: another button has just replaced the one that was tapped
    static bool IsBlocked(const Widget* form);       // true: Widget::BlockTouchFor still blocks touches
    static bool IsOn(const Widget& widget, Vec2 point);

    Gui& m_Gui;
    std::vector<Finger> m_Fingers;
    std::vector<Ref<Widget>> m_Sinking, m_Rolling;
    Ref<Widget> m_Typing;
    double m_TouchTime = 0;
    struct { // the last tap: position, panel, widget and time; Since: time when this panel appeared at the position
        Vec2 Place;
        const Widget *Panel = nullptr, *Clicked = nullptr; // only compared: these widgets may be destroyed
        double When = -10, Since = -10;
    } m_Tap;
};

}
