/*
 * Draws small scenes offscreen and judges them by the brightness of a few pixels, comparing
 * pictures taken before and after one change. The fixture supplies a camera that looks straight
 * down, a grey ground and a Draw that renders a frame and reads it back. Most tests reopen the
 * window at 200 × 200, so the middle of the picture is pixel 100, 100. Shadows, lamps, hidden
 * figures, crowds, effects, missing shaders and model views are covered.
 */
#include "engine/draw/drawing.h"
#include "engine/draw/model_view.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/world/world.h"
#include "tests/engine/draw/display.h"
#include "tests/engine/draw/model_view_picture.h"

using namespace engine;

namespace {

struct SceneDrawingTest : DisplayTest {
    // Returns the mean of red, green and blue, from 0 to 255. A pixel takes four bytes, and alpha
    // is ignored.
    static float Brightness(const Picture& picture, int x, int y)
    {
        const uint8_t* pixel = &picture.Pixels[size_t(y * picture.Width + x) * 4];
        return float(pixel[0] + pixel[1] + pixel[2]) / 3;
    }
    static Picture Draw()
    {
        The<Drawing>().Draw();
        return ReadPicture();
    }
    Camera& Above() // 20 m above the ground, looking down
    {
        SceneObject& eye = World.Make("eye");
        eye.SetPosition({0, 20, 0});
        eye.SetRotation(Euler(90, 0, 0));
        return eye.Add<Camera>();
    }
    MeshRenderer& Ground(float grey)
    {
        SceneObject& ground = World.Make("ground");
        ground.SetScale({40, 1, 40});
        auto& stones = ground.Add<MeshRenderer>();
        stones.SetMesh(The<Meshes>().Quad());
        stones.OwnMaterial().Set("_Color", Color{grey, grey, grey, 1});
        return stones;
    }
    // The member has the same name as its type, so the type needs its namespace here. The
    // reference is valid until TearDown ends the services.
    engine::World& World = The<engine::World>();
};

// A pillar on the ground, seen from above. Checks that it casts a shadow, that night is darker, and that a lamp
// brightens the ground.
TEST_F(SceneDrawingTest, PillarCastsAShadowAndLampsBrightenTheNight)
{
    OpenWindow({"test", 200, 200, true});
    SceneObject& sun = World.Make("sun");
    sun.SetRotation(Euler(45, 90, 0)); // the sun shines towards the right
    auto& light = sun.Add<Light>();
    Above().SetFov(30); // the camera shows ±5.4 m of the ground
    Ground(0.25f);
    const Picture empty = Draw();

    // Only the top face of the pillar: a square of 1 m at a height of 2 m.
    const Vec3 points[] = {{-0.5f, 2, -0.5f}, {-0.5f, 2, 0.5f}, {0.5f, 2, 0.5f}, {0.5f, 2, -0.5f}};
    auto& pillar = World.Make("pillar");
    pillar.Add<MeshRenderer>().SetMesh(Mesh::Make(points, std::initializer_list<uint32_t>{0, 1, 2, 0, 2, 3}));
    const Picture day = Draw();
    // 2 / 5.36 * 100 is 37, so the shadow is checked at column 137. Its mirror image, column 63,
    // lies towards the sun and must stay as bright as before.
    const int shadow = 100 + int(2 / 5.36f * 100), middle = 100; // the shadow is as long as the pillar is high: 2 m
    EXPECT_LT(Brightness(day, shadow, middle), Brightness(empty, shadow, middle) * 0.8f);
    EXPECT_NEAR(Brightness(day, 200 - shadow, middle), Brightness(empty, 200 - shadow, middle), 3);

    light.SetIntensity(0.2f);
    The<Drawing>().GetEnvironment().Ambient = {0.2f, 0.25f, 0.35f, 1};
    const Picture night = Draw();
    EXPECT_LT(Brightness(night, 40, 40), Brightness(day, 40, 40) * 0.6f);
    // One lamp is set and the other entries stay zero. At x = -3 and z = 3 it stands above pixel
    // 44, 44, because 3 / 5.36 * 100 is 56. Pixel 180, 180 is about 10 m away from it and must not
    // change.
    Vec4 lamps[10]{{-3, 3, 3, 0}}, colors[10]{{1, 0.7f, 0.3f, 6}};
    The<Shaders>().Set("_LitPosList", lamps);
    The<Shaders>().Set("_LitColList", colors);
    The<Shaders>().Set("_LitCount", 1);
    const Picture lit = Draw();
    EXPECT_GT(Brightness(lit, 44, 44), Brightness(night, 44, 44) * 1.5f);
    EXPECT_NEAR(Brightness(lit, 180, 180), Brightness(night, 180, 180), 2);
}

TEST_F(SceneDrawingTest, FiguresShowThroughHousesButNotThroughTheGround)
{
    OpenWindow({"test", 200, 200, true});
    Above().SetFov(30);
    const auto plate = [&](const char* name, float height, float size, const char* look) -> SceneObject& {
        SceneObject& object = World.Make(name);
        object.SetPosition({0, height, 0});
        object.SetScale({size, 1, size});
        auto& renderer = object.Add<MeshRenderer>();
        renderer.SetMesh(The<Meshes>().Quad());
        renderer.SetSharedMaterial(Material::Make(look));
        return object;
    };
    plate("roof", 4, 8, "Scenery").Get<MeshRenderer>()->OwnMaterial().Set("_Color", Color{0.1f, 0.1f, 0.1f, 1});
    const Picture alone = Draw();
    const float roof = Brightness(alone, 100, 100);
    SceneObject& figure = plate("figure", 1, 2, "Figure");
    EXPECT_NEAR(Brightness(Draw(), 100, 100), roof, 2);
    The<Shaders>().Switch("ShowsHidden", true);
    EXPECT_GT(Brightness(Draw(), 100, 100), roof + 30);
    EXPECT_NEAR(Brightness(Draw(), 20, 20), Brightness(alone, 20, 20), 2); // pixels outside the figure do not change
    // The same figure, lowered from 1 m to 0.1 m, counts as hidden by the ground and must not show
    // through, although the switch is still on.
    figure.SetPosition({0, 0.1f, 0});
    EXPECT_NEAR(Brightness(Draw(), 100, 100), roof, 2);
    The<Shaders>().Switch("ShowsHidden", false);
}

TEST_F(SceneDrawingTest, CrowdsNeedOneDrawCallAndEffectsCoverThePicture)
{
    OpenWindow({"test", 200, 200, true});
    Camera& camera = Above();
    Draw();
    ShowFrame();
    Draw();
    // Taken from the second frame, so that work done only in the first one does not count.
    // ShowFrame separates the frames, and the crowd may add exactly one call to this number.
    const int before = DrawCalls();
    ShowFrame();

    std::vector<CrowdInstance> crowd(500);
    // Places 20 figures in each of 25 rows. The division i / 20 is meant to drop the remainder, so
    // that a row shares one z, from -12 to 12.
    for (size_t i = 0; i < crowd.size(); ++i)
        crowd[i].SetTransform(Matrix::Of({float(i % 20) - 10, 0, float(i / 20) - 12}, {}));
    const MaterialRef material = Material::Make("Figure");
    Scope scope;
    // The function refers to `crowd` and `material`, so both are declared before the scope and
    // outlive it. Ending the scope takes the crowd out of the next picture.
    The<Drawing>().BeforeFrame(scope, [&] { DrawCrowd(The<Meshes>().Quad(), material, crowd); });
    const Picture drawn = Draw();
    EXPECT_EQ(DrawCalls(), before + 1);
    scope.End();
    EXPECT_GT(std::abs(Brightness(drawn, 100, 100) - Brightness(Draw(), 100, 100)), 5);

    Scope effects;
    const MaterialRef circle = Material::Make("Circle");
    circle->Set("_Radius", 0.2f);
    camera.AddEffect(effects, circle);
    // The circle leaves the middle visible and blackens the edge, here column 5.
    const Picture closing = Draw();
    EXPECT_GT(Brightness(closing, 100, 100), 30);
    EXPECT_LT(Brightness(closing, 5, 100), 3);
    effects.End();
    EXPECT_GT(Brightness(Draw(), 5, 100), 30);

    // Glass reads the picture behind it, blurred four times.
    camera.SetBlurredCopies(true);
    World.Make("pane").Add<Sprite>();
    EXPECT_GT(Brightness(Draw(), 5, 100), 30);
    const TextureRef& blurred = The<Shaders>().Get("_GrabBlurTexture_2").Texture();
    ASSERT_TRUE(blurred);
    // Integer division: 200 / 16 is 12.
    EXPECT_EQ(blurred->Width(), 200 / 16);
}

TEST_F(SceneDrawingTest, MissingShaderIsReportedOnceAndKeepsTheOldLook)
{
    OpenWindow({"test", 200, 200, true});
    Camera& camera = Above();
    Draw();
    std::vector<std::string> log;
    // The listener refers to the local `log`, so the previous one has to be restored before the
    // test ends.
    const auto previous = ListenToLog([&](const LogLine& line) { log.push_back(line.Text); });
    MeshRenderer& stones = Ground(0.9f);
    const Picture whole = Draw();

    Scope effects;
    // Uses the missing name in four ways: a shared material, an own material, a camera effect and
    // a replacement. The second round makes new materials and draws again, and still only one line
    // may be logged.
    for (int i = 0; i < 2; ++i) {
        stones.SetSharedMaterial(Material::Make("No such shader"));
        stones.OwnMaterial().SetShader("No such shader");
        camera.AddEffect(effects, Material::Make("No such shader"));
        camera.SetReplacement("No such shader");
        // Compares the pictures byte by byte, so the failed changes must not alter a single pixel.
        EXPECT_EQ(Draw().Pixels, whole.Pixels);
    }
    ListenToLog(previous);
    ASSERT_EQ(log.size(), 1u);
    EXPECT_EQ(log.front(), "there is no shader No such shader");
}

TEST_F(SceneDrawingTest, ModelViewIsUprightAndTransparent)
{
    ModelView view(64, 64);
    view.SetCamera({0, 0, 5}, {}, 60);
    // Corners of a rectangle that covers the upper half of the picture and faces the camera.
    const Vec3 points[] = {{-1, 0, 0}, {1, 0, 0}, {1, 2, 0}, {-1, 2, 0}};
    // Belongs to the view's own root, so it is drawn into the view's picture.
    auto& sheet = World.Make("sheet", &view.Root());
    sheet.Add<MeshRenderer>().SetMesh(Mesh::Make(points, std::initializer_list<uint32_t>{0, 1, 2, 0, 2, 3}));
    The<Drawing>().Draw();
    const Picture picture = PictureOf(view);
    // Reads alpha in the middle column, 12 rows above and 12 rows below the middle. The sheet
    // fills only the upper place, so an upside-down picture would swap the two values.
    EXPECT_EQ(picture.Pixels[size_t(20 * 64 + 32) * 4 + 3], 255) << "the first row is the top row";
    EXPECT_EQ(picture.Pixels[size_t(44 * 64 + 32) * 4 + 3], 0);
}

}
