#pragma once
#include "engine/draw/context.h"
#include "tests/engine/base/beat.h"

#include <cstdlib>
#include <SDL.h>

// The driver stays loaded: the leak checker takes what an unloaded one kept for a leak of ours.
inline void KeepDriver()
{
    static const int kept = SDL_GL_LoadLibrary(nullptr);
    static_cast<void>(kept);
}

// Pictures without a screen. Where there is no graphics driver at all the test is skipped, and says so.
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
        if (engine::HasDisplay()) engine::OpenWindow(); // the usual size, which tests without a window keep
        engine::CloseWindow();
    }
};
