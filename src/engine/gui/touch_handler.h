#pragma once
#include "engine/gui/widget.h"
#include "engine/input/input.h"

#include <deque>
#include <vector>

namespace engine::gui {

// Turns touches into presses, clicks, scrolling and typing.
class TouchHandler {
public:
    explicit TouchHandler(Gui& gui) : m_Gui(gui) {}
    bool HandleTouch(const Touch& touch);
    void Frame(float seconds);
    // call before removing `widget`: reports the release of its pressed buttons
    void ReleaseButtonsIn(Widget& widget);
    void StartScrolling(Widget& list); // updates the list in each frame until it has stopped
    Widget* WidgetAt(Vec2 point);
    // Returns whether a tap is valid: the player reacts to a picture of 0.3 seconds ago, so the button under the
    // finger must be the same as then and must do the same. `when`: see InputEvent.
    bool IsTapValid(Vec2 point, double when) { return IsTapValid(TapAt(point, when), WidgetAt(point)); }
    Widget* FocusedInput() const { return m_FocusedInput.Get(); }

private:
    struct Finger {
        int Id = 0;
        // The widget below the finger, the button that is drawn pressed, and the widget that handles press and
        // release.
        Ref<Widget> Touched, Button, Presser;
        Ref<Widget> Dragged;
        bool HasDragged = false, IsReleased = false;
        bool IsScrollOnly = false;  // true: the tap is not valid, so the touch can scroll but presses no button
        Vec2 Start, Last, Position; // positions of the finger in units of Gui::Root()
        float Speed = 0;
    };
    struct Tap {
        Vec2 Position;
        Ref<Widget> Target;       // the button that the player saw
        double PictureTime = -10; // time of the picture in which the player saw it
        double When = -10;
    };
    // A player who taps at `when` reacts to an earlier picture. Returns the time at which it appeared.
    double SeenPictureTime(double when) const;
    // A series of quick taps at one position is meant for the button of its first tap, for a second at most.
    Tap TapAt(Vec2 point, double when);
    static bool IsTapValid(const Tap& tap, Widget* touched);
    void Press(const Touch& touch, Vec2 point, Widget& touched, bool isScrollOnly);
    void Move(Finger& finger, Vec2 point);
    void Release(Finger& finger);
    void Click(Finger& finger, Vec2 point);
    void ReleaseList(Finger& finger); // lets the list that the finger scrolled slide to a stop
    void KeepScrolling(Widget& list, float seconds);
    void HandleTyping();
    void GoBack(); // handles Escape and a phone's "back" button: clicks the topmost widget with the attribute `back`
    static Widget* FindBack(Widget& widget, double since); // finds the front back button; `since`: see below
    // Calls `search` for each child of `widget`, topmost first, and returns the first widget found; null: not found.
    template <class F>
    static Widget* FromFront(Widget& widget, F search);
    // Returns the front widget at `point` that touches can reach, or could reach at any time after `since`.
    static Widget* FindWidgetAt(Widget& widget, Vec2 point, double since);
    // False: the widget, or one around it, has appeared or got another meaning at or after this time.
    static bool IsUnchangedSince(const Widget& widget, double when);
    static Widget* ClickedBy(Widget* touched); // the widget that a click on `touched` acts on; null: nothing happens
    static const Widget* FormOf(const Widget* widget); // the form that contains the widget
    static bool ContainsPoint(const Widget& widget, Vec2 point);

    Gui& m_Gui;
    std::vector<Finger> m_Fingers;
    std::vector<Ref<Widget>> m_PressedButtons, m_ScrollingLists;
    Ref<Widget> m_FocusedInput;
    Tap m_Tap; // the last tap
    // Times at which the last pictures appeared: each frame begins when the picture of the frame before appears.
    std::deque<double> m_Pictures;
};

}
