/*
 * Checks helper functions for random draws, texts, versions and the time from web servers. Random
 * draws are judged by their counts over 10,000 tries, exactly where the result is certain and
 * within a tolerance elsewhere. The test of web time runs its own server and alternates short
 * sleeps with frames until an answer arrives.
 */
#include "engine/base/calendar.h"
#include "engine/base/random.h"
#include "engine/web/web.h"
#include "game/core/check_db.h"
#include "game/core/common_utility.h"
#include "game/core/date_time.h"
#include "game/core/text_utility.h"
#include "game/core/time_stamp.h"
#include "tests/engine/app/run.h"
#include "tests/engine/web/secure_server.h"

using namespace game;
using engine::DateTime;
using engine::The;
using engine::TimeSpan;

namespace {

using Helpers = RunTest;

// Returns how often each result occurs in 10,000 draws.
template <class F>
std::map<int, int> Count(F draw)
{
    std::map<int, int> counts;
    for (int i = 0; i < 10000; ++i) ++counts[draw()];
    return counts;
}

TEST_F(Helpers, RandomDrawsFollowTheirWeights)
{
    using namespace CommonUtility;
    EXPECT_EQ(GetMathRandom(3, 3) * 10 + GetMathRandomLR(3, 3), 33);
    EXPECT_EQ(Count([] { return IsPercentTrigger(100); })[1], 10000);
    EXPECT_EQ(Count([] { return IsPercentTrigger(0); })[0], 10000);
    // 10,000 draws at 50 % have a standard deviation of 50, so the tolerance of 200 is four
    // deviations and chance rarely breaks the test.
    EXPECT_NEAR(Count([] { return IsPercentTrigger(50); })[1], 5000, 200);

    EXPECT_EQ(Count([] { return GetRandomIndexByWeight({0, 0, 5}); })[2], 10000);
    EXPECT_EQ(GetRandomIndexByWeight({}) + GetRandomIndexByWeight({0, 0}), 0);
    EXPECT_NEAR(Count([] { return GetRandomIndexByWeight({30, 60, 10}); })[1], 6000, 200);

    EXPECT_EQ(GetWeightID({}), 0);
    // The shares fit a roll from 0 to below the total weight that takes the first id up to and
    // including its weight: 11 of 20 rolls here, 1 of 10 in the next line.
    EXPECT_NEAR(Count([] { return GetWeightID({{7, 10}, {8, 10}}); })[7], 5500, 200); // the first id is preferred
    EXPECT_NEAR(Count([] { return GetWeightID({{7, 0}, {8, 10}}); })[7], 1000, 150); // id 7 is drawn despite weight 0
    // An entry without a weight loses to the entry after it, even one of weight 0, but is returned
    // if it stands alone.
    EXPECT_EQ(GetWeightID({{5}, {6, 0}}), 6);
    EXPECT_EQ(GetWeightID({{5}}), 5);

    EXPECT_EQ(GetRoleId2Index(1010, 0, 3), 83);
    EXPECT_EQ(GetRoleId2Index(1003, 0, 0), -1);
    EXPECT_EQ(GetRoleId2Index(1006, 10, 0), 13);
    EXPECT_EQ(RoleId2RedTagId(2, 7), 30007);
    int calls = 0;
    DelayExecute(0, [&] { ++calls; });
    EXPECT_EQ(calls, 0);
    Frames(2);
    EXPECT_EQ(calls, 1);
}

TEST_F(Helpers, TimesAreFormattedByType)
{
    using namespace TextUtility;
    EXPECT_EQ(GetFormatNumberString(0) + GetFormatNumberString(10) + GetFormatNumberString(-3), "0010-3");
    const TimeSpan span = TimeSpan::Seconds(((24 + 2) * 60 + 3) * 60 + 4);
    // Type 1 shows hours for a TimeSpan, but only minutes and seconds for a plain number: 3600
    // gives 60:00 below.
    EXPECT_EQ(GetTimeString(span, 1) + " " + GetTimeString(span, 0), "26:03:04 1563:04");
    struct Case {
        int Seconds, Type;
        const char* Text;
    };
    // Type 3 switches to days only above 24 hours: 86400 stays 24:00:00, while 90000, which is 25
    // hours, becomes one day and one hour.
    for (const Case& c : {Case{59, 1, "00:59"},
                          {3599, 1, "59:59"},
                          {3600, 1, "60:00"},
                          {3661, 2, "01:01:01"},
                          {86400, 3, "24:00:00"},
                          {90000, 3, "1InPurchasing.Day1InPurchasing.Hours"},
                          {100, 4, ""}})
        EXPECT_EQ(GetTimeString(c.Seconds, c.Type), c.Text);
    for (const double passed : {-0.4, -1.0, -60.0, -7200.0})
        EXPECT_EQ(GetRefreshTimeing(TimeSpan::Seconds(passed)) + GetRefreshTimeing2(TimeSpan::Seconds(passed)), "");
    EXPECT_EQ(GetRefreshTimeing(span), "text_Dailycopy_sky text_Dailycopy_refresh");
    EXPECT_EQ(GetRefreshTimeing3(TimeSpan::Seconds(7205)), " text_Dailycopy_refresh text_Dailycopy_refresh_s");

    const DateTime a(2024, 5, 1, 10), b = a + span;
    EXPECT_EQ(DateTimeComponent::GetTimeDifference2String(b, a), "26:3:4");
    EXPECT_EQ(DateTimeComponent::GetTimeDifference2String(a, b), "26:3:4");
}

TEST_F(Helpers, VersionIsNewIfAnyNumberIsHigher)
{
    struct Case {
        const char *Stored, *Current;
        bool IsNew;
    };
    // Numbers are compared place by place, and a higher one counts even after a lower one: 1.1.5
    // is new against 1.2.0 because 5 exceeds 0. Also, 10 exceeds 9 as a number, though not as
    // text.
    for (const Case& c : {Case{"1.2.0", "1.1.5", true},
                          {"1.0", "1.0.1", true},
                          {"1.0.1", "1.0", false},
                          {"1.0", "1.0", false},
                          {"1.9", "1.10", true},
                          {"what", "1.0", true}})
        EXPECT_EQ(CheckDBComponent::IsNewVersion(c.Stored, c.Current), c.IsNew) << c.Stored << " " << c.Current;
}

TEST_F(Helpers, WebTimeSetsTheClockIfItIsPlausible)
{
    SecureServer server;
    std::atomic<bool> isSilent = true;
    server->Get("/(two)?", [&](const httplib::Request&, httplib::Response& answer) {
        // This delay is real time, so 5 seconds of game time can pass before the answer arrives.
        if (isSilent) std::this_thread::sleep_for(std::chrono::milliseconds(300));
        answer.set_header("Date", "Wed, 01 May 2024 05:00:00 GMT");
    });
    server->Get("/none", [](const httplib::Request&, httplib::Response& answer) { answer.status = 500; });
    The<engine::Web>().Trust(server.CertificateFile);
    auto& times = The<TimeStampComponent>();
    int calls = 0;
    times.GetServerTime([&] { ++calls; });
    EXPECT_EQ(calls, 1); // server time is switched off: the handler runs at once

    const auto wait = [this](const auto& condition) {
        // 280 frames are less than 5 seconds of game time, so the wait ends before a timeout could
        // call the handler. The sleeps give the server real time to answer.
        for (int i = 0; i < 280 && !condition(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            Frames();
        }
    };
    times.m_Sources = {true, {server.Url + "/"}};
    times.GetServerTime([&] { ++calls; });
    wait([&] { return calls == 2; });
    EXPECT_EQ(calls, 2);
    // Ignored: the server's time differs by years, and no second server confirms it.
    EXPECT_GT(The<engine::Calendar>().Now().Year(), 2024);

    times.m_Sources.Urls = {server.Url + "/none", server.Url + "/two"};
    times.GetServerTime([&] { ++calls; });
    Frames(310); // 5 seconds of game time without an answer from a time server
    EXPECT_EQ(calls, 3);
    wait([] { return The<engine::Calendar>().Now().Year() == 2024; });
    EXPECT_EQ(calls, 3); // the late answer sets the clock without calling the handler again
    const TimeSpan since =
        The<engine::Calendar>().Now() - TimeStampComponent::GMT2Local("Wed, 01 May 2024 05:00:00 GMT");
    // The served date is fixed and the wait ends once the year changes, so a difference of 5
    // seconds shows that the time spent waiting was added to the date.
    EXPECT_GE(since.TotalSeconds(), 5);
    EXPECT_LT(since.TotalSeconds(), 20);
    EXPECT_EQ(TimeStampComponent::GMT2Local("Wed, 01 May 2024 07:00:00 GMT+02:00"),
              TimeStampComponent::GMT2Local("Wed, 01 May 2024 05:00:00 GMT"));
    EXPECT_THROW(TimeStampComponent::GMT2Local("soon"), std::exception);
}

}
