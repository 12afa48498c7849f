/*
 * Draws a full street scene, saves pictures of it and checks their brightness, red areas and draw
 * calls. Street() loads the scene and adds heroes, an elite, zombies and effects. The tests then
 * change style and weather, let the game run with Steps and call TakePicture, which draws, saves
 * and sums up the pixels. Comparisons are made between pictures of the same scene, so most limits
 * are ratios and not fixed brightness values.
 */
#include "engine/app/entity.h"
#include "engine/base/random.h"
#include "engine/base/registry.h"
#include "engine/draw/drawing.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/world/world.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/anim_gpu_component.h"
#include "game/battle/enemies/troupemesh_mgr.h"
#include "game/run/components.h"
#include "game/scene/lightning.h"
#include "game/scene/style_scenes_setting.h"
#include "tests/engine/draw/display.h"

using namespace game;
using namespace engine;

namespace {

struct StreetPictures : DisplayTest {
    Random Dice;

    // Runs whole frames in the order that the services depend on. Assets, events and routines come
    // first, then the fixed steps. Within a step, pending entities are shown before physics, and
    // animators run between Step and LateStep, so late code sees the new poses. BeginFrame gets
    // exactly one step length per round.
    static void Steps(int count)
    {
        for (int i = 0; i < count; ++i) {
            The<Clock>().BeginFrame(Clock::StepSeconds);
            The<Assets>().Frame();
            The<Events>().Deliver();
            The<Routines>().Frame();
            The<World>().Frame(Clock::StepSeconds);
            while (The<Clock>().NextStep()) {
                The<Entities>().ShowPending();
                The<World>().StepPhysics(Clock::StepSeconds);
                The<World>().Step(Clock::StepSeconds);
                The<Entities>().Update(Clock::StepSeconds, Clock::StepSeconds);
                The<Animators>().Step();
                The<World>().LateStep(Clock::StepSeconds);
            }
            The<Clock>().EndSteps();
            The<World>().EndFrame();
        }
    }
    static SceneObject& Put(const std::string& object, Vec3 position, float yaw, float size = 1)
    {
        const auto asset = The<Assets>().LoadNow<Template>("Assets/GameMain/" + object + ".object");
        // Names the object whose file is missing, before the empty asset would be dereferenced.
        if (!asset) Fail("there is no {0}", object);
        SceneObject& made = The<World>().Make(*asset.Get());
        made.SetPosition(position);
        made.SetRotation(Euler(0, yaw, 0));
        made.SetScale({size, size, size});
        return made;
    }
    static void Figure(const std::string& model, const char* clip, Vec3 position, float yaw,
                       const std::string& weapon)
    {
        SceneObject& figure = The<World>().Make(model);
        figure.SetPosition(position);
        figure.SetRotation(Euler(0, yaw, 0));
        if (model == "IronRam") figure.SetScale({1.7f, 1.7f, 1.7f});
        figure.Add<Animator>().SetModel(model);
        figure.Add<SkinnedRenderer>();
        figure.Add<Oval>();
        // The steps come after SetModel and before the clip is played and WeaponR is looked up,
        // since the weapon is attached to that child of the figure.
        Steps(2);
        figure.Get<Animator>()->Play(clip, 0, 0.3f);
        if (weapon.empty()) return;
        SceneObject& held = The<World>().Make(weapon, figure.Find("WeaponR"));
        held.Add<Animator>().SetModel(weapon);
        held.Add<SkinnedRenderer>();
    }
    void Zombie(const char* model, Vec3 position)
    {
        SceneObject& zombie = The<World>().Make(model);
        zombie.SetPosition(position);
        // Zombies face the origin, where the heroes stand, give or take 20 degrees.
        zombie.SetRotation(Euler(0, Yaw(-position) + Dice.Float(-20, 20), 0));
        auto& body = zombie.Add<Troupemesh>();
        body.SetPrototype(model);
        body.visible = true;
        body.bloodPosIndex = Dice.Float(0, 0.3f);
        body.PlayAnimation(Dice.Percent(60) ? "ZB001_Run_1" : "ZB001_Walk_2");
        // Advances the clip by 0 to 60 steps, so that zombies with the same animation are not all
        // in the same pose. Animation events on the way are ignored.
        for (int i = Dice.Int(0, 60); i > 0; --i) body.UpdateAnimation(Clock::StepSeconds, [](const auto&) {});
    }
    // Creates the scene with two heroes, an elite and a hundred zombies.
    StyleScenesSetting& Street()
    {
        The<Assets>().Mount("build/assets");
        RegisterComponents(The<Registry<Component>>());
        The<World>().BeginScene("Street_01");
        The<World>().MakeScene(*The<Assets>().LoadNow<Template>("Assets/GameMain/Scenes/Street_01.scene").Get());
        for (const char* model : {"ZB_Shambler", "ZB_Runner", "ZB_Bruiser"})
            The<AnimGPUComponent>().LoadAnimData(model);
        Steps(3);
        Figure("Role1001", "AimF", {-0.7f, 0, 0}, 8, "Weapon10010");
        Figure("Role1007", "AimF", {0.8f, 0, -0.6f}, -30, "Weapon10070");
        Figure("IronRam", "Run", {2.4f, 0, 9}, 195, "");
        // The first three entries keep the elite's surroundings free. They are not zombies, which
        // is why the loop runs to 103.
        std::vector<Vec3> taken{{2.4f, 0, 9}, {2.4f, 0, 10}, {2.4f, 0, 8}};
        // Adds 100 zombies, at least 1.1 metres apart: most in front of the heroes, some behind them.
        while (taken.size() < 103) {
            const Vec3 position{Dice.Float(-8, 8), 0, Dice.Float(-7.5f, 19)};
            const auto isClose = [&](Vec3 other) { return Distance(position, other) < 1.1f; };
            // A rejected position is simply drawn again, so the loop ends only while the area has
            // room. More zombies or a larger distance need a larger area.
            if (Length(position) < 4.2f || std::any_of(taken.begin(), taken.end(), isClose)) continue;
            const size_t i = taken.size();
            // The last digit of i selects the model: 0 to 6, 7 to 8 or 9. As i runs from 3 to 102,
            // this gives exactly 70, 20 and 10 zombies of the three kinds.
            Zombie(i % 10 < 7 ? "ZB_Shambler" : i % 10 < 9 ? "ZB_Runner" : "ZB_Bruiser", position);
            taken.push_back(position);
        }
        Put("Effects/ring_10014", {-0.7f, 0, 0}, 0);
        Steps(50);
        Put("Effects/bolt_100101", {-0.2f, 1, 3}, 8);
        Put("Effects/muzzle_10007", {-0.45f, 1.15f, 0.8f}, 8);
        Put("Effects/hit_20008", {-1.5f, 1, 6.2f}, 0);
        Put("Effects/crack_30001", {-3.4f, 0.6f, 8}, 0);
        SkillUtility::ShowSkillRange(0.25f, {2.4f, 0, 9}, SkillDamageCountType::SECTOR, 4, 360, Forward);
        // Only nine steps pass after the short effects are created, so that the pictures can still
        // catch them.
        Steps(9);
        return *The<World>().First<StyleScenesSetting>();
    }
    struct Statistics {
        double Light = 0;
        int Red = 0; // number of red pixels
    };
    static Statistics TakePicture(const std::string& name)
    {
        The<Drawing>().Draw();
        const Picture picture = ReadPicture();
        EXPECT_TRUE(SavePng(picture, "build/pictures/street_" + name + ".png"));
        Statistics statistics;
        for (size_t i = 0; i < picture.Pixels.size(); i += 4) {
            const uint8_t* pixel = &picture.Pixels[i];
            statistics.Light += pixel[0] + pixel[1] + pixel[2];
            // A pixel is red if its red exceeds both other channels by more than 40: (200, 150,
            // 90) counts, (200, 170, 90) does not. The sum is an int, so bright pixels do not wrap
            // around at 255.
            statistics.Red += pixel[0] > std::max(pixel[1], pixel[2]) + 40;
        }
        return statistics;
    }
};

// The same scene at three times of day. Saves build/pictures/street_….png.
TEST_F(StreetPictures, ByDayDuskAndNight)
{
    StyleScenesSetting& style = Street();
    ShowFrame(); // start counting draw calls
    double previous = 1e9;
    for (const auto& [time, name] :
         {std::pair(SceneStyle::Daytime, "day"), {SceneStyle::Dusk, "dusk"}, {SceneStyle::Night, "night"}}) {
        style.SetSceneStyle(time);
        Steps(1);
        // The difference is used because the counter may already hold calls from the steps before
        // the picture.
        const int before = DrawCalls(); // draw calls in this frame so far
        const double light = TakePicture(name).Light;
        EXPECT_LT(DrawCalls() - before, 150);
        ShowFrame();
        EXPECT_LT(light, previous) << name << " is darker than what came before";
        previous = light;
    }
}

// The scene in each weather. A red warning on the ground stays red.
TEST_F(StreetPictures, InEachWeather)
{
    StyleScenesSetting& style = Street();
    style.SetWeatherStart(true);
    std::map<std::string, double> lights;
    for (const std::string weather : {"Mist", "Rain", "Storm", "Snow"}) {
        style.SetIWeather("Weather" + weather);
        for (const SceneStyle time : {SceneStyle::Daytime, SceneStyle::Dusk, SceneStyle::Night}) {
            style.SetSceneStyle(time);
            Steps(100);
            SkillUtility::ShowSkillRange(1, {2.4f, 0, 7}, SkillDamageCountType::SECTOR, 4, 360, Forward);
            Steps(50);
            const Statistics statistics = TakePicture(Format("{0}_{1}", weather, engine::NameOf(time)));
            // Only checked by day: at dusk and at night, many pixels are red even without a red warning area.
            EXPECT_TRUE(time != SceneStyle::Daytime || statistics.Red > 40000) << weather;
            // Each time of day overwrites the last one, so the night's brightness remains. The
            // comparisons with lightning and between snow and rain below all use it.
            lights[weather] = statistics.Light;
            ShowFrame();
        }
        if (!style.CurrWeather()->isFlash) continue;
        style.SetWeatherFlash(true);
        // Waits for a flash close to its peak, but for 60 steps at most, so a missing flash makes
        // the check below fail instead of hanging the test.
        for (int i = 0; i < 60 && The<Shaders>().Get("_FlashTime").Float() < 0.9f; ++i) Steps(1);
        EXPECT_GT(TakePicture("lightning").Light, lights[weather] * 1.3);
        style.SetWeatherFlash(false);
        Steps(60);
        // Called for its effect, not for its result: it starts the other lightning, which must
        // brighten the picture while the weather's own flashes are off.
        The<World>().First<Lightning>()->isLightning();
        Steps(5);
        EXPECT_GT(TakePicture("lightning_far_away").Light, lights[weather] * 1.3);
        Steps(60);
    }
    EXPECT_GT(lights["Snow"], lights["Rain"] * 1.2);
}

}
