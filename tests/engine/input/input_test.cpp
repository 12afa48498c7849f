/*
 * Checks how input events turn into touches, keys, window focus and the axis of an on-screen
 * stick. Events are fed into Input and take effect in a following Frame, which is given the
 * window's size. The stick tests share one Input service and read a string of letters that records
 * the stick's callbacks in order, while the test of tap order and the last two tests make an Input
 * of their own. Where SDL events are tested, FeedWindowEvents carries them from SDL's queue into
 * Input before the frame.
 */
#include "engine/app/window_events.h"
#include "engine/input/input.h"
#include "tests/engine/base/base_test.h"

#include <SDL.h>

using namespace engine;

namespace {

// Each callback of the stick adds one letter to Calls: t when a touch starts, m when movement
// starts, e when it ends, u when the touch is lifted. A whole drag reads "tmeu", so a missing,
// doubled or misplaced callback gives a different string.
struct InputTest : BaseTest {
    Input& TheInput = The<Input>();
    std::string Calls;
    Scope Events;

    InputTest()
    {
        Joystick& stick = TheInput.Stick();
        stick.OnTouchStart(Events, [this] { Calls += "t"; });
        stick.OnMoveStart(Events, [this] { Calls += "m"; });
        stick.OnMoveEnd(Events, [this] { Calls += "e"; });
        stick.OnTouchUp(Events, [this] { Calls += "u"; });
    }
    // The callbacks capture this, so they are ended here, before Calls and the base fixture are
    // destroyed.
    ~InputTest() override { Events.End(); }

    // Gives each event a frame of its own. Tests that need several events in one frame, or another
    // window size, call TheInput.Feed and TheInput.Frame themselves.
    void Feed(InputEvent::Type type, Vec2 position = {}, int finger = 0)
    {
        TheInput.Feed({.Kind = type, .Finger = finger, .Position = position});
        TheInput.Frame({720, 1440});
    }
};

TEST_F(InputTest, DynamicStickAppearsWhereTheFingerLands)
{
    using Type = InputEvent::Type;
    Feed(Type::TouchDown, {100, 300});
    Feed(Type::TouchMove, {104, 300}); // the finger moved less than 10% of the stick's radius: ignored
    EXPECT_EQ(TheInput.Stick().Axis(), Vec2{});
    // The radius is 85 pixels in this window, so a move by exactly 85 gives a full axis of 1.
    Feed(Type::TouchMove, {100, 300 + 85});
    EXPECT_EQ(TheInput.Stick().Axis(), (Vec2{0, 1}));
    // 800 pixels is far outside the radius: the axis keeps its direction but is cut to length 1.
    Feed(Type::TouchMove, {900, 300});
    EXPECT_EQ(TheInput.Stick().Axis(), (Vec2{1, 0}));
    Feed(Type::TouchUp, {900, 300});
    EXPECT_EQ(TheInput.Stick().Axis(), Vec2{});
    EXPECT_EQ(Calls, "tmeu");
}

TEST_F(InputTest, FixedStickPointsAtAFingerAnywhere)
{
    using Type = InputEvent::Type;
    // Size is the diameter, so the radius is 400, and X counts from the middle of the window, so
    // the centre is (360, 300). A finger at (560, 300) gives 200 / 400 = 0.5. At (660, 700) the
    // offset (300, 400) is 500 long, beyond the radius, so it is divided by 500 and gives (0.6,
    // 0.8).
    TheInput.Stick().SetLayout({.Dynamic = false, .Size = 800, .Position = {0, 300}});
    const std::pair<Vec2, Vec2> cases[] = {// position of the finger, the stick's axis
                                           {{560, 300}, {0.5f, 0}},
                                           {{160, 100}, {-0.5f, -0.5f}},
                                           {{660, 700}, {0.6f, 0.8f}},
                                           {{60, 1100}, {-0.35112f, 0.93633f}}};
    Feed(Type::TouchDown, {360, 300});
    for (const auto& [finger, axis] : cases) {
        Feed(Type::TouchMove, finger);
        EXPECT_LT(Length(TheInput.Stick().Axis() - axis), 0.001f) << finger.X << ", " << finger.Y;
    }
}

// The stick has the interface's scale, which does not grow with the width of a wide window.
TEST_F(InputTest, StickHasTheScaleOfTheInterface)
{
    // The 1080 by 1920 window takes its unit from the width, 1080 / 720 = 1.5. The last two take
    // it from the height, as in 1080 / 1440 = 0.75.
    struct {
        Vec2 Window;
        float Unit; // pixels per unit of the interface
    } const cases[] = {{{720, 1440}, 1}, {{1080, 1920}, 1.5f}, {{1920, 1080}, 0.75f}, {{1536, 2048}, 2048 / 1440.f}};
    Joystick& stick = TheInput.Stick();
    for (const auto& [window, unit] : cases) {
        // Restores the default dynamic stick, because the previous round left a fixed one.
        stick.SetLayout({});
        const Vec2 middle = window * 0.5f;
        TheInput.Feed({.Position = middle});
        TheInput.Frame(window);
        // 34 units of a radius of 85 units are 0.4, whatever the window.
        TheInput.Feed({.Kind = InputEvent::Type::TouchMove, .Position = middle + Vec2{unit * 34, 0}});
        TheInput.Frame(window);
        EXPECT_NEAR(stick.Axis().X, 0.4f, 1e-4f) << window.X;
        EXPECT_NEAR(stick.Knob().X, middle.X + unit * 34, 0.01f) << window.X;
        stick.SetLayout({.Dynamic = false, .Size = 800, .Position = {0, 280}});
        // The layout changed while the finger was down, so this move is measured from the new
        // fixed centre: 360 / 400 = 0.9.
        TheInput.Feed({.Kind = InputEvent::Type::TouchMove, .Position = Vec2{middle.X, 0} + Vec2{360, 280} * unit});
        TheInput.Frame(window);
        EXPECT_NEAR(stick.Axis().X, 0.9f, 1e-4f) << window.X; // the finger is at the edge of the interface
        EXPECT_NEAR(stick.Centre().Y, unit * 280, 0.01f) << window.X;
        // The first frame reports the release, and the second drops the ended touch before the
        // next round lands a new one.
        TheInput.Feed({.Kind = InputEvent::Type::TouchUp});
        TheInput.Frame(window);
        TheInput.Frame(window);
    }
}

TEST_F(InputTest, DisablingTheStickOrLosingFocusEndsTheTouch)
{
    using Type = InputEvent::Type;
    // Ways to end a drag without lifting the finger. Each has to cause the "eu" by itself, since
    // Calls is compared before TouchUp is fed.
    const std::function<void()> ends[] = {[&] { TheInput.Stick().SetEnabled(false); },
                                          [&] { Feed(Type::FocusLost); }};
    for (const auto& end : ends) {
        Calls.clear();
        TheInput.Stick().SetEnabled(true);
        Feed(Type::TouchDown, {100, 300});
        Feed(Type::TouchMove, {200, 300});
        end();
        EXPECT_EQ(Calls, "tmeu");
        Feed(Type::TouchUp);
        TheInput.Frame({720, 1440});
    }
}

// The player can put a finger down before the stick is enabled.
TEST_F(InputTest, AFingerThatIsAlreadyDownSteers)
{
    using Type = InputEvent::Type;
    TheInput.Stick().SetEnabled(false);
    Feed(Type::TouchDown, {100, 300});
    TheInput.Frame({720, 1440});
    EXPECT_EQ(Calls, "");
    TheInput.Stick().SetEnabled(true);
    Feed(Type::TouchMove, {100 + 85, 300}); // the stick measures from where the finger landed
    EXPECT_EQ(TheInput.Stick().Axis(), (Vec2{1, 0}));
    TheInput.Stick().SetEnabled(false); // happens when a hint about the stick closes during a drag
    TheInput.Stick().SetEnabled(true);
    // No event is fed for this frame. The stick takes up the same finger again and still measures
    // from (100, 300), which adds the second "tm".
    TheInput.Frame({720, 1440});
    EXPECT_EQ(TheInput.Stick().Axis(), (Vec2{1, 0}));
    Feed(Type::TouchUp);
    EXPECT_EQ(Calls, "tmeutmeu");
}

TEST_F(InputTest, StickIgnoresTouchesOfTheInterface)
{
    using Type = InputEvent::Type;
    bool isPageOpen = true;
    // A touch for which the handler returns true is kept from the stick. Finger 0 is claimed this
    // way and finger 1 is not.
    TheInput.SetTouchHandler([&](const Touch& touch) { return isPageOpen && touch.Id == 0; });
    Feed(Type::TouchDown, {100, 1200});
    Feed(Type::TouchMove, {100, 300});
    Feed(Type::TouchDown, {200, 300}, 1);
    Feed(Type::TouchMove, {300, 300}, 1);
    EXPECT_EQ(TheInput.Stick().Axis(), (Vec2{1, 0}));
    EXPECT_EQ(Calls, "tm");
    Feed(Type::TouchUp, {300, 300}, 1);
    TheInput.Frame({720, 1440});
    EXPECT_FALSE(TheInput.Stick().IsHeld());
    // From here the handler refuses finger 0, so the stick can take it although it landed on the
    // open page.
    isPageOpen = false;
    TheInput.Stick().SetEnabled(false);
    TheInput.Stick().SetEnabled(true); // happens when a fight begins
    TheInput.Frame({720, 1440});
    EXPECT_TRUE(TheInput.Stick().IsHeld());
    // The handler refers to the local isPageOpen, so it must be gone before that variable is.
    TheInput.SetTouchHandler({});
}

TEST_F(InputTest, ATapWithinOneFrameLastsTwoFrames)
{
    TheInput.Feed({.Kind = InputEvent::Type::TouchDown});
    TheInput.Feed({.Kind = InputEvent::Type::TouchUp});
    TheInput.Frame({720, 1440});
    EXPECT_TRUE(TheInput.WasPointerPressed());
    TheInput.Frame({720, 1440});
    EXPECT_TRUE(TheInput.WasPointerReleased());
    TheInput.Frame({720, 1440});
    EXPECT_FALSE(TheInput.IsPointerHeld());
}

// Each tap is reported as down and then up, even if one finger leaves and the next touches within one frame.
TEST_F(InputTest, NoTapIsLostWithinOneFrame)
{
    // In the first row finger 1 leaves and finger 2 lands in the second frame. That frame shows
    // only 1-, the third shows 2+, the fourth 2=, and the fifth 2-. The extra bars in Given are
    // the frames that delayed events need.
    struct {
        std::string Given, Seen; // 1+: finger 1 lands; 1-: it leaves; 1=: it is down; |: end of a frame
    } const cases[] = {{"1+|1-2+|||2-|", "1+|1-|2+|2=|2-|"},
                       {"1+|1-2+2-|||", "1+|1-|2+|2-|"},
                       {"1+|1-1+1-|||", "1+|1-|1+|1-|"},
                       {"1+1-2+2-||||", "1+|1-|2+|2-|"},
                       {"1+|2+|1-2-|||", "1+|1=|1-|||"}}; // finger 2 is ignored while finger 1 is down
    for (const auto& [given, expected] : cases) {
        Input input;
        input.SetMultiTouch(false);
        std::string seen;
        for (size_t i = 0; i < given.size(); ++i) {
            if (given[i] != '|') {
                // Takes the digit and moves on to the sign; the loop's own increment then passes
                // the sign.
                const int finger = given[i++] - '0';
                input.Feed({.Kind = given[i] == '+' ? InputEvent::Type::TouchDown : InputEvent::Type::TouchUp,
                            .Finger = finger});
                continue;
            }
            input.Frame({720, 1440});
            // The phase's number picks the sign: 0 is +, 1 and 2 both print =, and 3 is -.
            for (const Touch& touch : input.Touches()) seen += std::to_string(touch.Id) + "+==-"[int(touch.Phase)];
            seen += '|';
        }
        EXPECT_EQ(seen, expected) << given;
    }
}

TEST_F(InputTest, TouchTimeIsThatOfTheVisiblePicture)
{
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    Frame(0.1f);
    // The expected time is read before the second frame, so a touch stamped with the time at which
    // its event is fed would fail.
    const double began = The<Clock>().WallTime();
    Frame(0.05f); // the touch happens during this frame
    SDL_Event event{};
    event.tfinger.type = SDL_FINGERDOWN;
    SDL_PushEvent(&event);
    FeedWindowEvents(TheInput);
    TheInput.Frame({720, 1440});
    ASSERT_EQ(TheInput.Touches().size(), 1u);
    EXPECT_NEAR(TheInput.Touches()[0].Time, began, 1e-6);
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

}

TEST(WindowEvents, RightMouseButtonIsAKeyNotATouch)
{
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    Input input;
    // The press comes first, so the second round also proves that the release clears the held key.
    for (const uint32_t type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
        SDL_Event event{};
        event.button.type = type;
        event.button.button = SDL_BUTTON_RIGHT;
        SDL_PushEvent(&event);
        FeedWindowEvents(input);
        input.Frame({720, 1440});
        EXPECT_EQ(input.IsKeyHeld(KeyCode::RightButton), type == SDL_MOUSEBUTTONDOWN);
        EXPECT_TRUE(input.Touches().empty());
    }
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

TEST(WindowEvents, InputKnowsWhetherTheWindowHasTheFocus)
{
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    Input input;
    // The two expected values differ, so at least one of the events has to change the state,
    // whatever Input starts with.
    for (const bool hasFocus : {false, true}) {
        SDL_Event event{};
        event.window.type = SDL_WINDOWEVENT;
        event.window.event = hasFocus ? SDL_WINDOWEVENT_FOCUS_GAINED : SDL_WINDOWEVENT_FOCUS_LOST;
        SDL_PushEvent(&event);
        FeedWindowEvents(input);
        input.Frame({720, 1440});
        EXPECT_EQ(input.HasFocus(), hasFocus);
    }
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}
