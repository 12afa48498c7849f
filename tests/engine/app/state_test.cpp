/*
 * Tests the order in which a state machine leaves, enters and updates states. StateOwner carries
 * functions that a test swaps in, so the states run the test's code from their callbacks and
 * record what happens. The machine lives in MachineScope, whose end also leaves the current state.
 * The expected texts use + for entering, - for leaving and a small letter for an update.
 */
#include "tests/engine/app/run.h"

using namespace engine;

namespace {

struct StateOwner { // owner of the state machine: records calls and runs a test's code in the states
    std::function<void(const std::string&)> RecordCall;
    std::function<void(State<StateOwner>&)> InA, EnteringB, InB;
};

struct StateB;
struct StateC;

struct Named : State<StateOwner> {
    using State::Change, State::EnterNextState;
    // Cuts the five letters of "State" from the name, so StateB is recorded as +B.
    void OnEnter() override { Owner().RecordCall("+" + Name().substr(5)); }
    void OnLeave(bool isShutdown) override { Owner().RecordCall("-" + Name().substr(5) + (isShutdown ? "!" : "")); }
};
struct StateA : Named {
    void OnUpdate(float elapsed, float) override
    {
        Owner().RecordCall(elapsed > 0 ? "a" : "a0");
        if (Owner().InA) Owner().InA(*this);
    }
};
struct StateB : Named {
    void OnEnter() override
    {
        Named::OnEnter();
        m_Scope.On<int>([this] { Owner().RecordCall("heard"); });
        if (Owner().EnteringB) Owner().EnteringB(*this);
    }
    void OnUpdate(float, float) override
    {
        Owner().RecordCall("b");
        if (Owner().InB) Owner().InB(*this);
    }
};
struct StateC : Named {
    void OnUpdate(float, float) override { Owner().RecordCall("c"); }
};

struct StateTest : RunTest {
    void SetUp() override
    {
        RunTest::SetUp();
        Owner.RecordCall = [this](const std::string& what) { RecordCall(what); };
        Machine.emplace(Owner, MachineScope);
        Machine->SetPreviousStateKey("Last");
        Machine->Start<StateA, StateB, StateC>();
    }
    // Ends the machine while the app and the owner still exist, because leaving a state calls
    // RecordCall of the owner.
    void TearDown() override { MachineScope.End(); }
    template <class S>
    static void Go(State<StateOwner>& from)
    {
        // StateA, StateB and StateC derive from Named, so the cast is valid; Named makes Change
        // public.
        static_cast<Named&>(from).Change<S>();
    }
    StateOwner Owner;
    Scope MachineScope;
    std::optional<StateMachine<StateOwner>> Machine;
};

}

TEST_F(StateTest, ChangeInOnUpdateTakesEffectImmediately)
{
    Owner.InA = [this](State<StateOwner>& a) {
        Go<StateB>(a);
        RecordCall("on");
        // State A has been left by now, but its Change still acts on the machine and replaces B
        // with C.
        Go<StateC>(a);
    };
    Frames(2);
    EXPECT_EQ(TakeCalls(), "+A a -A +B on -B +C c");
    EXPECT_EQ(Machine->Data().Get("Last", ""), "StateB");
}

TEST_F(StateTest, NextFollowsTheOrderOfStart)
{
    Owner.InA = Owner.InB = [](State<StateOwner>& state) { static_cast<Named&>(state).EnterNextState(); };
    Frames(3);
    EXPECT_EQ(TakeCalls(), "+A a -A +B b -B +C c");
}

TEST_F(StateTest, ChangeElsewhereWaitsForTheNextUpdate)
{
    // A change asked for in OnEnter waits: B still gets one update before C follows.
    Owner.EnteringB = [](State<StateOwner>& b) { Go<StateC>(b); };
    Scope scope;
    scope.On<float>([this] {
        Machine->Change<StateB>();
        RecordCall("asked");
    });
    Fire(1.f);
    Frames(2);
    EXPECT_EQ(TakeCalls(), "+A asked -A +B b -B +C c"); // a step delivers events before it updates states
    Fire(1);
    Frames();
    EXPECT_EQ(TakeCalls(), "c"); // state B has ended, so its event handler was not called
}

TEST_F(StateTest, UpdatesWithoutGameTimeInAPause)
{
    Frames();
    The<Clock>().Pause();
    Frames(2);
    The<Clock>().Resume();
    Frames();
    EXPECT_EQ(TakeCalls(), "+A a a0 a0 a");
    MachineScope.End();
    Frames();
    EXPECT_EQ(TakeCalls(), "-A!");
}

TEST_F(StateTest, EndingTheMachineInOnLeaveEntersNoState)
{
    Owner.InA = [](State<StateOwner>& a) { Go<StateB>(a); };
    Owner.RecordCall = [this](const std::string& what) {
        RecordCall(what);
        // Ends the machine between leaving A and entering B; neither +B nor a second leave marked
        // with ! may follow.
        if (what == "-A") MachineScope.End();
    };
    Frames(3);
    EXPECT_EQ(TakeCalls(), "+A a -A");
}

TEST_F(StateTest, RescueReplacesAFailingState)
{
    Machine->SetRecovery([this](const std::string& message) {
        RecordCall(message);
        Machine->Change<StateC>();
    });
    Owner.InA = [](State<StateOwner>&) { Fail("no"); };
    Frames(4);
    EXPECT_EQ(TakeCalls(), "+A a a a no -A +C c"); // state A ends after three failed updates in a row
    EXPECT_NE(TakeError().find("no"), std::string::npos);

    Owner.EnteringB = [](State<StateOwner>&) { Fail("never"); };
    // The recovery runs right after the failed OnEnter, yet B is updated once, because the change
    // it asks for waits for the next update.
    Machine->Change<StateB>();
    Frames(2);
    EXPECT_EQ(TakeCalls(), "-C +B never b -B +C c"); // state B is replaced after one failed OnEnter
    TakeError();

    Owner.EnteringB = {};
    Owner.InB = Owner.InA;
    Machine->Change<StateA>();
    // Two failures are one short of the three that call the recovery, so a count carried over to B
    // would reach it there.
    Frames(2);
    Machine->Change<StateB>();
    Frames(1);
    EXPECT_EQ(TakeCalls(), "-C +A a a -A +B b"); // the two failures of state A are not counted for state B
    TakeError();
}
