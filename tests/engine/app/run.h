/*
 * Gives tests an engine that they drive frame by frame, while a log listener collects error lines
 * in Errors. A test takes the errors it expects with TakeError or clears them, since the
 * destructor reports what is left. It compares recorded calls with TakeCalls, which also empties
 * the list for the next comparison.
 */
#pragma once
#include "engine/app/app.h"
#include "engine/app/entity.h"
#include "engine/app/forms.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

// Runs the engine without a game and without a display. Fails if a test leaves a logged error in Errors.
struct RunTest : testing::Test {
    std::vector<std::string> Errors, Calls; // Calls: recorded by the test's own classes
    std::function<void(const engine::LogLine&)> PreviousListener =
        engine::ListenToLog([this](const engine::LogLine& line) {
            if (line.Severity == engine::Level::Error) Errors.push_back(line.Text);
        });
    std::unique_ptr<engine::App> App;

    void Start(engine::RunOptions options = {})
    {
        options.HasWindow = false;
        // Tests draw the same random numbers in each run unless they set a seed.
        if (!options.Seed) options.Seed = 7;
        App = std::make_unique<engine::App>(options);
    }
    void SetUp() override { Start(); }
    ~RunTest() override
    {
        // The engine ends while the listener is still set, so errors logged during shutdown count
        // too.
        App = nullptr;
        engine::ListenToLog(PreviousListener);
        EXPECT_TRUE(Errors.empty()) << Errors.front();
    }

    void Frames(int count = 1, float seconds = 1 / 60.f)
    {
        while (count-- > 0) App->Frame(seconds);
    }
    void RecordCall(const std::string& what) { Calls.push_back(what); }
    std::string TakeCalls() { return engine::Join(std::exchange(Calls, {}), " "); }
    std::string TakeError()
    {
        const std::string first = Errors.empty() ? "" : Errors.front();
        if (!Errors.empty()) Errors.erase(Errors.begin());
        return first;
    }
};
