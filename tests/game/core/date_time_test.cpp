#include "engine/base/calendar.h"
#include "game/core/date_time.h"
#include "tests/test_game.h"

using engine::Calendar;
using engine::DateTime;
using engine::The;
using engine::TimeSpan;

// The day of the game turns at 05:00, on every day of one run.
TEST(Start, TheDayTurnsAtItsRefresh)
{
    TestGame game;
    auto& calendar = The<Calendar>();
    struct Case {
        DateTime Now, Next;
    };
    for (const Case& c : {Case{{2024, 5, 1, 4, 59, 59}, {2024, 5, 1, 5}},
                          {{2024, 5, 1, 5}, {2024, 5, 2, 5}},
                          {{2024, 5, 1, 23}, {2024, 5, 2, 5}},
                          {{2024, 5, 3, 3}, {2024, 5, 3, 5}},
                          {{2024, 12, 31, 5}, {2025, 1, 1, 5}}}) {
        calendar.Set(c.Now);
        EXPECT_EQ(calendar.NextRefresh(), c.Next) << c.Now.Text();
    }
    calendar.Set({2024, 5, 1, 4});
    EXPECT_EQ(The<game::DateTimeComponent>().GetRefreshTimeCountDown(), TimeSpan::Hours(1));
}
