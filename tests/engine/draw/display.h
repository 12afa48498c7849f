#pragma once
#include "engine/draw/context.h"
#include "tests/engine/base/base_test.h"

#include <cstdlib>
#include <SDL.h>

// Keeps the graphics driver loaded until the program ends. The leak checker would otherwise report the driver's
// memory.
inline void KeepDriver()
{
    static const int kept = SDL_GL_LoadLibrary(nullptr);
    static_cast<void>(kept);
}

// Base of tests that draw without a screen. Without a graphics driver these tests are skipped with a message.
struct DisplayTest : BaseTest {
    void SetUp() override
    {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        if (!engine::OpenWindow({"test", 720, 1440, true})) GTEST_SKIP() << "no graphics driver";
        KeepDriver();
    }
    void TearDown() override
    {
        engine::EndServices();
        if (engine::HasDisplay()) engine::OpenWindow(); // restores the window's default size before it closes
        engine::CloseWindow();
    }
};
