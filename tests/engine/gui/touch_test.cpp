/*
 * Sends touches, keys and typed text to small forms and checks which handlers run. The handlers
 * mostly append words to the shared string Calls, so a comparison covers both which events came
 * and in what order. Many tests depend on time: a tap or Escape counts only when the target has
 * been visible long enough for the player to have seen it, so calls to Advance between the steps
 * are part of what is tested. The list tests at the end use no touches; they cover how cells are
 * reused, reset and refilled.
 */
#include "engine/input/input.h"
#include "tests/engine/gui/forms.h"

using namespace engine;

namespace {

struct TouchTest : FormsTest {
    std::string Calls;
    // Writes ↓ for a press, ↑ for a release and ! for a click after the name, so a complete tap on
    // "a" reads "a↓a↑a! ", with the release before the click.
    void Listen(Widget& widget, const std::string& name)
    {
        widget.OnPress([this, name] { Calls += name + "↓"; });
        widget.OnRelease([this, name] { Calls += name + "↑"; });
        widget.OnClick([this, name] { Calls += name + "! "; });
    }
};

// A press is followed by a release however the touch ends: outside, over another widget, or with
// the button hidden or removed. A click needs the finger to lift over the button it pressed.
TEST_F(TouchTest, EveryPressIsReleasedButOnlyTapsClick)
{
    Widget* form = nullptr;
    // The cases capture these variables by reference. Each round of the loop assigns form, a and b
    // again before it calls Act, so the cases work on the form just shown.
    Vec2 a, b, beside{700, 1400}, corner{9, 9}, wide{1440, 1440};
    struct Case {
        const char* Name;
        std::function<void()> Act;
        const char* Events;
    };
    const Case cases[] = {
        {"a tap", [&] { Down(a), Up(a); }, "a↓a↑a! "},
        {"released outside", [&] { Down(a), Move(beside), Up(beside); }, "a↓a↑"},
        {"out and back", [&] { Down(a), Move(beside), Move(a), Up(a); }, "a↓a↑a! "},
        {"released on another button", [&] { Down(a), Move(b), Up(b); }, "a↓a↑"},
        {"two fingers", [&] { Down(a, 0), Down(b, 1), Up(a, 0), Up(b, 1); }, "a↓b↓a↑a! b↑b! "},
        {"hidden under the finger", [&] { Down(a), form->At("a").SetVisible(false), Advance(), Up(a); }, "a↓a↑"},
        {"form hidden under the finger", [&] { Down(a), form->SetVisible(false), Up(a); }, "a↓a↑"},
        {"removed under the finger", [&] { Down(a), form->At("a").Remove(), Advance(), Up(a); }, "a↓a↑"},
        {"the window loses its focus", [&] { Down(a), Touch(Touch::State::Ended, a, 0, true); }, "a↓a↑"},
        {"disabled", [&] { form->At("a").SetEnabled(false), Down(a), Up(a); }, ""},
        {"not touchable", [&] { form->At("a").SetTouchable(false), Advance(0.3f), Down(a), Up(a); }, "bg! "},
        {"on a widget inside a button", [&] { Tap(form->At("b.badge")); }, "b↓b↑b! "},
        {"on the background", [&] { Down(beside), Up(beside); }, "bg! "},
        {"on a button without handlers", [&] { Tap(form->At("bg.back")); }, "bg! "},
        {"beside the form in a wide window", [&] { The<Gui>().SetWindow(wide), TapAt(corner); }, ""},
    };
    // The last case makes the window wide, and no line of this test sets it back. A case added
    // after it would have to choose its own window.
    for (const Case& testCase : cases) {
        form = &Show(
            R"(<form name="F"><box name="bg" skin="plate" bleed="yes"><button name="back" x="100" y="900" w="150" h="80"/></box>
            <button name="a" x="100" y="100" w="100" h="80"><text text="A"/></button>
            <button name="b" x="300" y="100" w="100" h="80"><box name="badge" skin="plate" x="-20" y="-20" w="30" h="30"/></button>
            </form>)");
        Listen(form->At("a"), "a");
        Listen(form->At("b"), "b");
        form->At("bg").OnClick([this] { Calls += "bg! "; });
        a = Middle(form->At("a"));
        b = Middle(form->At("b"));
        Advance(0.4f); // wait: quick taps at the same position as on the previous page are ignored
        // Cleared after the wait, so that Calls holds just what this case causes.
        Calls.clear();
        testCase.Act();
        EXPECT_EQ(Calls, testCase.Events) << testCase.Name;
        form->Remove();
    }
}

// "Go out" opens a page that has "Fight" at the same position.
TEST_F(TouchTest, TapsAreNotForAPageThatHasJustAppeared)
{
    // "out" and "fight" have the same rectangle, with the middle at (250, 950), so a second tap at
    // the same place would hit "fight" as soon as the upper page is visible. "back" lies elsewhere
    // and shows that the wait applies to the whole page and not just to the place that was tapped.
    Show(
        R"(<form name="F"/><item name="Below" h="1440" skin="plate"><button name="out" x="100" y="900" w="300" h="100"/></item>
        <item name="Above" h="1440" skin="plate"><button name="fight" x="100" y="900" w="300" h="100"/>
        <button name="back" x="500" y="900" w="100" h="100"/></item>)");
    auto& gui = The<Gui>();
    Widget &below = gui.Make("Test/Below"), &above = gui.Make("Test/Above");
    below.SetVisible(true);
    below.At("out").OnClick([&] {
        Calls += "out ";
        above.SetVisible(true);
    });
    above.At("fight").OnClick([&] { Calls += "fight "; });
    above.At("back").OnClick([&] {
        Calls += "back ";
        above.SetVisible(false);
    });
    // Returns what any handler wrote, not just that of the given button. A tap at the middle of a
    // covered button would therefore show up as a call of the button above it.
    const auto hears = [&](const Widget& button) {
        Calls.clear();
        TapAt(Middle(button));
        return Calls;
    };
    EXPECT_EQ(hears(below.At("out")), "") << "the page has just appeared";
    Advance(0.3f);
    EXPECT_EQ(hears(below.At("out")), "out ");
    EXPECT_EQ(hears(above.At("fight")), "") << "the second tap was meant for the page below";
    EXPECT_EQ(hears(above.At("back")), "") << "the player has not seen this button yet";
    Advance(0.3f);
    EXPECT_EQ(hears(above.At("fight")), "fight ");
    EXPECT_EQ(hears(above.At("fight")), "fight ") << "quick taps count on a button that stays";
    EXPECT_EQ(hears(above.At("back")), "back ");
    // The lower page was visible all the time, but its button was covered. Being uncovered starts
    // the same wait as appearing does.
    EXPECT_EQ(hears(below.At("out")), "") << "the player has not seen that the page above is gone";
    Advance(0.3f);
    EXPECT_EQ(hears(below.At("out")), "out ");
}

// Each line is a button that changes when it is pressed. Until the player has paused for 0.3 seconds, or has tapped
// for a second, all taps are meant for what the button did at first.
TEST_F(TouchTest, SeriesOfTapsIsMeantForItsFirstButton)
{
    Widget& form = Show(R"(<form name="F" pages="page"><button name="skill" show="page:0" y="100" w="300" h="100"/>
        <button name="chips" show="page:1" x="20" y="110" w="300" h="100"/>
        <button name="chip" y="300" w="300" h="100"/><button name="next" y="500" w="300" h="100"/>
        <list name="row" y="700" h="100" flow="x"><item kind="button" w="300" h="100"/></list>
        <button name="open" y="900" w="300" h="100"/>
        <box name="panel" touch="block"><box name="bg" skin="plate" back="yes"/><box y="300" h="300" skin="plate"/></box>
        </form>)");
    Widget &chip = form.At("chip"), &row = form.At("row"), &panel = form.At("panel");
    // One character for each click, so the length of Calls is the number of clicks.
    const auto count = [this] { Calls += "!"; };
    // The middle of "skill" is (150, 150), which "chips" also covers once the page changes. The
    // slightly different position makes it another button under the same finger.
    form.At("skill").OnClick([&] {
        form.SetPage(1);
        count();
    });
    form.At("chips").OnClick(count);
    chip.OnClick([&] {
        // The button stays where it is and looks unchanged to the interface, so the handler itself
        // has to say that further taps of the series are not meant for its new meaning.
        chip.IgnoreDoubleTap(); // first "put in", then "take out"
        count();
    });
    form.At("next").OnClick(count);
    // Removing a cell moves the next one under the finger. Three cells are just enough, because
    // each of the three expectations in the loop below removes one.
    row.SetCells(3, [&](int, Widget& cell) {
        cell.OnClick([&] {
            cell.Remove();
            count();
        });
    });
    panel.SetVisible(false);
    // The middle of "open" is (150, 950), outside the panel's plate at 300 to 600, so the next
    // accepted tap there hits "bg" and closes the panel. The three accepted taps open, close and
    // open it again.
    form.At("open").OnClick([&] {
        panel.SetVisible(true);
        count();
    });
    panel.At("bg").OnClick([&] {
        panel.SetVisible(false);
        count();
    });
    for (const auto& [button, name, isRepeated] :
         {std::tuple{&form.At("skill"), "page", false},
          {&chip, "meaning", false},
          {&form.At("next"), "arrow", true},
          {&row.Cell(0), "cells that move up", false},
          {&form.At("open"), "popup that closes by a tap beside it", false}}) {
        Advance(0.4f);
        // Taken once before the taps, because the button may be hidden or may have moved after the
        // first one.
        const Vec2 position = Middle(*button);
        const auto taps = [&](int number) { // 5 taps in a second
            Calls.clear();
            for (int i = 0; i < number; ++i) {
                TapAt(position);
                // The wait is two frames shorter than 0.2 seconds, which leaves time for the tap
                // itself, so that five rounds last a second.
                Advance(0.2f - 2 / 60.f);
            }
            return Calls.size();
        };
        EXPECT_EQ(taps(5), isRepeated ? 5u : 1u) << name;
        EXPECT_EQ(taps(1), 1u) << name << ": a long series of taps works again after a second";
        // Together with the wait after the last tap this makes about 0.37 seconds without a touch,
        // longer than the pause of 0.3 seconds that ends a series.
        Advance(0.2f);
        EXPECT_EQ(taps(1), 1u) << name << ": the player has paused";
    }
}

// During a long frame the player still sees the previous frame and taps on it.
TEST_F(TouchTest, TapsDuringALongFrameDoNotPressTheNewPage)
{
    Widget& button = Show(R"(<form name="F"><button name="buy" w="300" h="100"/></form>)").At("buy");
    int clicks = 0;
    button.OnClick([&] { ++clicks; });
    // Hiding the button for a second makes it appear anew below, without a recent tap that could
    // influence the result.
    button.SetVisible(false);
    Advance(1);
    const double began = The<Clock>().WallTime();
    button.SetVisible(true);
    Frame(0.5f);
    // The touches go straight to HandleTouch because the test has to choose their time. Clicks are
    // counted over both calls, so the results are 0 and then 1.
    const auto tap = [&](double when) {
        for (const auto phase : {Touch::State::Began, Touch::State::Ended})
            The<Gui>().HandleTouch({.Position = The<Gui>().MiddleOf(button), .Phase = phase, .Time = when});
        return clicks;
    };
    // The touch is handled after the long frame but carries a time from before the button was
    // shown, and that time decides.
    EXPECT_EQ(tap(began), 0);
    Advance(0.4f);
    EXPECT_EQ(tap(The<Clock>().WallTime()), 1);
}

// On a slow machine, too, a tap is valid 0.3 seconds after the picture that shows the button has appeared.
TEST_F(TouchTest, SlowFramesDoNotDelayTheFirstTap)
{
    constexpr float Slow = 0.25f; // seconds for each picture
    Widget& button = Show(R"(<form name="F"><button name="card" w="300" h="100"/></form>)").At("card");
    button.OnClick([] {});
    button.SetVisible(false);
    const auto draw = [](int pictures) {
        for (int i = 0; i < pictures; ++i) {
            Frame(Slow);
            The<Gui>().Frame(Slow);
        }
    };
    draw(8);
    button.SetVisible(true);
    // The button has been on the screen for one frame of 0.25 seconds now, less than 0.3. One more
    // picture makes it 0.5 seconds, so the button is no longer new.
    draw(2); // the first picture of the button appeared when the second frame began
    EXPECT_TRUE(The<Gui>().IsNew(button));
    draw(1);
    EXPECT_FALSE(The<Gui>().IsNew(button));
}

// Escape goes to the topmost visible form, here in the order cover, window, page. A form that
// blocks touches but has no back button stops it, and the same wait applies as for taps: what has
// just appeared or been uncovered by Escape does not react yet.
TEST_F(TouchTest, EscapePressesTheBackButtonOfTheTopForm)
{
    Show(
        R"(<form name="F"/><item name="Page" h="1440" skin="plate"><button name="back" y="1300" w="150" h="72" back="yes"/></item>
        <item name="Window" h="1440"><box name="bg" skin="plate" back="yes"/><box y="300" h="900" skin="plate"/></item>
        <item name="Cover" h="1440" touch="block"/>)");
    auto& gui = The<Gui>();
    Widget &page = gui.Make("Test/Page"), &window = gui.Make("Test/Window"), &cover = gui.Make("Test/Cover");
    for (Widget* one : {&page, &window, &cover}) one->SetVisible(true);
    page.At("back").OnClick([&] {
        Calls += "page ";
        page.SetVisible(false);
    });
    window.At("bg").OnClick([&] {
        Calls += "window ";
        window.SetVisible(false);
    });
    // The key goes up again at the end, so that the next call is a new key press and not a key
    // held down.
    const auto escape = [] {
        The<Input>().Feed({.Kind = InputEvent::Type::KeyDown, .Key = KeyCode::Escape});
        The<Input>().Frame({720, 1440});
        Advance();
        The<Input>().Feed({.Kind = InputEvent::Type::KeyUp, .Key = KeyCode::Escape});
        The<Input>().Frame({720, 1440});
    };
    escape();
    EXPECT_EQ(Calls, "") << "the player has not seen these forms yet";
    Advance(0.3f);
    escape();
    EXPECT_EQ(Calls, "") << "a form above without a back button blocks Escape";
    cover.SetVisible(false);
    escape();
    EXPECT_EQ(Calls, "window ");
    escape();
    EXPECT_EQ(Calls, "window ") << "the player has not seen that the window is gone";
    Advance(0.3f);
    escape();
    EXPECT_EQ(Calls, "window page ");
    // Nothing is visible that has a back button, so the log stays as it is.
    escape();
    EXPECT_EQ(Calls, "window page ");
}

// All three widgets share the same corner of the form, so their drawing order alone decides which
// one is hit.
TEST_F(TouchTest, WidgetAddedToSortedSiblingsCanBeTouched)
{
    Widget& form = Show(R"(<form name="F"><button name="a" w="100" h="80"/><button name="b" w="100" h="80"/></form>
        <item name="Card" kind="button" w="100" h="80"/>)");
    // The higher order puts "a" above its siblings, including a card that is added later.
    form.At("a").SetOrder(1);
    const Widget& card = form.Add("Test/Card");
    // Pixels count upwards from the bottom: 1400 of 1440 is 40 units below the top, the middle of
    // a button 80 units high.
    const Vec2 pixels{50, 1400};
    EXPECT_EQ(The<Gui>().WidgetAt(pixels), &form.At("a"));
    form.At("a").SetVisible(false);
    // With "a" hidden, the card wins over "b": both have the default order, and the later sibling
    // is on top.
    EXPECT_EQ(The<Gui>().WidgetAt(pixels), &card);
}

TEST_F(TouchTest, TouchesOutsideWidgetsReachTheScene)
{
    Widget& form = Show(R"(<form name="F"><text text="wide" w="720" h="100"/><box name="empty" y="100" h="100"/>
        <box y="200" h="100" touch="block"/><box skin="plate" y="300" h="100" touch="pass"/>
        <box skin="plate" y="400" h="100" touch="none"><button h="50"/></box><button y="500" h="100"/></form>)");
    // One entry for each strip of 100 units; the last strip has no widget. Row 4 probes a point
    // inside a button, 25 units down in a height of 50, yet the touch passes: touch="none" on the
    // box holds for its children too.
    const bool takes[] = {false, false, true, false, false, true, false};
    for (int row = 0; row < 7; ++row) {
        const Vec2 point{300, float(row) * 100 + 25};
        EXPECT_EQ(Down(point), takes[row]) << row;
        // Ends the touch before the next row begins one with the same finger.
        Up(point);
    }
    form.At("empty").OnClick([] {});
    EXPECT_TRUE(Down({300, 150})) << "a widget with a handler accepts touches";
    Up({300, 150});
}

TEST_F(TouchTest, DraggingAButtonScrollsItsList)
{
    Widget& form = Show(R"(<form name="F"><list name="list" y="100" h="400" scroll="y" gap="10">
        <item kind="button" h="90"/></list></form>)");
    Widget& list = form.At("list");
    list.SetCells(20, [&](int i, Widget& cell) { cell.OnClick([this, i] { Calls += std::to_string(i) + "! "; }); });
    // Cells are 100 apart with their gap, the last one has no gap after it, and 400 units are
    // visible: 2000 - 10 - 400 = 1590.
    EXPECT_EQ(list.ScrollRange(), 20 * 100 - 10 - 400);
    Advance(0.3f);

    // The list begins at y = 100, so this point is 250 units into it, within cell 2, which covers
    // 200 to 290.
    Down({300, 350});
    Move({300, 345}); // a move of 5 units still counts as a tap
    Up({300, 345});
    EXPECT_EQ(Calls, "2! ");

    Down({300, 350});
    // This move of 20 units turns the touch into a drag and does not scroll itself. Scrolling
    // counts from here: 330 - 250 = 80.
    Move({300, 330});
    Move({300, 250});
    EXPECT_NEAR(list.ScrollPosition(), 80, 0.1f);
    Up({300, 250});
    EXPECT_EQ(Calls, "2! ") << "no click after a drag";
    Advance(5);
    EXPECT_GT(list.ScrollPosition(), 80) << "the list keeps moving after the release";

    list.SetScrollPosition(0);
    Down({300, 200});
    Move({300, 220});
    Move({300, 420}); // the finger drags the list beyond its start
    EXPECT_LT(list.ScrollPosition(), 0);
    Up({300, 420});
    // Once released, the list returns from beyond its start and comes to rest exactly at 0.
    Advance(2);
    EXPECT_EQ(list.ScrollPosition(), 0);
    EXPECT_TRUE(list.IsInView(3));
    EXPECT_FALSE(list.IsInView(10));
    list.ScrollTo(10);
    EXPECT_TRUE(list.IsInView(10));
    EXPECT_EQ(list.ScrollPosition(), 10 * 100 + 90 - 400) << "scrolls only as far as needed";
    // With both flags set, the list ends with cell 10 at its top edge, at 10 * 100, where the
    // plain call above stopped at 690 with the cell at the bottom edge.
    list.ScrollTo(10, true, true);
    Advance(1);
    EXPECT_EQ(list.ScrollPosition(), 1000);
}

TEST_F(TouchTest, SnappingListStopsAtAWholeCell)
{
    Widget& form = Show(R"(<form name="F"><list name="list" y="100" h="300" flow="x" scroll="x" snap="yes" gap="20">
        <item w="380" h="300"/></list></form>)");
    Widget& list = form.At("list");
    list.SetCells(6);
    // Cells are 400 apart, and each round starts where the last one came to rest. The first move
    // of 15 units starts the drag and does not scroll, so -150 scrolls by 135 and falls back to 0,
    // -260 scrolls by 245 and goes on to 400, -230 reaches 615 and rests at 800, and 250 returns
    // to 565 and rests at 400.
    for (const auto& [distance, rest] : {std::pair{-150.f, 0.f}, {-260.f, 400.f}, {-230.f, 800.f}, {250.f, 400.f}}) {
        Down({400, 200});
        Move({distance < 0 ? 385.f : 415.f, 200});
        Move({400 + distance, 200});
        for (int i = 0; i < 20; ++i) Move({400 + distance, 200}); // the finger rests before it lifts: no fling
        Up({400 + distance, 200});
        Advance(2);
        EXPECT_EQ(list.ScrollPosition(), rest) << distance;
    }
}

TEST_F(TouchTest, InputShowsTypedTextWhileFocused)
{
    Widget& form = Show(R"(<form name="F"><input name="name" y="100" w="300" h="60" max="4"/></form>)");
    Widget& name = form.At("name");
    const auto type = [](InputEvent event) {
        The<Input>().Feed(std::move(event));
        The<Input>().Frame({720, 1440});
        Advance();
        The<Input>().Frame({720, 1440}); // a frame without events, so that the text is entered only once
    };
    type({.Kind = InputEvent::Type::Text, .Text = "x"});
    EXPECT_EQ(name.Text(), "") << "the input has no focus yet";
    Tap(name);
    type({.Kind = InputEvent::Type::Text, .Text = "玩家123"});
    // The limit of 4 counts characters and not bytes: the two Chinese characters alone take six
    // bytes in UTF-8.
    EXPECT_EQ(name.Text(), "玩家12");
    type({.Kind = InputEvent::Type::KeyDown, .Key = KeyCode::Backspace});
    // The key has to go up between two presses, so that each press deletes one character.
    type({.Kind = InputEvent::Type::KeyUp, .Key = KeyCode::Backspace});
    type({.Kind = InputEvent::Type::KeyDown, .Key = KeyCode::Backspace});
    type({.Kind = InputEvent::Type::KeyUp, .Key = KeyCode::Backspace});
    type({.Kind = InputEvent::Type::KeyDown, .Key = KeyCode::Backspace});
    EXPECT_EQ(name.Text(), "玩") << "Backspace deletes whole characters";
    // A tap elsewhere takes the focus away, so the text that follows is not entered.
    Tap(form);
    type({.Kind = InputEvent::Type::Text, .Text = "x"});
    EXPECT_EQ(name.Text(), "玩");
}

TEST_F(TouchTest, ButtonsSelectPagesAndReportClicksToTheGuide)
{
    Widget& form = Show(R"(<form name="F" pages="tab">
        <button name="one" sets="tab:1" w="100" h="100"/><button name="two" sets="tab:2" x="200" w="100" h="100"/>
        <button name="sound" check="yes" x="400" w="100" h="100"/>
        <box name="mask" fill="#000000AA" show="tab:2" hole="pointCircle"><box name="pointCircle" x="0" y="0" w="100" h="100"/></box></form>)");
    // The watcher lasts as long as this scope; scope.End() below removes it while the button's own
    // handler stays.
    Scope scope;
    form.At("one").WatchClicks(scope, [this] { Calls += "watched "; });
    // The page is set before the handler runs, so IsSelected is already true in it. The watcher
    // comes after the handler.
    form.At("one").OnClick([&] { Calls += form.At("one").IsSelected() ? "chosen " : "not yet "; });
    Tap(form.At("one"));
    EXPECT_EQ(form.PageIndex(), 1);
    EXPECT_EQ(Calls, "chosen watched ");
    Tap(form.At("sound"));
    EXPECT_TRUE(form.At("sound").IsSelected());
    // Both buttons choose a page of "tab", so choosing one deselects the other. Page 2 also shows
    // the mask.
    Tap(form.At("two"));
    EXPECT_FALSE(form.At("one").IsSelected());

    Calls.clear();
    Tap(form.At("sound"));
    EXPECT_TRUE(form.At("sound").IsSelected()) << "the guide's mask blocks the tap";
    // The hole covers 0 to 100 in both directions, which is where "one" lies. The tap returns to
    // page 1, so the mask is hidden again for the last tap.
    Tap(form.At("one"));
    EXPECT_EQ(Calls, "chosen watched ") << "taps pass through the hole in the mask";
    scope.End();
    Tap(form.At("one"));
    EXPECT_EQ(Calls, "chosen watched chosen ");
}

TEST_F(TouchTest, ClickHandlerMayRemoveItsOwnForm)
{
    Widget& form = Show(
        R"(<form name="F"><list name="list" h="400"><item kind="button" h="90"/></list><button name="close" y="500" h="100"/></form>)");
    Widget& list = form.At("list");
    // The function captures itself by reference, so that a click can refill the list with the same
    // drawing code. The index is captured by value, because the parameter is gone by the time of
    // the click.
    const std::function<void(int, Widget&)> draw = [&](int i, Widget& cell) {
        cell.OnClick([&, i] {
            Calls += std::to_string(i);
            // Refilling with one cell drops cell 2 while its own click handler is still running.
            list.SetCells(1, draw);
        });
    };
    list.SetCells(3, draw);
    Tap(list.Cell(2));
    EXPECT_EQ(list.CellCount(), 1);
    const Ref<Widget> gone = &form;
    form.At("close").OnClick([&] { form.Remove(); });
    Tap(form.At("close"));
    EXPECT_FALSE(gone);
    EXPECT_EQ(Calls, "2");
}

struct ListTest : FormsTest {};

// A refill takes the old cells in order and draws on them again, so what `draw` does not set
// remains from the last time. Texts, pages and names stay, while position, scale, alpha and
// motions start anew.
TEST_F(ListTest, CellsAreReusedInOrder)
{
    Widget& form =
        Show(R"(<form name="F"><list name="list" cols="2" gap="20 10"><item w="100" h="50" pages="state" alpha="0.9">
        <text name="title"/><motion name="in"><do alpha="0>1" for="1"/></motion></item></list></form>)");
    Widget& list = form.At("list");
    std::string drawn;
    // Logs the text a cell had before it is redrawn: "0 " is a new cell, "0a " a reused one.
    const auto draw = [&](int i, Widget& cell) {
        drawn += std::to_string(i) + cell.At("title").Text() + " ";
        cell.At("title").SetText(std::string(1, char('a' + i)));
    };
    list.SetCells(3, draw);
    EXPECT_EQ(drawn, "0 1 2 ");
    // Two columns: cell 2 starts the second row at 50 + 10, and cell 1 the second column at 100 +
    // 20.
    EXPECT_EQ(list.Cell(2).Y(), 60);
    EXPECT_EQ(list.Cell(1).X(), 120);
    Widget& first = list.Cell(0);
    // A renamed cell can be found by its new name and still by its index.
    first.SetName("Role_7");
    first.SetPage(2);
    first.SetScale(3);
    first.Play("in");

    drawn.clear();
    list.SetCells(3, draw); // the same number of cells: `draw` is called again
    EXPECT_EQ(drawn, "0a 1b 2c ") << "reused cells keep their texts";
    EXPECT_EQ(&form.At("list.Role_7"), &first);
    EXPECT_EQ(&form.At("list.0"), &first);
    EXPECT_EQ(first.PageIndex(), 2);
    EXPECT_EQ(first.Scale(), 1) << "position, scale and alpha are reset";
    // The reset goes back to the alpha of the item's markup, 0.9, and not to 1.
    EXPECT_EQ(first.Alpha(), 0.9f);
    EXPECT_FALSE(first.IsPlaying("in"));

    // The Ref outlives the shrinking to one cell. Although the cell leaves the list's children, it
    // is the same widget that comes back as cell 2.
    const Ref<Widget> third = &list.Cell(2);
    list.SetCells(1, draw);
    EXPECT_EQ(list.ChildCount(), 1);
    EXPECT_THROW(list.Cell(2), std::exception);
    list.SetCells(5, draw);
    EXPECT_EQ(&list.Cell(2), third.Get()) << "unused cells are kept for later";
    EXPECT_EQ(list.ChildCount(), 5);
}

TEST_F(ListTest, ListMixesItemKindsAndMayBeRefilledByItsCells)
{
    Widget& form =
        Show(R"(<form name="F"><list name="list" fit="yes"><item name="head" h="30"><text name="day"/></item>
        <item name="row" h="50"><text name="what"/></item></list></form>)");
    Widget& list = form.At("list");
    // Names the item for an index: cells 0 and 3 are heads, the other four are rows.
    const auto kind = [](int i) { return i % 3 == 0 ? "head" : "row"; };
    list.SetCells(
        6, [](int i, Widget& cell) { cell.At(i % 3 == 0 ? "day" : "what").SetText("x"); }, kind);
    EXPECT_EQ(list.Height(), 2 * 30 + 4 * 50);
    // Cell 0 was a head and has to be a row now. A reused head would have no "what", so At would
    // throw.
    list.SetCells(
        2, [](int, Widget& cell) { cell.At("what").SetText("y"); }, [](int) { return "row"; });
    EXPECT_EQ(list.Height(), 100);
    EXPECT_THROW(list.SetCells(1, {}, [](int) { return "foot"; }), std::exception);

    std::string drawn;
    list.SetCells(
        3,
        [&](int i, Widget&) {
            drawn += std::to_string(i);
            // The inner call runs while the outer one is drawing cell 1. The outer call must then
            // stop: "01" is its part, "/0/1" is the inner one, and index 2 is not drawn.
            if (i == 1)
                list.SetCells(
                    2, [&](int inner, Widget&) { drawn += "/" + std::to_string(inner); }, [](int) { return "row"; });
        },
        [](int) { return "row"; });
    EXPECT_EQ(drawn, "01/0/1") << "the inner SetCells call wins";
    EXPECT_EQ(list.CellCount(), 2);
}

}
