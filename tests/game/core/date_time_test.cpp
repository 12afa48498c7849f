/*
 * Checks when a day of the game ends: the tests set the calendar and compare the next refresh, the
 * countdown to it and the state of the daily sign-in.
 */
#include "engine/base/calendar.h"
#include "game/core/date_time.h"
#include "game/data/rows/system.h"
#include "game/meta/activities/signin_manager.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

using engine::Calendar;
using engine::DateTime;
using engine::The;
using engine::TimeSpan;

// Each day of the game ends at 05:00, also if the program runs for several days.
TEST(Start, DayEndsAtTheDailyRefresh)
{
    TestGame game;
    auto& calendar = The<Calendar>();
    struct Case {
        DateTime Now, Next;
    };
    // The next refresh is strictly later than now: at 04:59:59 it is due the same day, at exactly
    // 05:00 only on the following day, even across the end of a year.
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

// While the game is minimised or the machine sleeps, there are no frames. The day must still end.
TEST(Start, DayEndsWhileNoFramesRun)
{
    TestGame game;
    double machine = 1000;
    The<Calendar>().SetTimeSource([&machine] { return machine; });
    The<Calendar>().Set({2024, 5, 2, 4});
    auto& days = The<game::SigninManager>();
    days.ReceiveSigninReward(1);
    game.Run(1.1f);
    EXPECT_TRUE(days.GetIsTodaySigned());
    // The clock jumps from 04:00 to 06:00 with no frame in between, so no frame sees the moment
    // 05:00.
    machine += 2 * 3600;
    game.Run(1.1f);
    EXPECT_FALSE(days.GetIsTodaySigned());
}

TEST(Start, RefreshTimeIgnoresTheDate)
{
    for (const char* text : {"06:30:00", "2024-01-01 06:30:00"}) {
        TestGame game({.IsToLobby = false});
        PutRows<game::DRGameBasic>(1, [text](game::DRGameBasic& row, int) {
            row.Id = 10000;
            row.FunctionRefresh = text;
        });
        The<game::DateTimeComponent>().Begin([](bool) {});
        // With a refresh at 05:00, the next one would be due on 2 May, so 06:30 on 1 May must come
        // from the row.
        The<Calendar>().Set({2024, 5, 1, 5});
        EXPECT_EQ(The<Calendar>().NextRefresh(), DateTime(2024, 5, 1, 6, 30)) << text;
    }
}
