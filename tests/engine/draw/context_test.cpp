/*
 * Draws a textured square into an offscreen target and checks single pixels, then checks that no
 * window opens without a screen. The drawing test goes through shader program, texture, geometry
 * and render target in the order a frame needs them, and reads the picture back after Finish.
 */
#include "engine/draw/program.h"
#include "tests/engine/base/base_test.h"
#include "tests/engine/draw/display.h"

using namespace engine;

namespace {

using DrawingTest = DisplayTest;

TEST_F(DrawingTest, DrawsTexturedTrianglesAtTheRightPixels)
{
    Program program("red",
                    "layout(location = 0) in vec2 place; out vec2 uv;"
                    "void main() { uv = place; gl_Position = vec4(place, 0.0, 1.0); }",
                    "uniform vec4 Tint; uniform sampler2D Picture; in vec2 uv; out vec4 color;"
                    "void main() { color = Tint * texture(Picture, uv); }");
    ASSERT_TRUE(program.IsReady());
    Texture grey(2, 1, PixelFormat::Color, "\xff\xff\xff\xff\x80\x80\x80\xff", Filter::Nearest);
    Geometry corner(8, {{0, 2, VertexAttribute::Type::Float, 0}});
    const Vec2 positions[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}}; // covers the upper right quarter of the target
    corner.SetVertices(positions, 4);
    // The corners run clockwise, which has to count as the front, because Cull::Back is set below.
    corner.SetIndices(std::initializer_list<uint32_t>{0, 1, 2, 0, 2, 3});

    for (int samples : {0, 4}) {
        RenderTarget target(8, 8, true, samples);
        target.Begin();
        const Color blue{0, 0, 1, 1};
        Clear(&blue);
        SetDrawState({Blend::None, Depth::Write, Cull::Back});
        program.Set("Tint", Color{1, 0, 0, 1});
        program.Set("Picture", grey, 3);
        corner.Draw();
        target.Finish();
        const Picture picture = ReadPicture();
        const auto at = [&](int x, int y) { return int(picture.Pixels[size_t(y * 8 + x) * 4]); };
        // The square covers columns 4 to 7 and rows 0 to 3. The centre of column 4 has u = 0.125
        // and reads the first texel, while column 7 has u = 0.875 and reads the second.
        EXPECT_EQ(at(4, 0), 255);
        EXPECT_EQ(at(7, 3), 128);
        EXPECT_EQ(at(3, 0), 0);
        EXPECT_EQ(at(4, 4), 0);
    }
}

TEST(Window, DoesNotOpenWithoutAScreen)
{
    if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) GTEST_SKIP() << "there is a screen";
    const char* known = std::getenv("SDL_VIDEODRIVER");
    // Copied, because unsetenv may invalidate the pointer that getenv returned.
    const std::string driver = known ? known : "";
    unsetenv("SDL_VIDEODRIVER");
    EXPECT_FALSE(OpenWindow());
    EXPECT_FALSE(HasDisplay());
    if (!driver.empty()) setenv("SDL_VIDEODRIVER", driver.c_str(), 1);
}

}
