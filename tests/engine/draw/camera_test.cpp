#include "engine/draw/camera.h"
#include "engine/draw/camera_rig.h"
#include "engine/draw/drawing.h"
#include "tests/engine/world/world_test.h"

using namespace engine;

namespace {

struct CameraTest : WorldTest {
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i) {
            Step();
            The<Drawing>().Draw();
        }
    }
    Camera& MainCamera = World.Make("camera").Add<Camera>();
};

TEST_F(CameraTest, ScreenPositionsConvertToWorldAndBack)
{
    MainCamera.Object().SetPosition({3, 16, -12});
    MainCamera.Object().SetRotation(Euler(52, 30, 0));
    for (const float size : {0.f, 8.f}) { // with and without perspective
        MainCamera.SetFov(60);
        MainCamera.SetOrthographicSize(size);
        const Vec3 ahead = MainCamera.Object().Position() + MainCamera.Object().Forward() * 20;
        EXPECT_LT(Distance(MainCamera.ToScreen(ahead), {360, 720, 20}), 0.01f);
        const Vec3 hero{2, 1, 4}, seen = MainCamera.ToScreen(hero);
        EXPECT_LT(Distance(MainCamera.ToWorld(seen), hero), 0.001f);
        const PointRay ray = MainCamera.RayAt({seen.X, seen.Y});
        EXPECT_LT(Length(Cross(hero - ray.Origin, ray.Direction)), 0.001f);
        // A point to the right of the hero, as seen by the camera, is further right on the screen. A point above the
        // hero is higher on the screen.
        EXPECT_GT(MainCamera.ToScreen(hero + MainCamera.Object().Right()).X, seen.X);
        EXPECT_GT(MainCamera.ToScreen(hero + Up).Y, seen.Y);
    }
    EXPECT_LT(MainCamera.ToScreen(MainCamera.Object().Position() - MainCamera.Object().Forward()).Z, 0);
}

TEST_F(CameraTest, SeesSpheresThatReachIntoThePicture)
{
    MainCamera.SetFov(90); // the picture is half as wide as high: ±45° vertically, ±26.6° horizontally
    EXPECT_TRUE(MainCamera.Sees({0, 9, 10}, 0.1f));
    EXPECT_FALSE(MainCamera.Sees({0, 11.5f, 10}, 1));
    EXPECT_TRUE(MainCamera.Sees({0, 11.3f, 10}, 1));
    EXPECT_FALSE(MainCamera.Sees({7, 0, 10}, 1));
    EXPECT_TRUE(MainCamera.Sees({7, 0, 10}, 2));
    EXPECT_FALSE(MainCamera.Sees({0, 0, -2}, 1));
}

TEST_F(CameraTest, CameraFollowsWithDampingInsideItsConfiner)
{
    SceneObject& hero = World.Make("hero");
    SceneObject& marker = World.Make("virtual");
    marker.SetRotation(Euler(52, 0, 0));
    auto& rig = marker.Add<VirtualCamera>();
    rig.SetFollow(&hero);
    rig.SetDistance(20);
    rig.SetDamping({1, 1, 1});
    const auto gap = [&] {
        return Distance(MainCamera.Object().Position(), hero.Position() - marker.Forward() * 20);
    };
    Frames(1);
    EXPECT_LT(gap(), 0.001f) << "the camera starts at its target position";
    hero.SetPosition({10, 0, 0});
    Frames(30);
    EXPECT_NEAR(gap(), 1, 0.05f); // after half of the damping time, a tenth of the distance is left
    Frames(30);
    EXPECT_NEAR(gap(), 0.1f, 0.01f);

    // The newest virtual camera is active. When it is destroyed, the previous one becomes active again, and the main
    // camera has its own field of view.
    SceneObject& other = World.Make("other");
    auto& cutscene = other.Add<VirtualCamera>();
    cutscene.SetFollow(&hero);
    cutscene.SetFov(46);
    Frames(1);
    EXPECT_LT(Distance(MainCamera.Object().Position(), {10, 0, -20}), 0.001f);
    EXPECT_EQ(MainCamera.Fov(), 46);
    other.Destroy();
    Frames(1);
    EXPECT_LT(gap(), 0.2f);
    EXPECT_EQ(MainCamera.Fov(), 60);

    SceneObject& room = World.Make("room");
    room.Add<BoxCollider>().SetSize({8, 100, 100});
    rig.SetConfiner(room.Get<Collider>());
    Frames(60);
    EXPECT_NEAR(MainCamera.Object().Position().X, 4, 0.001f);

    hero.Destroy();
    Frames(2);
    EXPECT_NEAR(MainCamera.Object().Position().X, 4, 0.001f);
}

TEST_F(CameraTest, MixesCamerasByWeightAndEndsShakes)
{
    SceneObject& mix = World.Make("mix");
    auto& mixing = mix.Add<MixingCamera>();
    for (const float x : {0.f, 10.f}) {
        SceneObject& child = World.Make("child", &mix);
        child.SetPosition({x, 0, 0});
        child.Add<VirtualCamera>();
    }
    const auto x = [&] { return MainCamera.Object().Position().X; };
    Frames(1);
    EXPECT_FLOAT_EQ(x(), 0);
    mixing.SetWeight(0, 1);
    mixing.SetWeight(1, 3);
    Frames(1);
    EXPECT_FLOAT_EQ(x(), 7.5f);
    mixing.SetWeight(0, 0);
    mixing.SetWeight(1, 0);
    Frames(1);
    EXPECT_FLOAT_EQ(x(), 7.5f);

    auto& impulse = mix.Add<ImpulseSource>();
    impulse.Fire();
    impulse.Fire();
    float max = 0;
    for (int i = 0; i < 17; ++i) {
        Frames(1);
        max = std::max(max, std::abs(x() - 7.5f));
    }
    EXPECT_GT(max, 0);
    EXPECT_LT(max, 0.16f);
    Frames(3);
    EXPECT_FLOAT_EQ(x(), 7.5f);

    impulse.Fire();
    Frames(2);
    const float shaken = x();
    for (int i = 0; i < 5; ++i) {
        The<Drawing>().Draw(); // during a pause there are frames without steps
        EXPECT_EQ(x(), shaken);
    }
}

}
