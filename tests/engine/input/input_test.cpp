#include "engine/app/window_events.h"
#include "engine/input/input.h"
#include "tests/engine/base/beat.h"

#include <SDL.h>

using namespace engine;

namespace {

struct InputTest : BaseTest {
    Input& TheInput = The<Input>();
    std::string Heard;
    Scope Hearing;

    InputTest()
    {
        Joystick& stick = TheInput.Stick();
        stick.OnTouchStart(Hearing, [this] { Heard += "t"; });
        stick.OnMoveStart(Hearing, [this] { Heard += "m"; });
        stick.OnMoveEnd(Hearing, [this] { Heard += "e"; });
        stick.OnTouchUp(Hearing, [this] { Heard += "u"; });
    }
    ~InputTest() override { Hearing.End(); }

    void Feed(InputEvent::What what, Vec2 place = {}, int finger = 0)
    {
        TheInput.Feed({.Kind = what, .Finger = finger, .Place = place});
        TheInput.Frame({720, 1440});
    }
};

TEST_F(InputTest, ADynamicStickStandsWhereTheFingerLands)
{
    using What = InputEvent::What;
    Feed(What::TouchDown, {100, 300});
    Feed(What::TouchMove, {104, 300}); // less than a tenth is rest
    EXPECT_EQ(TheInput.Stick().Axis(), Vec2{});
    Feed(What::TouchMove, {100, 300 + 85});
    EXPECT_EQ(TheInput.Stick().Axis(), (Vec2{0, 1}));
    Feed(What::TouchMove, {900, 300});
    EXPECT_EQ(TheInput.Stick().Axis(), (Vec2{1, 0}));
    Feed(What::TouchUp, {900, 300});
    EXPECT_EQ(TheInput.Stick().Axis(), Vec2{});
    EXPECT_EQ(Heard, "tmeu");
}

TEST_F(InputTest, AFixedStickHearsAFingerAnywhere)
{
    using What = InputEvent::What;
    Joystick& stick = TheInput.Stick();
    stick.SetLayout({.Dynamic = false, .Size = 800});
    for (const float height : {100.f, 700.f, 1400.f}) {
        Feed(What::TouchDown, {560, height});
        EXPECT_FLOAT_EQ(stick.Axis().X, 0.5f) << height;
        Feed(What::TouchMove, {20, height});
        EXPECT_FLOAT_EQ(stick.Axis().X, -0.85f) << height;
        Feed(What::TouchUp, {20, height});
        TheInput.Frame({720, 1440});
    }
}

TEST_F(InputTest, ATouchUnderWayEndsProperly)
{
    using What = InputEvent::What;
    const std::function<void()> ends[] = {[&] { TheInput.Stick().SetEnabled(false); },
                                          [&] { Feed(What::FocusLost); }};
    for (const auto& end : ends) {
        Heard.clear();
        TheInput.Stick().SetEnabled(true);
        Feed(What::TouchDown, {100, 300});
        Feed(What::TouchMove, {200, 300});
        end();
        EXPECT_EQ(Heard, "tmeu");
        Feed(What::TouchUp);
        TheInput.Frame({720, 1440});
    }
}

// He has put his finger there in good time, and held it until the stick was there.
TEST_F(InputTest, AFingerMayWaitForTheStick)
{
    using What = InputEvent::What;
    TheInput.Stick().SetEnabled(false);
    Feed(What::TouchDown, {100, 300});
    TheInput.Frame({720, 1440});
    EXPECT_EQ(Heard, "");
    TheInput.Stick().SetEnabled(true);
    Feed(What::TouchMove, {100 + 85, 300}); // from where it landed
    EXPECT_EQ(TheInput.Stick().Axis(), (Vec2{1, 0}));
    TheInput.Stick().SetEnabled(false); // a hint ends in the middle of the drag that it asked for
    TheInput.Stick().SetEnabled(true);
    TheInput.Frame({720, 1440});
    EXPECT_EQ(TheInput.Stick().Axis(), (Vec2{1, 0}));
    Feed(What::TouchUp);
    EXPECT_EQ(Heard, "tmeutmeu");
}

TEST_F(InputTest, WhatTheInterfaceTakesNeverReachesTheStick)
{
    using What = InputEvent::What;
    TheInput.SetTaker([](const Touch& touch) { return touch.Place.Y > 1000; });
    Feed(What::TouchDown, {100, 1200});
    Feed(What::TouchMove, {100, 300});
    Feed(What::TouchDown, {200, 300}, 1);
    Feed(What::TouchMove, {300, 300}, 1);
    EXPECT_EQ(TheInput.Stick().Axis(), (Vec2{1, 0}));
    EXPECT_EQ(Heard, "tm");
    TheInput.SetTaker({});
}

TEST_F(InputTest, AQuickTapIsSeenDownAndUp)
{
    TheInput.Feed({.Kind = InputEvent::What::TouchDown});
    TheInput.Feed({.Kind = InputEvent::What::TouchUp});
    TheInput.Frame({720, 1440});
    EXPECT_TRUE(TheInput.PointerDown());
    TheInput.Frame({720, 1440});
    EXPECT_TRUE(TheInput.PointerUp());
    TheInput.Frame({720, 1440});
    EXPECT_FALSE(TheInput.PointerHeld());
}

}

// On its own it presses nothing: nobody buys with the right button.
TEST(WindowEvents, TheRightButtonIsASecondFingerBesideTheLeftOne)
{
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    Input input;
    const auto fingersAfter = [&input](uint32_t type, uint8_t button) {
        SDL_Event event{};
        event.button.type = type, event.button.button = button;
        SDL_PushEvent(&event);
        FeedWindowEvents(input);
        input.Frame({720, 1440});
        return std::count_if(input.Touches().begin(), input.Touches().end(),
                             [](const Touch& touch) { return touch.Phase != Touch::What::Ended; });
    };
    EXPECT_EQ(fingersAfter(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT), 0);
    EXPECT_EQ(fingersAfter(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT), 1);
    EXPECT_EQ(fingersAfter(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT), 2);
    EXPECT_EQ(fingersAfter(SDL_MOUSEBUTTONUP, SDL_BUTTON_RIGHT), 1);
    EXPECT_EQ(fingersAfter(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT), 0);
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}
