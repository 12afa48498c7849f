/*
 * Drives a world frame by frame without a game, with physics before the components in each step.
 */
#pragma once
#include "engine/world/world.h"
#include "tests/engine/base/base_test.h"

// Base of tests that need a world, but no complete game.
struct WorldTest : BaseTest {
    engine::World& World = engine::The<engine::World>();

    void Step(int count = 1)
    {
        using namespace engine;
        for (int i = 0; i < count; ++i) {
            // The frame lasts as long as one fixed step, so Step(3) runs three steps.
            The<Clock>().BeginFrame(Clock::StepSeconds);
            while (The<Clock>().NextStep()) {
                World.StepPhysics(Clock::StepSeconds);
                World.Step(Clock::StepSeconds);
                World.LateStep(Clock::StepSeconds);
            }
            The<Clock>().EndSteps();
            World.EndFrame();
        }
    }
};
