#include "engine/base/clock.h"

#include "engine/base/calendar.h"
#include "engine/base/loading.h"
#include "tests/engine/base/base_test.h"

#include <random>

using namespace engine;

namespace {

using ClockTest = BaseTest;

TEST_F(ClockTest, LongFramesCountInFullOnlyForDatesAndLoadGates)
{
    The<Calendar>().Set(DateTime(2024, 5, 1, 10, 0, 0));
    LoadGate gate("the battle", 5);
    const LoadPromise silent = gate.Await("hero");
    Scope scope;
    std::string log;
    RunOnGameThread([&] { // runs at the beginning of the next frame, which lasts 6 seconds
        scope.After(
            0.2f, [&] { log += "timer "; }, Time::Real);
        scope.Run([&]() -> Routine {
            co_await RealSeconds{0.2f};
            log += "routine ";
        });
    });
    Frame(6);
    EXPECT_EQ(log, "");
    EXPECT_EQ(The<Clock>().StepCount(), 6);
    EXPECT_FLOAT_EQ(The<Clock>().RealElapsed(), 0.1f);
    EXPECT_TRUE(gate.IsOpen());
    EXPECT_EQ(The<Calendar>().Now().Second(), 6);
    Run(0.3f);
    EXPECT_EQ(log, "timer routine ");
}

TEST_F(ClockTest, ScreensNear60HertzShowOneStepPerFrame)
{
    std::mt19937 random(3);
    std::normal_distribution<double> noise(0, 0.0001);
    for (const double hertz : {59.5, 59.94, 60.0, 60.02}) {
        Clock clock;
        double last = 0;
        int uneven = 0;
        for (int frame = 1; frame <= 36000; ++frame) {
            const double now = frame / hertz + noise(random);
            clock.BeginFrame(float(now - last));
            last = now;
            int steps = 0;
            while (clock.NextStep()) ++steps;
            clock.EndSteps();
            uneven += steps != 1;
        }
        EXPECT_EQ(uneven, 0) << hertz;
    }
    Clock fast; // for a display with 1000 frames per second
    for (int frame = 0; frame < 1000; ++frame) {
        fast.BeginFrame(0.001f);
        while (fast.NextStep()) {}
        fast.EndSteps();
    }
    EXPECT_NEAR(double(fast.StepCount()), 60, 1);
}

TEST_F(ClockTest, CutscenesWithSpeedZeroStillEnd)
{
    Scope scope;
    The<Clock>().Slow(scope, 0);
    Run(2);
    EXPECT_GT(The<Clock>().StepCount(), 0);
}

}
