#pragma once
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"
#include "engine/base/routine.h"
#include "engine/base/scope.h"
#include "engine/base/timer.h"

#include <gtest/gtest.h>

#include <vector>

// Runs the engine's services without a game, in the same order as the game's main loop. Fails if an error was logged
// and the test has not removed it from Errors.
struct BaseTest : testing::Test {
    std::vector<std::string> Errors;
    std::function<void(const engine::LogLine&)> PreviousListener =
        engine::ListenToLog([this](const engine::LogLine& line) {
            if (line.Severity == engine::Level::Error) Errors.push_back(line.Text);
        });

    ~BaseTest() override
    {
        engine::EndServices();
        engine::ListenToLog(PreviousListener);
        engine::ResetLogOnce();
        EXPECT_TRUE(Errors.empty()) << Errors.front();
    }

    static void Frame(float seconds = 1 / 60.f)
    {
        using namespace engine;
        auto& clock = The<Clock>();
        clock.BeginFrame(seconds);
        The<Events>().RunGameThreadCalls();
        The<Assets>().Frame();
        The<Events>().Deliver();
        The<Timers>().Frame();
        The<Routines>().Frame();
        while (clock.NextStep()) {
            The<Events>().Deliver();
            The<Timers>().Step();
            The<Routines>().Step();
        }
        clock.EndSteps();
        The<Routines>().EndFrame();
    }

    static void Run(float seconds)
    {
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) Frame();
    }
};
