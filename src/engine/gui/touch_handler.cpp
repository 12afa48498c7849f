/*
 * Follows each finger from press to release and runs the handlers of the widgets it meets.
 * HandleTouch finds the widget below a new touch, checks it against the picture the player had
 * seen, and keeps the finger in m_Fingers until it ends as a scroll or a click. Frame does the
 * work that needs time: it records picture times, which later taps are checked against, animates
 * pressed buttons, slides lists, and reads wheel and keys. Handlers can change pages and start new
 * presses, so widgets are kept as Ref and tested before use, and state is updated before a handler
 * runs.
 */
#include "engine/gui/touch_handler.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/gui/gui.h"
#include "engine/gui/parts.h"
#include "engine/gui/text_block.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine::gui {

namespace {
constexpr float DragFrom = 12;      // interface units; a shorter move of the finger is a click
constexpr float Friction = 3.2f;    // slows down a list that keeps moving after the release
constexpr float SinkTime = 0.06f;   // seconds until a pressed button is fully down
constexpr float SamePlace = 80;     // interface units between two taps of a series, at most
constexpr double SeenAfter = 0.3;   // seconds until players notice a change and can react to it
constexpr double LongestSeries = 1; // seconds; a series ends this long after its last valid tap
// Passed as `since`, this excludes widgets that are out of reach now, because no finite change
// time reaches infinity.
constexpr double Now = std::numeric_limits<double>::infinity();
}

// Walks backwards because the last child is drawn on top. An ordered widget must have m_Parts,
// since its DrawOrder is read without a test.
template <class F>
Widget* TouchHandler::FromFront(Widget& widget, F search)
{
    const auto in = [&](const auto& children) -> Widget* {
        for (auto child = children.rbegin(); child != children.rend(); ++child) {
            if (Widget* found = search(**child)) return found;
        }
        return nullptr;
    };
    return widget.m_IsOrdered ? in(widget.m_Parts->DrawOrder) : in(widget.m_Children);
}

// Depth first: `point` is in the parent's units and is converted once per level, and children are
// asked before the widget itself because they lie in front of it.
Widget* TouchHandler::FindWidgetAt(Widget& widget, Vec2 point, double since)
{
    // A widget that is out of reach but changed at or after `since` is still searched. This finds
    // the button that a player saw just before it went away.
    if (!widget.IsReachable() && widget.m_ChangedAt < since) return nullptr;
    const Vec2 local = widget.ToParent().Inverse().TransformPoint(point);
    const Vec2 size = widget.m_Size;
    const bool isInside = local.X >= 0 && local.Y >= 0 && local.X < size.X && local.Y < size.Y;
    const Node& node = *widget.m_Node;
    // Children can stick out of a widget and still be hit, unless the widget clips them.
    if (node.IsClipped && !isInside) return nullptr;
    if (Widget* found = FromFront(widget, [&](Widget& child) { return FindWidgetAt(child, local, since); }))
        return found;
    const Touching how = widget.m_Props->Touch;
    if (!isInside || how == Touching::Pass) return nullptr;
    // The hole is an ellipse that lets touches through. For a hole of 100 by 60, half is (50, 30);
    // an offset of (30, 15) gives (0.6, 0.5), and 0.36 + 0.25 = 0.61 is below 1, so the touch
    // passes. The minimum of 0.01 avoids a division by zero for an empty hole.
    if (const Widget* hole = widget.Hole()) {
        const Vec2 half = Vec2{hole->Width(), hole->Height()} * 0.5f;
        const Vec2 offset = hole->PointIn(widget, half) - local;
        const Vec2 part{offset.X / std::max(half.X, 0.01f), offset.Y / std::max(half.Y, 0.01f)};
        if (Dot(part, part) < 1) return nullptr;
    }
    // Anything else, such as a box without a fill, returns null, so the caller goes on to the
    // widgets behind it.
    const bool takes = how == Touching::Block || node.Kind == Kind::Button || node.Kind == Kind::List ||
                       node.Kind == Kind::Input || node.ScrollableAxis != Axis::None ||
                       (node.Kind == Kind::Box && widget.m_Props->Skin.IsFilled()) ||
                       (widget.m_Parts && widget.m_Parts->TakesTouches());
    return takes ? &widget : nullptr;
}

// Tests the plain rectangle only: clipping, holes and widgets in front are ignored.
bool TouchHandler::ContainsPoint(const Widget& widget, Vec2 point)
{
    const Vec2 local = widget.ToScreen().Inverse().TransformPoint(point), size = widget.m_Size;
    return local.X >= 0 && local.Y >= 0 && local.X < size.X && local.Y < size.Y;
}

Widget* TouchHandler::WidgetAt(Vec2 point)
{
    m_Gui.Root().UpdateLayout();
    return FindWidgetAt(m_Gui.Root(), point, Now);
}

// Returns the widget that a click on `touched` acts on. A button without a handler passes the click to its parents.
Widget* TouchHandler::ClickedBy(Widget* touched)
{
    // Check buttons and buttons that select a page act without a handler. Whether the widget is
    // enabled is not tested here; Click does that.
    const auto acts = [](const Widget& widget) {
        const Node& node = *widget.m_Node;
        return (widget.m_Parts && widget.m_Parts->Click) ||
               (node.Kind == Kind::Button && (node.IsCheck || node.PageToSelect));
    };
    while (touched && !acts(*touched)) touched = touched->m_Parent;
    return touched;
}

// Climbs until the parent is the root, so the result is a direct child of the root. The root
// itself and null are returned as they are.
const Widget* TouchHandler::FormOf(const Widget* widget)
{
    while (widget && widget->m_Parent && widget->m_Parent->m_Parent) widget = widget->m_Parent;
    return widget;
}

double TouchHandler::SeenPictureTime(double when) const
{
    // Takes the last picture that is at least 0.3 seconds old. With pictures at 10.0, 10.1 and
    // 10.2 and a tap at 10.45, the limit is about 10.15, so the result is 10.1. If no picture is
    // that old, the limit itself is returned. The search needs m_Pictures in ascending order.
    const double latest = when - SeenAfter + double(Clock::TimeTolerance);
    const auto next = std::upper_bound(m_Pictures.begin(), m_Pictures.end(), latest);
    return next == m_Pictures.begin() ? latest : *(next - 1);
}

TouchHandler::Tap TouchHandler::TapAt(Vec2 point, double when)
{
    // Each tap must follow the one before within 0.3 seconds, but the distance is measured from
    // the first tap, whose position is passed on. After a valid tap at 5.0, a tap at 5.2 keeps the
    // target and is checked for changes since 5.0, so a button that changed in between is not hit
    // by accident.
    const bool isSeries = when < m_Tap.When + SeenAfter && when < m_Tap.PictureTime + LongestSeries &&
                          Length(point - m_Tap.Position) < SamePlace;
    if (isSeries) return {m_Tap.Position, m_Tap.Target, m_Tap.PictureTime, when};
    const double seen = SeenPictureTime(when);
    return {point, ClickedBy(FindWidgetAt(m_Gui.Root(), point, seen)), seen, when};
}

bool TouchHandler::IsUnchangedSince(const Widget& widget, double when)
{
    return widget.m_ChangedAt < when && (!widget.m_Parent || IsUnchangedSince(*widget.m_Parent, when));
}

// Two nulls also match: a tap where nothing can be clicked is valid, so it can still reach a press
// handler or focus an input.
bool TouchHandler::IsTapValid(const Tap& tap, Widget* touched)
{
    const Widget* clicked = ClickedBy(touched);
    return clicked == tap.Target.Get() && (!clicked || IsUnchangedSince(*clicked, tap.PictureTime));
}

// Returns true if the interface uses the touch; false leaves it to others, such as the joystick.
bool TouchHandler::HandleTouch(const Touch& touch)
{
    const Vec2 point = m_Gui.FromPixels(touch.Position);
    if (touch.Phase == Touch::State::Began) {
        // WidgetAt comes first because it also updates the layout that TapAt searches.
        Widget* touched = WidgetAt(point);
        m_Tap = TapAt(point, touch.Time);
        // In wide windows, open pages also cover the space beside the interface. They keep touches there from the
        // joystick, but ignore them.
        const bool isBeside = point.X < 0 || point.X >= m_Gui.Root().Width();
        const bool isScrollOnly = isBeside || !IsTapValid(m_Tap, touched);
        // A valid tap extends its series: the next tap is checked for changes since this touch,
        // not since the older picture. An invalid tap leaves the time as it is, so the series runs
        // out.
        if (!isScrollOnly) m_Tap.PictureTime = touch.Time;
        if (Widget* typing = m_FocusedInput.Get(); typing && typing != touched) m_FocusedInput = nullptr;
        if (touched) Press(touch, point, *touched, isScrollOnly);
        return touched != nullptr;
    }
    const auto mine =
        std::find_if(m_Fingers.begin(), m_Fingers.end(), [&](const Finger& finger) { return finger.Id == touch.Id; });
    if (mine == m_Fingers.end()) return false;
    // A finger that drags a list keeps it even if the widget first touched is hidden meanwhile.
    const bool isPageOpen = mine->Dragged || (mine->Touched && mine->Touched->IsShown());
    if (!isPageOpen) { // false: the joystick can use this finger now
        Finger finger = std::move(*mine);
        m_Fingers.erase(mine);
        Release(finger);
        return false;
    }
    if (touch.Phase != Touch::State::Ended) {
        Move(*mine, point);
        return true;
    }
    Finger finger = std::move(*mine); // moved out, because a handler may start a new press
    m_Fingers.erase(mine);
    // a Move by 0 would slow down the scrolling list
    if (!touch.IsCancelled && point != finger.Position) Move(finger, point);
    ReleaseList(finger);
    Release(finger);
    // A cancelled touch still lets go of its list and its presser, but it never clicks. The same
    // holds for a drag and for a tap that was not valid.
    if (!touch.IsCancelled && !finger.HasDragged && !finger.IsScrollOnly) Click(finger, point);
    return true;
}

void TouchHandler::Press(const Touch& touch, Vec2 point, Widget& touched, bool isScrollOnly)
{
    // Keeps one entry per id, since HandleTouch uses the first match.
    std::erase_if(m_Fingers, [&](const Finger& finger) { return finger.Id == touch.Id; });
    Finger finger;
    finger.Id = touch.Id;
    finger.Touched = &touched;
    finger.Start = finger.Last = finger.Position = point;
    finger.IsScrollOnly = isScrollOnly;
    // Finds the nearest button and the nearest widget with press handlers. Once a button is found,
    // only that button can still become the presser: for an icon in a button in a list, this can
    // be the icon or the button, but not the list.
    for (Widget* widget = &touched; widget; widget = widget->m_Parent) {
        Parts* parts = widget->m_Parts.get();
        if (!finger.Button && widget->m_Node->Kind == Kind::Button) finger.Button = widget;
        const bool isMine = !finger.Button || finger.Button == widget; // a button's parents do not handle its press
        if (!finger.Presser && isMine && parts && (parts->Press || parts->Release)) finger.Presser = widget;
        if (parts && parts->Scroll && parts->Scroll->IsMoving) { // a touch stops a moving list
            finger.Dragged = widget;
            // Above 60 units per second the touch only stops the list. A slower list, or one that
            // glides to a target and so has speed 0, can still be clicked.
            finger.HasDragged = std::abs(parts->Scroll->Speed) > 60;
            parts->Scroll->Speed = 0;
            parts->Scroll->Target.reset();
            parts->Scroll->IsHeld = true;
        }
    }
    if (finger.IsScrollOnly) finger.Button = finger.Presser = nullptr;
    if (finger.Button && !finger.Button->m_IsEnabled) finger.Presser = nullptr;
    if (finger.Button) m_PressedButtons.push_back(finger.Button);
    // The handler runs last, when the finger is already stored, because it may change m_Fingers.
    // The copy is needed because `finger` has been moved away.
    const Ref<Widget> presser = finger.Presser;
    m_Fingers.push_back(std::move(finger));
    if (presser) CallHandler("a press", presser->m_Parts->Press);
}

void TouchHandler::Move(Finger& finger, Vec2 point)
{
    finger.Position = point;
    const Vec2 offset = point - finger.Start;
    if (!finger.Dragged && !finger.HasDragged) {
        for (Widget* widget = finger.Touched.Get(); widget; widget = widget->m_Parent) {
            if (!widget->m_Parts || !widget->m_Parts->Scroll || widget->ScrollRange() <= 0) continue;
            const int axis = widget->m_Node->ScrollAxisIndex();
            const float along = std::abs(AlongAxis(axis, offset)), beside = std::abs(AlongAxis(1 - axis, offset));
            // The innermost list that fits the direction wins. An offset of (5, 14) starts a
            // vertical list; (20, 14) does not, so a horizontal list further out gets its chance.
            if (along < DragFrom || along < beside) continue;
            finger.Dragged = widget;
            finger.HasDragged = true;
            // Scrolling counts from here, so the list does not jump by the distance that was
            // needed to start the drag.
            finger.Last = point;
            widget->m_Parts->Scroll->IsHeld = true;
            break;
        }
        return;
    }
    Widget* list = finger.Dragged.Get();
    if (!list) return;
    // A finger that stopped a moving list has Dragged set from the start, but it can still click
    // until it has moved 12 units.
    if (Length(offset) >= DragFrom) finger.HasDragged = true;
    const float by = AlongAxis(list->m_Node->ScrollAxisIndex(), finger.Last - point);
    finger.Last = point;
    ScrollPart& scroll = *list->m_Parts->Scroll;
    // Beyond its ends the list follows with 35% of the movement. With a range of 500 and a
    // position of 495, a move of 20 would reach 515, so only 7 are added and the position is 502.
    const bool isBeyond = scroll.Position + by < 0 || scroll.Position + by > scroll.Range;
    scroll.Position += isBeyond ? by * 0.35f : by;
    // The lower limit keeps a very short frame from producing a huge speed. The blend then evens
    // out jitter: from speed 0, a move of 10 in 1/60 second is 600 per second and gives 360.
    const float elapsed = std::max(The<Clock>().WallElapsed(), 1 / 240.f);
    finger.Speed = Lerp(finger.Speed, by / elapsed, 0.6f);
    if (by != 0) CallHandler("a list's scrolling", list->m_Parts->Scrolled);
}

void TouchHandler::ReleaseList(Finger& finger)
{
    Widget* list = finger.Dragged.Get();
    if (!list) return;
    ScrollPart& scroll = *list->m_Parts->Scroll;
    scroll.IsHeld = false;
    scroll.Speed = std::clamp(finger.Speed, -6000.f, 6000.f);
    // A list at 100 with speed 960 is expected to rest at 100 + 960 / 3.2 * 0.6 = 280; with cells
    // at 0, 150 and 300 it goes to 300.
    if (list->m_Node->IsSnapping) {
        // Stop at the cell whose start is closest to the position where the list would come to rest.
        const float rest = scroll.Position + scroll.Speed / Friction * 0.6f;
        float nearest = 0;
        for (int i = 0; i < list->CellCount(); ++i) {
            const Widget& cell = list->Cell(i);
            const float at = AlongAxis(list->m_Node->ScrollAxisIndex(), cell.m_Position);
            if (std::abs(at - rest) < std::abs(nearest - rest)) nearest = at;
        }
        // The last cells can start beyond the scroll range, where the list cannot stop.
        scroll.Target = std::clamp(nearest, 0.f, scroll.Range);
    }
    // Needed even at speed 0: KeepScrolling brings a list back that was released beyond its end.
    StartScrolling(*list);
}

void TouchHandler::Release(Finger& finger)
{
    // The flag is set before the handler runs, so a release is reported once, even if the handler
    // hides or removes the widget and Release is reached again.
    if (std::exchange(finger.IsReleased, true)) return;
    if (Widget* presser = finger.Presser.Get()) CallHandler("a release", presser->m_Parts->Release);
}

void TouchHandler::Click(Finger& finger, Vec2 point)
{
    Widget* touched = finger.Touched.Get();
    // The release handler ran just before and may have hidden or removed the widget.
    if (!touched || !touched->IsShown()) return;
    Widget* clicked = ClickedBy(touched);
    Widget* where = clicked ? clicked : touched;

    // The finger may be lifted anywhere on the clicked widget, not just on the child it touched
    // first. Outside the rectangle, a descendant that sticks out still counts.
    const Widget* under = ContainsPoint(*where, point) ? where : WidgetAt(point);
    if (!under || !under->IsWithin(*where)) return;
    if (touched->m_Node->Kind == Kind::Input) m_FocusedInput = touched;
    for (const Widget* widget = touched; widget; widget = widget->m_Parent) {
        if (!widget->m_IsEnabled) return;
    }

    // Collected before any handler runs, as shared pointers, because handlers may remove the
    // widgets or change their watcher lists.
    std::vector<std::shared_ptr<ClickWatcher>> watchers;
    for (Widget* widget = touched; widget; widget = widget->m_Parent) {
        if (!widget->m_Parts) continue;
        std::erase_if(widget->m_Parts->ClickWatchers, [](const auto& watcher) { return watcher->IsOver; });
        const auto& mine = widget->m_Parts->ClickWatchers;
        watchers.insert(watchers.end(), mine.begin(), mine.end());
    }
    if (clicked && clicked->m_Node->Kind == Kind::Button) {
        const Node& node = *clicked->m_Node;
        int set = 0;
        if (node.IsCheck) {
            clicked->m_IsSelected = !clicked->m_IsSelected;
            clicked->IgnoreDoubleTap();
        }
        // FindPageSetOwner also fills `set`. Only the first number of the condition is used;
        // without numbers, page 0 is chosen.
        if (Widget* pages =
                node.PageToSelect ? clicked->FindPageSetOwner(node.PageToSelect->PageSetName, set) : nullptr)
            pages->SetPage(set, node.PageToSelect->Numbers.empty() ? 0 : node.PageToSelect->Numbers.front());
    }
    // Runs after the selection and the page have changed, so the handler sees the new state.
    if (clicked && clicked->m_Parts) CallHandler(clicked->Path(), clicked->m_Parts->Click);
    for (const auto& watcher : watchers) {
        // Tested again because a handler that ran before may have ended this watcher.
        if (!watcher->IsOver) TryCall("a click's watcher", watcher->Handler);
    }
}

void TouchHandler::ReleaseButtonsIn(Widget& widget)
{
    // Loops by index because a release handler may add fingers, which would invalidate iterators.
    for (size_t i = 0; i < m_Fingers.size(); ++i) {
        const Widget* presser = m_Fingers[i].Presser.Get();
        if (presser && presser->IsWithin(widget)) Release(m_Fingers[i]);
    }
}

void TouchHandler::StartScrolling(Widget& list)
{
    list.m_Parts->Scroll->IsMoving = true;
    // A list entered twice would be moved twice per frame.
    if (!Contains(m_ScrollingLists, &list)) m_ScrollingLists.push_back(&list);
}

void TouchHandler::KeepScrolling(Widget& list, float seconds)
{
    ScrollPart& scroll = *list.m_Parts->Scroll;
    // While a finger holds the list, only Move changes its position.
    if (scroll.IsHeld) return;
    const float before = scroll.Position;
    const float edge = std::clamp(scroll.Position, 0.f, scroll.Range);
    if (scroll.Target || edge != scroll.Position) { // move to the target, or back to the end of the list
        const float target = scroll.Target.value_or(edge);
        scroll.Speed = 0;
        // Covers a share of the remaining way that depends on the time passed, not on the frame
        // rate: at 1/60 second about 21%, so 21 of 100 units. This alone would never arrive, so
        // the last half unit is skipped.
        scroll.Position += (target - scroll.Position) * (1 - std::exp(-14 * seconds));
        if (std::abs(target - scroll.Position) < 0.5f) {
            scroll.Position = target;
            scroll.Target.reset();
            scroll.IsMoving = false;
        }
    } else {
        scroll.Position += scroll.Speed * seconds;
        scroll.Speed *= std::exp(-Friction * seconds);
        // A list that has slid past an end keeps moving; in the next frame the branch above pulls
        // it back.
        if (std::abs(scroll.Speed) < 12 && scroll.Position >= 0 && scroll.Position <= scroll.Range) {
            scroll.Speed = 0;
            scroll.IsMoving = false;
        }
    }
    if (scroll.Position != before) CallHandler("a list's scrolling", list.m_Parts->Scrolled);
}

void TouchHandler::HandleTyping()
{
    Widget* input = m_FocusedInput.Get();
    if (!input) return;
    if (!input->IsShown()) {
        m_FocusedInput = nullptr;
        return;
    }
    const auto& keys = The<Input>();
    std::string text = input->Text();
    // Removes a whole UTF-8 character: first its continuation bytes, then its first byte. For "é",
    // stored as C3 A9, the loop removes A9 and the line after it C3.
    if (keys.WasKeyPressed(KeyCode::Backspace)) {
        while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();
        if (!text.empty()) text.pop_back();
    }
    const int max = input->m_Node->MaxLetters;
    int count = 0;
    for (size_t at = 0; at < text.size(); ++count) Utf8Next(text, at);
    const std::string& typed = keys.Typed();
    // Stops at the limit but keeps what fits: with a limit of 10 and 8 letters present, 2 of 5
    // typed letters are added. A limit of 0 or less means no limit.
    for (size_t at = 0; at < typed.size() && (max <= 0 || count < max); ++count) {
        const size_t from = at;
        Utf8Next(typed, at);
        text.append(typed, from, at - from);
    }
    if (keys.WasKeyPressed(KeyCode::Enter) || keys.WasKeyPressed(KeyCode::Escape)) m_FocusedInput = nullptr;
    if (text != input->Text()) input->SetText(text);
}

Widget* TouchHandler::FindBack(Widget& widget, double since)
{
    if (!widget.IsReachable() && widget.m_ChangedAt < since) return nullptr;
    if (Widget* found = FromFront(widget, [since](Widget& child) { return FindBack(child, since); })) return found;
    // A back widget counts only if it or a parent reacts to a click; otherwise the search goes on
    // behind it.
    return widget.m_Node->LeadsBack && ClickedBy(&widget) ? &widget : nullptr;
}

void TouchHandler::GoBack()
{
    Widget* back = FindBack(m_Gui.Root(), Now);
    const double seen = SeenPictureTime(The<Clock>().WallTime());
    // Like a tap, the key is meant for the page that the player has seen.
    if (!back || back != FindBack(m_Gui.Root(), seen) || !IsUnchangedSince(*back, seen)) return;
    const Vec2 middle = back->PointIn(m_Gui.Root(), {back->Width() / 2, back->Height() / 2});
    if (FormOf(WidgetAt(middle)) != FormOf(back)) return; // another form covers the button, so do not click it
    // This temporary finger is not in m_Fingers. Click needs just its touched widget, so no press
    // or release is reported.
    Finger finger;
    finger.Touched = back;
    Click(finger, middle);
}

void TouchHandler::Frame(float seconds)
{
    constexpr double Longest = 2; // seconds; earlier pictures do not matter for any tap
    const double now = The<Clock>().WallTime();
    // The front entry may be older than the limit, as long as the second is not: it was still on
    // the screen until the second appeared.
    m_Pictures.push_back(now);
    while (m_Pictures.size() > 1 && m_Pictures[1] < now - Longest) m_Pictures.pop_front();
    // While an input has the focus, Escape only ends the typing. HandleTyping runs last, so the
    // same key press cannot also go back.
    if (!FocusedInput() && The<Input>().WasKeyPressed(KeyCode::Escape)) GoBack();
    for (size_t i = 0; i < m_Fingers.size(); ++i) {
        const Widget* presser = m_Fingers[i].Presser.Get();
        if (presser && !presser->IsShown()) Release(m_Fingers[i]); // the widget was hidden while pressed
    }
    for (const Ref<Widget>& ref : m_PressedButtons) {
        Widget* button = ref.Get();
        if (!button) continue;
        // A finger that slides off the button lets it rise, and sliding back presses it again,
        // unless a drag has begun.
        const bool isDown = std::any_of(m_Fingers.begin(), m_Fingers.end(), [&](const Finger& finger) {
            return finger.Button == button && !finger.HasDragged && ContainsPoint(*button, finger.Position);
        });
        button->m_Press = MoveTowards(button->m_Press, isDown && button->m_IsEnabled ? 1.f : 0.f, seconds / SinkTime);
    }
    // A button stays listed until it is fully up and no finger belongs to it, so that it can sink
    // again or finish rising.
    std::erase_if(m_PressedButtons, [&](const Ref<Widget>& button) {
        return !button ||
               (button->m_Press <= 0 && std::none_of(m_Fingers.begin(), m_Fingers.end(),
                                                     [&](const auto& finger) { return finger.Button == button; }));
    });
    // By index, because a scroll handler may start another list and so extend the vector. Stopped
    // lists are removed after the loop.
    for (size_t i = 0; i < m_ScrollingLists.size(); ++i) {
        if (Widget* list = m_ScrollingLists[i].Get()) KeepScrolling(*list, seconds);
    }
    std::erase_if(m_ScrollingLists,
                  [](const Ref<Widget>& list) { return !list || !list->m_Parts->Scroll->IsMoving; });

    const auto& input = The<Input>();
    if (input.Wheel().Y != 0) {
        const Vec2 point = m_Gui.FromPixels(input.PointerPosition());
        for (Widget* widget = WidgetAt(point); widget; widget = widget->m_Parent) {
            if (!widget->m_Parts || !widget->m_Parts->Scroll || widget->ScrollRange() <= 0) continue;
            ScrollPart& scroll = *widget->m_Parts->Scroll;
            // Adds to a target that is still pending, so quick wheel steps add up: from 0, two
            // steps of -1 lead to 110 and then 220, within the range.
            scroll.Target =
                std::clamp(scroll.Target.value_or(scroll.Position) - input.Wheel().Y * 110, 0.f, scroll.Range);
            StartScrolling(*widget);
            break;
        }
    }
    HandleTyping();
}

}
