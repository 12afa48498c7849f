/*
 * Plays one scripted scene several times, with and without a window and at two speeds, and
 * requires identical animation events in each run. Play builds the scene, drives it by step
 * number, collects the calls that the animations make on both figures and then shuts the services
 * down, so that the next run starts anew. The test compares the resulting texts with those of the
 * first run.
 */
#include "engine/base/registry.h"
#include "engine/draw/drawing.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/world/world.h"
#include "game/battle/enemies/anim_gpu_component.h"
#include "game/battle/enemies/troupemesh_mgr.h"
#include "tests/engine/draw/display.h"

using namespace game;
using namespace engine;

namespace {

struct CallLog : Component { // logs the step and name of each call
    std::string Written;
    bool OnCall(Name operation, const CallValues& values) override
    {
        // The step number is logged instead of a time, so that an event which comes even one step
        // late changes the text.
        Written += Format("{0} {1} {2}\n", The<Clock>().StepCount(), operation, values.Text);
        return true;
    }
};

struct Playback {
    std::string Lengths, Hero, Zombie;
};

// A hero walks, shoots and blends into a skill, then into running. A zombie runs, blends into an attack and falls.
Playback Play(bool hasScreen, float speed)
{
    if (hasScreen) {
        OpenWindow({"test", 64, 128, true});
        KeepDriver();
    }
    // Also shows that no window is left over from an earlier run when this one should have none.
    EXPECT_EQ(HasDisplay(), hasScreen);
    Playback playback;
    The<Assets>().Mount("build/assets");
    SceneObject& eye = The<World>().Make("eye");
    eye.SetPosition({0, 2, -6});
    eye.Add<Camera>();

    SceneObject& hero = The<World>().Make("hero");
    auto& heroCalls = hero.Add<CallLog>();
    auto& body = hero.Add<Animator>();
    body.SetModel("Role1001");
    hero.Add<SkinnedRenderer>();
    for (const Clip& clip : body.Clips()) playback.Lengths += Format("{0} {1}\n", clip.Name, body.Length(clip.Name));

    SceneObject& zombie = The<World>().Make("zombie");
    auto& zombieCalls = zombie.Add<CallLog>();
    auto& figure = zombie.Add<Troupemesh>();
    figure.SetPrototype("ZB_Shambler");
    // This is a copy, so the added events do not reach the loaded asset. The figure receives a
    // pointer to it, and it lives until after EndServices.
    InstanceAnimationInfo clips = *The<AnimGPUComponent>().GetOrLoad("ZB_Shambler");
    for (AnimationInfo& clip : clips.listAniInfo) { // adds events, because crowd clips have none
        for (const float share : {0.2f, 0.7f})
            clip.eventList.push_back({"Step", clip.animationName, "", 0, 0, share * clip.Seconds()});
    }
    figure.SetClips(&clips);
    figure.visible = true;
    // Each crowd clip is started only to read its length in frames. The script starts the real
    // playback in step 1.
    for (int i = 0; i < figure.GetAnimationCount(); ++i) {
        figure.PlayAnimation(i);
        const AnimationInfo& clip = *figure.GetCurrentAnimationInfo();
        playback.Lengths += Format("{0} {1}\n", clip.animationName, clip.totalFrame);
    }

    auto& clock = The<Clock>();
    clock.SetSpeed(speed);
    while (clock.StepCount() < 480) {
        clock.BeginFrame(Clock::StepSeconds);
        // A frame at a higher speed can contain several steps. The script is therefore checked
        // inside this loop, where no step number is passed over.
        while (clock.NextStep()) {
            switch (clock.StepCount()) {
            case 1:
                body.Play("Run");
                figure.PlayAnimation("ZB001_Run_1");
                break;
            case 160:
                body.CrossFade("AimF", 0.3f);
                figure.CrossFade("ZB001_Atk_1", 0.2f);
                break;
            case 165: body.CrossFade("Skill", 0.1f); break; // before the previous blend ends
            // The hero returns to running while the zombie goes on to its walking clip, with
            // blends of different lengths.
            case 300:
                body.CrossFade("Run", 0.25f);
                figure.CrossFade("ZB001_Walk_1", 0.3f);
                break;
            }
            The<World>().Step(Clock::StepSeconds);
            The<Animators>().Step();
        }
        clock.EndSteps();
        // Drawing runs without a window too, so both kinds of run do the same work up to
        // ShowFrame.
        The<Drawing>().Draw();
        if (hasScreen) ShowFrame();
    }
    // The logs are copied out before EndServices, because they belong to components of the world.
    playback.Hero = heroCalls.Written;
    playback.Zombie = zombieCalls.Written;
    EndServices();
    CloseWindow();
    return playback;
}

}

struct ClipEvents : BaseTest {};

TEST_F(ClipEvents, DoNotDependOnWindowOrSpeed)
{
    // The 0 keeps a driver that is already set in the environment. Otherwise SDL opens its windows
    // offscreen, which needs no display.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const Playback first = Play(false, 1);
    // These minimums keep the comparisons below meaningful, since empty logs would also be equal.
    EXPECT_GT(std::count(first.Lengths.begin(), first.Lengths.end(), '\n'), 50);
    EXPECT_GT(std::count(first.Hero.begin(), first.Hero.end(), '\n'), 10) << first.Hero;
    EXPECT_GT(std::count(first.Zombie.begin(), first.Zombie.end(), '\n'), 3) << first.Zombie;
    // Together with the first run, these cover all four combinations of screen and speed.
    for (const auto& [hasScreen, speed] : {std::pair(false, 2.f), {true, 1.f}, {true, 2.f}}) {
        const Playback other = Play(hasScreen, speed);
        const std::string where = Format("{0} a screen at speed {1}", hasScreen ? "with" : "without", speed);
        EXPECT_EQ(other.Lengths, first.Lengths) << where;
        EXPECT_EQ(other.Hero, first.Hero) << where;
        EXPECT_EQ(other.Zombie, first.Zombie) << where;
    }
}
