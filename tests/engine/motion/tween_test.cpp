/*
 * Checks tweens and sequences by driving the tween service by hand, without a game loop. Start
 * moves the fixture's Value through a getter and a setter, and Steps advances the service in units
 * of 1/60 s, so the tests can predict a value from a number of steps. Tweens belong to a Scope,
 * which ends them when it ends.
 */
#include "engine/motion/tween.h"

#include "engine/world/world.h"
#include "tests/engine/base/base_test.h"

using namespace engine;

namespace {

struct TweenTest : BaseTest {
    Scope Outer;
    float Value = 0;

    TweenTest() { The<Tweens>(); }
    ~TweenTest() override { Outer.End(); }
    Tween Start(float to, float seconds)
    {
        return TweenTo(
            Outer, [this] { return Value; }, [this](float v) { Value = v; }, to, seconds);
    }
    static void Steps(int count)
    {
        for (int i = 0; i < count; ++i) {
            Frame();
            The<Tweens>().Frame();
            // A paused clock holds back Step but not Frame, as the tweens' own Frame also runs
            // during a pause.
            if (!The<Clock>().IsPaused()) The<Tweens>().Step();
        }
    }
};

}

TEST_F(TweenTest, MovesInStepsAndCallsThenOnce)
{
    int ends = 0;
    Tween tween = Start(10, 0.5f).Ease(Ease::Linear).Delay(0.1f).Then([&] { ++ends; });
    EXPECT_EQ(Value, 0);
    Value = 2; // the tween reads its start value after the delay
    Steps(6);
    EXPECT_NEAR(Value, 2, 0.01f);
    // The delay took the first 6 steps. 15 of the 30 steps of movement are half the way from 2 to
    // 10, which is 6.
    Steps(15);
    EXPECT_NEAR(Value, 6, 0.01f);
    The<Clock>().Pause();
    Steps(5);
    EXPECT_NEAR(Value, 6, 0.01f);
    The<Clock>().Resume();
    Steps(15);
    EXPECT_EQ(Value, 10);
    EXPECT_EQ(ends, 1);
    Steps(5);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(The<Tweens>().Count(), 0);

    Value = 0;
    // The handle still works after the tween has left the service. Complete jumps to the end value
    // and calls Then once more.
    tween.Restart();
    tween.Complete();
    EXPECT_EQ(Value, 10);
    EXPECT_EQ(ends, 2);
}

TEST_F(TweenTest, TweensEndWithTheirScopeAndObject)
{
    auto& object = The<World>().Make("box");
    int ends = 0;
    {
        Scope inner;
        MoveTo(inner, object, {10, 0, 0}, 1).Ease(Ease::Linear).Then([&] { ++ends; });
        Steps(30);
    }
    Steps(30);
    // The inner scope ended after 30 of 60 steps, so the box stays at 5 and Then is not called.
    EXPECT_NEAR(object.Position().X, 5, 0.01f);
    MoveTo(Outer, object, {0, 0, 0}, 1).Then([&] { ++ends; });
    LocalScaleTo(Outer, object, 2, 1).RealTime();
    object.Destroy();
    Steps(2);
    EXPECT_EQ(The<Tweens>().Count(), 0);
    EXPECT_EQ(ends, 0);
}

TEST_F(TweenTest, YoyoLoopsReturnToTheStart)
{
    Start(1, 0.5f).Ease(Ease::Linear).Loop(Yoyo);
    // One direction takes 30 steps, so 15 steps are half of it. The tolerance is a little more
    // than one step, 1/30.
    for (const float expected : {0.5f, 1.f, 0.5f, 0.f, 0.5f}) {
        Steps(15);
        EXPECT_NEAR(Value, expected, 0.04f);
    }
}

TEST_F(TweenTest, SequencesPlayInOrder)
{
    std::string log;
    auto& object = The<World>().Make("box");
    Sequence s(Outer);
    s.Add(Start(1, 0.1f).Ease(Ease::Linear)).With(MoveTo(Outer, object, {1, 0, 0}, 0.2f));
    s.Wait(0.1f).Call([&] { log += "a"; });
    s.At(0.5f, Start(5, 0.1f).Then([&] { log += "b"; }));
    s.Then([&] { log += "c"; });
    Steps(6);
    EXPECT_EQ(Value, 1);
    EXPECT_LT(object.Position().X, 1);
    // 19 steps are 0.32 s: after the call that logs "a", but before the tween placed at 0.5 s.
    Steps(13);
    EXPECT_EQ(log, "a");
    Steps(18);
    EXPECT_EQ(Value, 5);
    EXPECT_EQ(log, "abc");
}

TEST(Ease, RunsFromZeroToOne)
{
    for (int i = 0; i <= int(Ease::OutBounce); ++i) {
        EXPECT_NEAR(Eased(Ease(i), 0), 0, 1e-5f) << i;
        EXPECT_NEAR(Eased(Ease(i), 1), 1, 1e-5f) << i;
        // A tiny change of input near the middle must not make the curve jump, for example where
        // two halves of a formula meet.
        EXPECT_LT(std::abs(Eased(Ease(i), 0.5f) - Eased(Ease(i), 0.501f)), 0.05f) << i;
    }
    EXPECT_LT(Eased(Ease::InBack, 0.2f), 0);
    EXPECT_GT(Eased(Ease::OutBack, 0.8f), 1);
}
