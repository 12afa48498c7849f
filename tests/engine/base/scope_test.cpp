/*
 * Checks how events, callbacks, timers, routines and load promises behave when the scope that
 * holds them ends, is suspended or is destroyed, even from inside a running call. The tests
 * register work through a Scope and then drive it by hand: Fire only queues an event, and Deliver,
 * Frame or Run carries it out. Results are collected in counters and logs whose values show which
 * calls ran and in what order. Timer settings and the lifetime of Refs are checked as well.
 */
#include "tests/engine/base/base_test.h"

using namespace engine;

namespace {

struct Hit {
    int Damage;
};

using ScopeTest = BaseTest;

TEST_F(ScopeTest, EventsArriveInOrderAtTheNextDelivery)
{
    std::vector<int> calls;
    Scope scope;
    scope.On<Hit>([&](const Hit& hit) {
        calls.push_back(hit.Damage);
        // Fired during a delivery, so it waits for the next one. The first delivery gives 1, -1,
        // 2, -1 and only the second gives 10, -1.
        if (hit.Damage == 1) Fire(Hit{10});
    });
    scope.On<Hit>([&] { calls.push_back(-1); });
    Fire(Hit{1});
    Fire(Hit{2});
    EXPECT_TRUE(calls.empty());
    The<Events>().Deliver();
    EXPECT_EQ(calls, (std::vector{1, -1, 2, -1}));
    The<Events>().Deliver();
    EXPECT_EQ(calls, (std::vector{1, -1, 2, -1, 10, -1}));
}

TEST_F(ScopeTest, AQueueThatIsNeverEmptyDoesNotGrow)
{
    Scope scope;
    int sum = 0;
    // Each delivery handles the three waiting hits and queues them again, so it adds 111 to the
    // sum, and 1000 deliveries make 111000. The size check shows that delivered events do not pile
    // up.
    scope.On<Hit>([&](const Hit& hit) {
        sum += hit.Damage;
        Fire(hit);
    });
    for (const int damage : {1, 10, 100}) Fire(Hit{damage});
    for (int i = 0; i < 1000; ++i) The<Events>().Deliver();
    EXPECT_EQ(sum, 111000);
    EXPECT_LT(The<detail::ChannelOf<Hit>>().Fired.size(), 10u);
}

TEST_F(ScopeTest, CalledFunctionsMayEndTheirScopeAndAddOthers)
{
    Callbacks callbacks;
    std::vector<int> calls;
    Scope first, second;
    auto held = std::make_shared<int>();
    const std::weak_ptr<int> still = held;
    // The function owns the only reference to the int, so `still` shows whether its captures
    // exist. They must survive End, because the lines after it still use them.
    callbacks.Add(first, [&, held = std::move(held)] {
        first.End();
        calls.push_back(int(still.use_count())); // captures exist until the function returns
        // Added during a call, so it first runs in the next one. The first Call gives 1, 3 and the
        // second gives 3, 2.
        callbacks.Add(second, [&] { calls.push_back(2); });
    });
    callbacks.Add(second, [&] { calls.push_back(3); });
    callbacks.Call();
    EXPECT_TRUE(still.expired());
    callbacks.Call();
    EXPECT_EQ(calls, (std::vector{1, 3, 3, 2}));
}

TEST_F(ScopeTest, HandlerCapturesAreDestroyed)
{
    // Adds to `outer` a handler that owns another scope. That scope has a handler of its own, which was added first.
    const auto holding = [](Scope& outer) {
        // Destroying the outer handler destroys this scope too, which removes a second handler
        // while the first removal is still under way.
        const auto inner = std::make_shared<Scope>();
        inner->On<Hit>([] {});
        outer.On<Hit>([inner] {});
    };
    Scope ended, outlives;
    holding(ended);
    ended.End();
    EXPECT_EQ(Events::HandlerCount(), 0);
    // Here the scope is still open when the services end, so the handlers have to go with the
    // services. The scope itself is destroyed afterwards and must cope with that.
    holding(outlives);
    EndServices();
    EXPECT_EQ(Events::HandlerCount(), 0);
}

TEST_F(ScopeTest, HandlersTimersAndRoutinesMayEndTheirScope)
{
    int calls = 0, undone = 0;
    {
        Scope scope;
        // Ending the scope lets this call finish, which makes 2, but drops the second handler and
        // the second Hit. A further call would show as a larger number.
        scope.On<Hit>([&] {
            ++calls;
            scope.End();
            ++calls;
        });
        scope.On<Hit>([&] { calls += 100; });
        scope.AtEnd([&] { ++undone; });
        Fire(Hit{});
        Fire(Hit{});
        Frame();
        EXPECT_EQ(calls, 2);
        EXPECT_EQ(undone, 1);
    }
    calls = 0;
    {
        Scope scope;
        const auto first = scope.Every(0.1f, [&] {
            ++calls;
            scope.End();
            ++calls;
        });
        scope.Every(0.1f, [&] { calls += 100; });
        Run(0.5f);
        EXPECT_EQ(calls, 2);
        EXPECT_FALSE(first);
    }
    calls = 0;
    {
        Scope scope;
        // The routine adds 1 after End. Its next co_await then destroys it, and the destructor of
        // `back` adds 10, which makes 11. The 100 is never reached.
        const auto run = scope.Run([&]() -> Routine {
            struct Back {
                int& Count;
                ~Back() { Count += 10; }
            } back{calls};
            co_await NextStep{};
            scope.End();
            ++calls; // the ended routine still runs until its next co_await
            co_await NextStep{};
            calls += 100;
        });
        Run(0.1f);
        EXPECT_EQ(calls, 11);
        EXPECT_FALSE(run);
        // A scope that has ended takes no new work and returns an empty handle.
        EXPECT_FALSE(scope.After(0, [] {}));
    }
    EXPECT_EQ(The<Routines>().Count(), 0);
    EXPECT_EQ(The<Timers>().Count(), 0);
    EXPECT_EQ(Events::HandlerCount(), 0);
}

TEST_F(ScopeTest, InnerScopesEndWithTheOuterAndCanReopen)
{
    int ended = 0;
    Scope outer;
    Scope inner(outer);
    inner.AtEnd([&] { ++ended; });
    outer.End();
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(inner.IsOpen());
    outer.Begin();
    inner.Begin();
    // The first action was used up when the scope ended the first time, so it has to be added
    // again, and the count rises to 2, not 3.
    inner.AtEnd([&] { ++ended; });
    outer.End();
    EXPECT_EQ(ended, 2);
}

TEST_F(ScopeTest, HeldScopesStopGameTimeButNotEvents)
{
    std::string log;
    Scope outer, inner(outer);
    // Adds a timer and a routine that each log the name after 0.1 seconds. "a" is added before the
    // suspension and "b" during it, and both have to wait for its end.
    const auto begin = [&](const char* name) {
        inner.After(0.1f, [&log, name] { log += name; });
        inner.Run([&log, name]() -> Routine {
            co_await Seconds{0.1f};
            log += name;
        });
    };
    begin("a");
    outer.SetSuspended(true);
    begin("b");
    inner.On<Hit>([&] { log += "event "; });
    Fire(Hit{1});
    Run(1);
    EXPECT_EQ(log, "event ");
    outer.SetSuspended(false);
    Run(0.2f);
    EXPECT_EQ(log, "event abab");
}

TEST_F(ScopeTest, WaitsFollowStepsOrFrames)
{
    std::vector<std::string> log;
    Scope scope;
    scope.Run([&]() -> Routine {
        co_await Seconds{0.5f};
        log.push_back("game " + std::to_string(The<Clock>().StepCount()));
    });
    scope.Run([&]() -> Routine {
        co_await RealSeconds{0.5f};
        log.push_back("real");
    });
    const auto held = scope.Run([&]() -> Routine {
        co_await NextStep{};
        log.push_back("held");
    });
    // Suspends only this routine. It misses the steps that pass below and continues in the first
    // frame after its release.
    held->SetSuspended(true);
    The<Clock>().Pause();
    Run(1);
    EXPECT_EQ(log, std::vector<std::string>{"real"});
    The<Clock>().Resume();
    // At double speed 0.25 real seconds are 0.5 game seconds, or 30 steps. The second spent in the
    // pause added no steps, so the count is exactly 30.
    The<Clock>().SetSpeed(2);
    Run(0.25f);
    EXPECT_EQ(log, (std::vector<std::string>{"real", "game 30"}));
    held->SetSuspended(false);
    Frame();
    EXPECT_EQ(log.back(), "held");
}

// Fails only after a step, so the exception arises in a resumed inner routine and has to travel
// through the co_await of the outer one.
Routine Throws()
{
    co_await NextStep{};
    Fail("the bow broke");
}

TEST_F(ScopeTest, ExceptionsAreLoggedOnceAndStopNothingElse)
{
    int good = 0;
    Scope scope;
    scope.On<Hit>([] { Fail("bad handler"); });
    scope.On<Hit>([&] { ++good; });
    scope.Every(0.1f, [] { Fail("bad timer"); });
    scope.Every(0.1f, [&] { ++good; });
    scope.Run([&]() -> Routine {
        co_await Throws();
        good += 1000;
    });
    scope.Run([&]() -> Routine {
        co_await Seconds{0.3f};
        ++good;
    });
    const LoadPromise hero;
    scope.When(hero.Loading(), [] { Fail("bad answer"); });
    scope.When(hero.Loading(), [&] { ++good; });
    RunOnGameThread([] { Fail("bad post"); });
    RunOnGameThread([&] { ++good; });
    Fire(Hit{});
    Fire(Hit{});
    hero.Succeed();
    Run(0.5f);
    // Two hits, five timer intervals in 0.5 seconds, one routine, one answer and one post. If the
    // failed routine went on after Throws, the sum would be larger by 1000.
    EXPECT_EQ(good, 2 + 5 + 1 + 1 + 1);
    for (const char* what : {"bad post", "bad handler", "bad timer", "the bow broke", "bad answer"}) {
        const auto hasText = [&](const std::string& line) { return line.find(what) != line.npos; };
        EXPECT_EQ(std::count_if(Errors.begin(), Errors.end(), hasText), 1) << what;
    }
    EXPECT_EQ(Errors.size(), 5u);
    EXPECT_NE(Errors[1].find("scope_test.cpp"), std::string::npos); // the error names the source file
    Errors.clear();
}

TEST_F(ScopeTest, GatesOpenAfterFailuresAndTimeLimits)
{
    // A promise dropped without a result counts as answered, so "dog" and "hero" make the progress
    // 2/3. The limit is not counted from the gate's creation: the gate is still closed after 5.5
    // seconds and open after 6.5, which fits 5 seconds after hero's answer at 1.
    LoadGate gate("the battle", 5);
    EXPECT_TRUE(gate.IsOpen());
    const LoadPromise hero = gate.Await("hero");
    {
        const LoadPromise dropped = gate.Await("dog");
    }
    const LoadPromise silent = gate.Await("cat");
    bool hasContinued = false;
    Scope scope;
    scope.Run([&]() -> Routine {
        co_await gate;
        hasContinued = true;
    });
    Run(1);
    hero.Succeed();
    EXPECT_FALSE(gate.IsOpen());
    EXPECT_NEAR(gate.Progress(), 2 / 3.f, 1e-5);
    Run(4.5f);
    EXPECT_FALSE(hasContinued);
    Run(1);
    EXPECT_TRUE(hasContinued);
    silent.Succeed(); // ignored after the time limit
    EXPECT_EQ(gate.Failures(),
              (std::vector<std::string>{"dog: ended without a result", "cat: no answer for 5 seconds"}));
}

// One row of timer settings, with the frame time and the calls expected within a second: "i" for
// an interval and "c" for completion. Zero marks a setting that was left out.
struct TimerCase {
    float Total, Interval;
    int Times;
    float Frame;
    std::string Calls;
};

TEST_F(ScopeTest, TimersCalculateMissingSettings)
{
    // The missing value follows from the other two: 0.6 / 0.2 gives 3 intervals, and 0.4 / 4 gives
    // an interval of 0.1. With -1 times the timer repeats without completing.
    const TimerCase cases[] = {
        {0.6f, 0.2f, 0, 0.1f, "iiic"}, {0.4f, 0, 4, 0.1f, "iiiic"},
        {0, 0.2f, 3, 0.08f, "iic"}, // each interval takes 0.24, so the timer's end at 0.6 comes before the third one
        {0.2f, 0, 0, 0.1f, "c"},       {0, 0.2f, -1, 0.1f, "iiiii"},
    };
    for (const TimerCase& test : cases) {
        std::string log;
        Scope scope;
        const auto timer = scope.Timer();
        timer->TotalTime = test.Total;
        timer->IntervalTime = test.Interval;
        timer->Times = test.Times;
        timer->IsUseRealDeltaTime = true;
        timer->OnIntervalAction = [&](GameTimer&) { log += 'i'; };
        timer->OnCompleteAction = [&](GameTimer&) { log += 'c'; };
        timer->Start();
        EXPECT_THROW(timer->Start(), std::runtime_error);
        // The margin keeps rounding errors in the sum of frame times from adding an extra frame.
        for (float time = 0; time < 1 - 1e-3f; time += test.Frame) Frame(test.Frame);
        EXPECT_EQ(log, test.Calls);
    }
}

TEST_F(ScopeTest, ItemsMayDestroyTheirScope)
{
    std::string ended;
    auto scope = std::make_unique<Scope>();
    scope->AtEnd([&] { ended += "a"; });
    scope->AtEnd([&] {
        scope.reset();
        ended += "b";
    });
    // Actions run last added first, and here each one sets off the next. This one calls End again,
    // which runs the action that destroys the scope, whose destructor runs the first. The letters
    // are added on the way back, hence "abc".
    scope->AtEnd([&] {
        scope->End();
        ended += "c";
    });
    scope->End();
    EXPECT_EQ(ended, "abc");
    EXPECT_FALSE(scope);
}

// Makes these calls public so that the test can begin and end uses itself.
struct Shot : RefTarget {
    using RefTarget::BeginUse, RefTarget::EndLife, RefTarget::EndUse;
};

TEST_F(ScopeTest, RefsEndWithTheUseAndPartRefsWithTheObject)
{
    Shot shot;
    const Ref<Shot> first = &shot, part = Ref<Shot>::UntilDestroyed(&shot);
    const Ref<RefTarget> converted = first;
    EXPECT_EQ(first.Get(), &shot);
    EXPECT_EQ(converted.Get(), &shot);
    shot.EndUse();
    EXPECT_FALSE(first || converted);
    EXPECT_EQ(first, Ref<Shot>());
    EXPECT_THROW(first->EndLife(), std::runtime_error);
    EXPECT_TRUE(part);
    // A new use does not revive old refs. `first` stays empty although it points to the same
    // object, and only a ref made now is valid.
    shot.BeginUse();
    EXPECT_FALSE(first);
    const Ref<Shot> second = &shot;
    EXPECT_TRUE(second);
    shot.EndLife();
    EXPECT_FALSE(second);
    EXPECT_FALSE(part);
    EXPECT_FALSE(Ref<Shot>::UntilDestroyed(&shot));
}

}
