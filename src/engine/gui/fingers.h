#pragma once
#include "engine/gui/widget.h"
#include "engine/input/input.h"

#include <vector>

namespace engine::gui {

// Who is pressed, clicked, dragged and typed into.
class Fingers {
public:
    explicit Fingers(Gui& gui) : m_Gui(gui) {}
    bool Take(const Touch& touch);
    void Frame(float seconds);
    void Leave(Widget& widget); // it and all in it go: their releases come now
    bool IsPressed(const Widget& widget) const;
    void StartScrolling(Widget& list); // keeps it moving until it rests
    Widget* Under(Vec2 point);
    void Watch(); // which form lies under the last tap
    // True if a touch of this time was not meant for the form at `point`, because it appeared later or only just
    // before, under the last tap or by itself. `when`: see InputEvent.
    bool IsStaleTap(Vec2 point, double when);
    double TouchTime() const { return m_TouchTime; }
    Widget* Typing() const { return m_Typing.Get(); }

private:
    struct Finger {
        int Id = 0;
        Ref<Widget> Touched, Button, Presser; // under it; gives way; told of press and release
        Ref<Widget> Dragged;
        bool HasDragged = false, IsReleased = false;
        bool IsLate = false;  // for another page: it may drag, and nothing else
        Vec2 From, Last, Now; // points of the screen
        float Speed = 0;
    };
    void Press(const Touch& touch, Vec2 point, Widget& touched, bool isLate);
    void Move(Finger& finger, Vec2 point);
    void Release(Finger& finger);
    void Click(Finger& finger, Vec2 point);
    void Let(Finger& finger); // the list that it dragged
    void KeepScrolling(Widget& list, float seconds);
    void Type();
    void GoBack(); // Escape, and a phone's "back": as if the uppermost thing that leads back had been touched
    static Widget* FindBack(Widget& widget);
    template <class F>
    static Widget* FromFront(Widget& widget, F search); // the first that it finds in a child
    static Widget* Hit(Widget& widget, Vec2 point);
    static Widget* ClickedBy(Widget* touched); // the widget that a click on `touched` acts on; null: nothing happens
    static const Widget* FormOf(const Widget* widget);  // the root that it lies in
    static const Widget* PanelOf(const Widget* widget); // its form, or the part of it that a touch beside it closes
    static bool HasNewPrice(const Widget* touched, double when); // the touch began before the player could read it
    static bool IsBlocked(const Widget* form);                   // see Widget::BlockTouchFor
    static bool IsOn(const Widget& widget, Vec2 point);

    Gui& m_Gui;
    std::vector<Finger> m_Fingers;
    std::vector<Ref<Widget>> m_Sinking, m_Rolling;
    Ref<Widget> m_Typing;
    double m_TouchTime = 0;
    struct { // where a finger went down last, on what, and since when this panel has lain there
        Vec2 Place;
        const Widget *Panel = nullptr, *Clicked = nullptr; // only compared
        double When = -10, Since = -10;
    } m_Tap;
};

}
