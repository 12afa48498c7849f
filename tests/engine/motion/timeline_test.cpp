/*
 * Plays cutscenes from timeline files and checks what their tracks do to the scene, and when. The
 * fixture writes the Film text to a mounted folder, builds the objects that the tracks name below
 * "Set", and adds a word to Calls for each event it hears, so one string shows both the number and
 * the order of the events. Time moves by steps of 1/60 s. The later tests call the timeline from
 * inside its own handlers.
 */
#include "engine/motion/timeline.h"

#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "tests/engine/world/world_test.h"
#include "tests/pack/folder.h"

using namespace engine;

namespace {

// The keys of "door" are out of order on purpose of the check: the door must still move from 0 to
// 2 between 0 and 0.5 s. "hero" names no object and gets one through Bind.
constexpr const char* Film = R"({
  "seconds": 1,
  "tracks": [
    { "name": "door", "object": "Door", "does": "place", "keys": [ { "time": 0.5, "values": [0, 2, 0] }, { "time": 0, "values": [0, 0, 0] } ] },
    { "name": "lamp", "object": "Lamp", "does": "active", "keys": [ { "time": 0.25, "on": false } ] },
    { "name": "sparks", "object": "Lamp/Sparks", "does": "particles", "keys": [ { "time": 0.1 }, { "time": 0.2, "on": false } ] },
    { "name": "time", "does": "slow", "keys": [ { "time": 0.6, "values": [0.5] } ] },
    { "name": "hero", "does": "call", "keys": [ { "time": 0.5, "text": "Shout" } ] },
    { "name": "cue", "does": "signal", "keys": [ { "time": 0, "text": "Begin" }, { "time": 0.75, "text": "End" } ] } ] })";

struct CallRecorder : Component {
    int Shouts = 0;
    // The counter rises only for "Shout", because && skips the right side for other names. The
    // comparison is then true, so the call is reported as handled.
    bool OnCall(Name operation, const CallValues&) override { return operation == Name("Shout") && ++Shouts > 0; }
};

struct TimelineTest : WorldTest {
    TestFolder Folder;
    Scope Events;
    SceneObject *Set = nullptr, *Door = nullptr, *Lamp = nullptr;
    Timeline* Show = nullptr;
    ParticleSystem* Sparks = nullptr;
    std::string Calls;

    TimelineTest()
    {
        Folder.Write("Assets/GameMain/Timelines/Film.timeline", Film);
        The<Assets>().Mount(Folder.Path.string());
        Set = &World.Make("Set");
        Door = &World.Make("Door", Set);
        Lamp = &World.Make("Lamp", Set);
        Sparks = &World.Make("Sparks", Lamp).Add<ParticleSystem>();
        // Without this the system would emit on its own, and IsEmitting would not show the effect
        // of the "sparks" track.
        Sparks->Stop();
        Show = &Set->Add<Timeline>();
        Show->SetCutscene("Film");
        Show->WhenPlayed(Events, [this] { Calls += "played "; });
        Show->WhenStopped(Events, [this] { Calls += "stopped "; });
        Show->OnSignal(Events, "Begin", [this] { Calls += "begin "; });
        Show->OnSignal(Events, "End", [this] { Calls += "end "; });
        Step();
    }
    // The handlers use Calls, which is destroyed before Events because it is declared later, so
    // they have to be removed first.
    ~TimelineTest() override { Events.End(); }
};

}

TEST_F(TimelineTest, PlaysItsTracksAtTheirTimes)
{
    CallRecorder& hero = World.Make("Hero").Add<CallRecorder>();
    Show->Bind("hero", &hero.Object());
    Show->Play();
    // The signal at time 0 comes during Play itself, before any step.
    EXPECT_EQ(Calls, "played begin ");
    // 8 steps are 0.13 s, between the "on" key at 0.1 and the "off" key at 0.2. The next 7 reach
    // 0.25 s, where the door is halfway: 2 * 0.25 / 0.5 = 1.
    Step(8);
    EXPECT_TRUE(Sparks->IsEmitting());
    Step(7);
    EXPECT_FALSE(Sparks->IsEmitting());
    EXPECT_NEAR(Door->LocalPosition().Y, 1, 0.01f);
    EXPECT_FALSE(Lamp->IsSelfActive());
    Show->Pause();
    Step(30);
    EXPECT_NEAR(Show->Time(), 0.25f, 0.01f);
    Show->Resume();
    // The key at 0.6 s is 21 steps away from 0.25 s, so the clock is already slowed when this
    // ends.
    Step(30);
    EXPECT_EQ(The<Clock>().Speed(), 0.5f);
    while (Show->IsPlaying()) Step();
    EXPECT_EQ(The<Clock>().Speed(), 1);
    EXPECT_EQ(hero.Shouts, 1);
    EXPECT_EQ(Calls, "played begin end stopped ");
    EXPECT_FALSE(Show->IsPlaying());
    EXPECT_EQ(Door->LocalPosition().Y, 2); // the door keeps its last position
}

TEST_F(TimelineTest, SignalsMayStartAnotherCutscene)
{
    Folder.Write(
        "Assets/GameMain/Timelines/Next.timeline",
        R"({"seconds": 1, "tracks": [{"name": "cue", "does": "signal", "keys": [{"time": 0, "text": "Next"}]}]})");
    Folder.Write("Assets/GameMain/Timelines/First.timeline", R"({"tracks": [
        {"name": "cue", "does": "signal", "keys": [{"time": 0.1, "text": "End"}]},
        {"name": "lamp", "object": "Lamp", "does": "active", "keys": [{"time": 0.1, "on": false}]}]})");
    Show->SetCutscene("First");
    // The fixture's own "End" handler was added first, so "end" is logged before this one replaces
    // the cutscene. Playing the next one stops the first, hence "stopped played" in the log.
    Show->OnSignal(Events, "End", [this] {
        Show->SetCutscene("Next");
        Show->Play();
    });
    Show->OnSignal(Events, "Next", [this] { Calls += "next "; });
    Show->Play();
    Step(10);
    EXPECT_EQ(Calls, "played end stopped played next ");
    EXPECT_TRUE(Lamp->IsSelfActive()) << "the first cutscene is over";
    EXPECT_TRUE(Show->IsPlaying());
}

TEST_F(TimelineTest, ReportsEveryStopExactlyOnce)
{
    // Stopping again from within the stop event must not report a second stop or call itself
    // without end.
    Show->WhenStopped(Events, [this] { Show->Stop(); });
    Show->Play();
    Step(5);
    Set->SetActive(false);
    EXPECT_EQ(Calls, "played begin stopped ");
    Set->SetActive(true);
    Step(5);
    EXPECT_FALSE(Show->IsPlaying());
    Show->Play();
    // With the handlers gone, the Stop below leaves no "stopped" in the log.
    Events.End();
    Show->Stop();
    EXPECT_EQ(Calls, "played begin stopped played begin ");
}
