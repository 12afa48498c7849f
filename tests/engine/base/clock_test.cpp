#include "engine/base/clock.h"

#include "engine/base/calendar.h"
#include "engine/base/loading.h"
#include "tests/engine/base/beat.h"

using namespace engine;

namespace {

using ClockTest = BaseTest;

TEST_F(ClockTest, LongFramesCountInFullOnlyForDatesAndLoadGates)
{
    The<Calendar>().Set(DateTime(2024, 5, 1, 10, 0, 0));
    LoadGate gate("the battle", 5);
    const Answer silent = gate.Await("hero");
    Scope scope;
    std::string heard;
    Post([&] { // begins in the long frame
        scope.After(
            0.2f, [&] { heard += "timer "; }, Time::Real);
        scope.Run([&]() -> Routine {
            co_await RealSeconds{0.2f};
            heard += "routine ";
        });
    });
    Frame(6);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(The<Clock>().Steps(), 6);
    EXPECT_FLOAT_EQ(The<Clock>().RealElapsed(), 0.1f);
    EXPECT_TRUE(gate.IsOpen());
    EXPECT_EQ(The<Calendar>().Now().Second(), 6);
    Run(0.3f);
    EXPECT_EQ(heard, "timer routine ");
}

}
