/*
 * Places scene components in a running game, lets time pass and checks what they did to cameras,
 * texts, particles and other objects. Most tests start a battle with Props, describe their objects
 * as JSON for Put, and then alternate between an action, a call of Run and expectations. Nothing
 * reacts until Run advances the game, so the durations matter: many are chosen to fall before,
 * during or after a blend or cutscene. The recruit box is loaded from the game's assets instead
 * and also saves pictures.
 */
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/model_view.h"
#include "engine/input/input.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/scene/camera_moves.h"
#include "game/scene/clip_controls.h"
#include "game/scene/recruit_box.h"
#include "game/scene/scene_fx_controls.h"
#include "game/unused/camera_fades.h"
#include "game/unused/camera_scripts.h"
#include "game/unused/cutscene_props.h"
#include "game/unused/lobby_lights.h"
#include "game/unused/particle_controls.h"
#include "game/unused/small_scripts.h"
#include "tests/engine/draw/model_view_picture.h"
#include "tests/game/battle/battle_game.h"
#include "tests/pack/folder.h"

using namespace battles;
using engine::SceneObject;

namespace {

// A battle in which tests can place objects.
struct Props : BattleGame {
    Props() { Fight(1011); }
    // Makes an object from JSON: "at" is its position, "has" lists components with their fields,
    // and "in" holds its children. The world owns the result, so a game must exist first and the
    // reference ends with the object.
    static SceneObject& Put(const std::string& text)
    {
        return The<engine::World>().Make(*engine::Template::Read("test", text));
    }
    void Walk(Vec3 position)
    {
        Battle().BattleRoleGroup().AllRoleChangePosition(position);
        // Triggers need some steps to notice the new position. These 0.2 seconds also count
        // towards any blend that the move starts.
        Run(0.2f);
    }
};

}

TEST(SceneScripts, CameraFollowsRoadDirection)
{
    Props game;
    auto& cameras =
        Props::Put(R"({"name":"Mix","has":[["MixingCamera",{}],["CMMixingSwitch",{"tweenDuration":0.5}]]})");
    Props::Put(
        R"({"name":"Left","at":[0,0,8],"has":[["BoxCollider",{"size":[6,3,2],"trigger":true}],["CMMixDirectionL",{}]]})");
    Props::Put(
        R"({"name":"Front","at":[0,0,-9],"has":[["BoxCollider",{"size":[6,3,2],"trigger":true}],["CMMixDirectionF",{}]]})");
    // Reads the weights anew at each call. Camera 0 belongs to the front direction and camera 1 to
    // the left one.
    const auto weights = [&] {
        const auto& mix = cameras.Need<engine::MixingCamera>();
        return std::vector{mix.Weight(0), mix.Weight(1), mix.Weight(2)};
    };
    game.Run(1);
    EXPECT_EQ(weights(), (std::vector{1.f, 0.f, 0.f}));
    game.Walk({0, 0, 8});
    game.Run(0.6f);
    EXPECT_EQ(weights(), (std::vector{0.f, 1.f, 0.f}));
    game.Walk({0, 0, -9});
    // Walk has run for 0.2 of the 0.5 seconds, so both cameras still have weight. The next 0.6
    // seconds complete the blend.
    EXPECT_GT(weights()[0], 0);
    EXPECT_GT(weights()[1], 0) << "the cameras blend";
    game.Run(0.6f);
    EXPECT_EQ(weights(), (std::vector{1.f, 0.f, 0.f}));
}

TEST(SceneScripts, FadeHidesSceneChange)
{
    Props game;
    auto& camera = *engine::Camera::Main();
    // The main camera may already have effects, so the test compares with this count instead of
    // with 0 and 1.
    const size_t effects = camera.Effects().size();
    std::string log;
    camera.Object().Add<CameraTransition>().StartFadeScene([&] { log += "shrink "; }, [&] { log += "magnify"; });
    game.Run(0.4f);
    EXPECT_EQ(log, "");
    EXPECT_EQ(camera.Effects().size(), effects + 1);
    // The first callback comes between 0.4 and 0.6 seconds, when the picture is covered and the
    // scene can be changed. The second follows as the picture opens again.
    game.Run(0.2f);
    EXPECT_EQ(log, "shrink ");
    game.Run(1);
    EXPECT_EQ(log, "shrink magnify");
    EXPECT_EQ(camera.Effects().size(), effects) << "the effect is removed after the fade";
}

TEST(SceneScripts, FollowCameraMovesToBoss)
{
    Props game;
    auto& boss = Props::Put(R"({"name":"Boss","at":[0,0,30],"turn":[0,180,0]})");
    auto& camera = Props::Put(R"({"name":"Eye","at":[0,7,0],"has":[["FollowCamera",{}]]})").Need<FollowCamera>();
    camera.SetTarget(&boss);
    game.Run(0.1f);
    // The camera stands 20 above the target and 20 before it: 30 − 20 = 10 in Z.
    EXPECT_LT(Distance(camera.Object().Position(), {0, 20, 10}), 0.01f);
    int position = 0;
    camera.SetBoss(&boss, [&] { ++position; });
    // SetBoss moves the camera at once, before any step runs, to 15 before the boss. From there it
    // glides to 10 before it at a height of 2.
    EXPECT_LT(Distance(camera.Object().Position(), {0, 20, 15}), 0.01f);
    game.Run(1.1f);
    // The callback reports the end of the move. It must come once, between 1.1 and 1.5 seconds
    // after SetBoss.
    EXPECT_EQ(position, 0);
    game.Run(0.4f);
    EXPECT_EQ(position, 1);
    EXPECT_LT(Distance(camera.Object().Position(), {0, 2, 20}), 0.01f);
}

TEST(SceneScripts, PropsReactToHero)
{
    Props game;
    // Children are placed relative to the parent at Z = 9, so the vase is at 9 and the crate
    // starts at 9 + 30 = 39. The particles do not play on their own, so only the collision can
    // start them.
    auto& scene = Props::Put(R"({"name":"Props","at":[0,0,9],"in":[
        {"name":"Vase","has":[["BoxCollider",{"size":[3,2,2],"trigger":true}],["MeshRenderer",{"model":"Pieces/crate"}],
            ["ClipCollision",{"ps":"Pieces"}]],
         "in":[{"name":"Pieces","has":[["ParticleSystem",{"burst":5,"life":5,"playsOnAwake":false}]]}]},
        {"name":"Clock","has":[["Text3D",{}],["TimeControl",{"totilTime":125}]]},
        {"name":"Score","has":[["Text3D",{}],["NumberJump",{"maxNum":25}]]},
        {"name":"Crate","at":[0,5,30],"has":[["HitFly",{"velocity":[0,0,-4]}]]}]})");
    auto& vase = *scene.Find("Vase");
    game.Run(1.1f);
    // Of the 125 seconds 123 are shown after 1.1 seconds, which is 2 × 60 + 3.
    EXPECT_EQ(scene.Find("Clock")->Need<engine::Text3D>().Text(), "00'02'03");
    EXPECT_EQ(scene.Find("Score")->Need<engine::Text3D>().Text(), "26") << "the last step may pass the target";
    // At 4 metres per second the crate should be near 39 − 4.4 = 34.6, well below the limit.
    EXPECT_LT(scene.Find("Crate")->Position().Z, 37);
    EXPECT_TRUE(vase.Need<engine::MeshRenderer>().IsEnabled());
    // This is the vase's position, so the hero enters its trigger. The check above shows that the
    // vase was still whole until then.
    game.Walk({0, 0, 9});
    EXPECT_FALSE(vase.Need<engine::MeshRenderer>().IsEnabled());
    EXPECT_TRUE(vase.Find("Pieces")->Need<engine::ParticleSystem>().IsPlaying());
}

TEST(SceneScripts, ParticlesFollowFlowMap)
{
    // Declared before the game, so the folder is deleted only after the game that has it mounted
    // is gone.
    TestFolder pictures; // contains a flow map of one pixel, which moves particles east and slightly south
    ASSERT_TRUE(engine::SavePng({1, 1, {255, 64, 0, 255}}, (pictures.Path / "Flow.png").string()));
    Props game;
    The<engine::Assets>().Mount(pictures.Path.string());
    auto& dust = Props::Put(R"({"name":"Dust","has":[
        ["ParticleSystem",{"burst":3,"life":9,"shape":"sphere","radius":0.5}],
        ["ParticleFlowMap",{"flowMap":"Flow.png","Size":[4,4,4],"Strength":2,"Boundary":true}]]})");
    game.Run(0.5f);
    auto& particles = dust.Need<engine::ParticleSystem>();
    ASSERT_EQ(particles.Live().size(), 3u);
    for (const engine::Particle& particle : particles.Live()) {
        // Red gives X and green gives Z, each mapped from 0…255 to −1…1 and multiplied by the
        // strength. Red 255 gives 1 × 2 = 2, and green 64 gives about −0.498 × 2 = −1.
        EXPECT_NEAR(particle.Velocity.X, 2, 0.01f);
        EXPECT_NEAR(particle.Velocity.Z, -1, 0.02f);
    }
    // At 2 metres per second the particles have now gone about 5 metres, past the edge of the map
    // of size 4. Their life of 9 seconds is not over, so age cannot be what removed them.
    game.Run(2);
    EXPECT_EQ(particles.Live().size(), 0u) << "particles outside the picture are removed";
}

namespace {
void SavePicture(const engine::ModelView& stage, const std::string& file)
{
    EXPECT_TRUE(engine::SavePng(PictureOf(stage), file));
}
}

// The recruit box falls and waits for a touch. Saves build/pictures/box_….png.
TEST(SceneScripts, RecruitBoxWaitsForTouch)
{
    TestGame game({.HasPicture = true});
    const auto object =
        The<engine::Assets>().LoadNow<engine::Template>("Assets/GameMain/Prefabs/Arts/3DUI/3DUI_Recruit.object");
    ASSERT_TRUE(object);
    using EventType = engine::InputEvent::Type;
    // Press and release are fed separately with steps between them, so the game sees both. One
    // touch takes 0.1 seconds of the cutscene.
    const auto touch = [&game] {
        The<engine::Input>().Feed({.Kind = EventType::TouchDown, .Position = {360, 700}});
        game.Run(0.05f);
        The<engine::Input>().Feed({.Kind = EventType::TouchUp, .Position = {360, 700}});
        game.Run(0.05f);
    };
    for (const auto quality : {QualityEnum::N, QualityEnum::SP}) {
        engine::ModelView stage(720, 1280);
        stage.SetBackground({0.08f, 0.1f, 0.15f, 1}); // light is invisible in front of a transparent background
        // Draws the stage now and saves it. The quality is part of the file name, so the two boxes
        // do not overwrite each other's pictures.
        const auto look = [&](const char* what) {
            stage.RequestDrawing();
            The<engine::Drawing>().Draw();
            SavePicture(stage, Format("build/pictures/box_{0}_{1}.png", int(quality), what));
        };
        SceneObject& box = The<engine::World>().Make(*object.Get(), &stage.Root());
        box.SetLayer(engine::ModelView::Layer(), true);
        auto& cutscene = box.Need<engine::Timeline>();
        int over = 0;
        box.Need<ClipRecruitQuality>().SetQuality(quality);
        // Open only starts the cutscene. IsOpen stays false until a touch is accepted, and the
        // callback must not run before the cutscene ends.
        box.Need<ClipPlayManager>().Open([&over] { ++over; });
        game.Run(1);
        touch();
        EXPECT_FALSE(box.Need<ClipPlayManager>().IsOpen()) << "ignores early touches";
        // With the first second and the early touch this makes 2.3 seconds, by which time the
        // cutscene has paused itself.
        game.Run(1.2f);
        EXPECT_TRUE(cutscene.IsPaused()) << "waits for a touch";
        look("waits");
        touch();
        EXPECT_TRUE(box.Need<ClipPlayManager>().IsOpen());
        EXPECT_FALSE(cutscene.IsPaused());
        EXPECT_FALSE(box.Find("Glow")->IsSelfActive());
        EXPECT_EQ(over, 0);
        if (quality == QualityEnum::N) {
            touch(); // skips the rest of the cutscene in which the box opens
        } else {
            game.Run(0.1f);
            look("opens");
            game.Run(0.4f);
            look("shines");
            // Without a second touch the cutscene plays to its end, 2 seconds after the box
            // opened. Both branches must lead to exactly one callback.
            game.Run(1.5f);
        }
        EXPECT_EQ(over, 1);
        EXPECT_FALSE(cutscene.IsPlaying());
    }
}

TEST(SceneScripts, TestFigureFollowsPointer)
{
    Props game;
    auto& figure = Props::Put(R"({"name":"Figure","at":[5,0,5],"has":[["PlayerControlTest",{}]]})");
    using EventType = engine::InputEvent::Type;
    auto& input = The<engine::Input>();
    input.Feed({.Kind = EventType::TouchDown, .Position = {360, 400}});
    game.Run(0.1f);
    // A press alone only sets the starting point. The figure moves once the pointer has left it.
    EXPECT_EQ(figure.Position(), Vec3(5, 0, 5));
    input.Feed({.Kind = EventType::TouchMove, .Position = {360, 500}});
    // The pointer moved by 100 in Y only, so the figure walks along Z. It keeps walking while the
    // pointer rests: 60 steps of 0.1 metres lead from 5 to 11, and the tolerance allows for three
    // steps.
    game.Run(1);
    EXPECT_LT(Distance(figure.Position(), {5, 0, 11}), 0.3f) << "0.1 metres per step, away from the camera";
    input.Feed({.Kind = EventType::TouchUp, .Position = {360, 500}});
    game.Run(0.1f);
    // The position is taken after a short run, so that the release has been handled before
    // standing still is checked.
    const Vec3 position = figure.Position();
    game.Run(0.5f);
    EXPECT_EQ(figure.Position(), position);
}

// Every component for scenes can be created with default values, run and be destroyed.
TEST(SceneScripts, ComponentsWorkWithoutOtherObjects)
{
    Props game;
    for (const char* one : {"AutoSize",           "CGControl",          "CityPrefabLightSet",    "ClipCameraCullMask",
                            "ClipCollision",      "ClipZombieAnim",     "CustomLineControl",     "DecalRTSet",
                            "FollowCamera",       "FollowCameraPoint",  "LookatPointAnim",       "LookCamera",
                            "MainLightDir",       "MainUIGlobalSet",    "MainUIMultiLits",       "PrefabCombineMesh",
                            "RandomInstanceAnim", "RoomArtsSetting",    "TimeLineActiveControl", "VolumeLightDir",
                            "CustomLightMap",     "PreDealShaderWarmUp"}) {
        SceneObject& made = Props::Put(R"({"name":"One","has":[[")" + std::string(one) + R"(",{}]]})");
        // Gives the component time to start and run some steps before it is destroyed, so that its
        // whole life is covered.
        game.Run(0.1f);
        made.Destroy();
    }
    game.Run(0.1f); // a logged error fails the test
}
