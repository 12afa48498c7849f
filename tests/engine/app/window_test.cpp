#include "engine/app/app.h"
#include "engine/base/files.h"
#include "tests/engine/draw/display.h"

using namespace engine;

TEST(AppWindow, OpensWithItsLastSize)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    if (!OpenWindow({"test", 720, 1440, true})) GTEST_SKIP() << "no graphics driver";
    KeepDriver();
    CloseWindow();
    const TemporaryFolder data;
    // Returns the size in which the window opens. Then the player changes it.
    const auto run = [&](int width, int height) {
        const App app({.DataFolder = data.Path});
        const Vec2 size = app.WindowSize();
        OpenWindow({.Width = width, .Height = height});
        return size;
    };
    const Vec2 first = run(500, 600);
    EXPECT_EQ(run(9000, 600), Vec2(500, 600));
    EXPECT_EQ(run(40, 600), first) << "wider than the screen";
    EXPECT_EQ(run(500, 600), first) << "too small to find";
}
