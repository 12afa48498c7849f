/*
 * Checks that a form's cutscene plays only while the form is open, plays again when it reopens,
 * and leaves a separate following camera alone during a pause.
 */
#include "engine/base/clock.h"
#include "engine/draw/camera_rig.h"
#include "engine/draw/model_view.h"
#include "engine/motion/timeline.h"
#include "engine/world/world.h"
#include "tests/test_game.h"

using namespace engine;

// Closed forms stay in memory. Their cutscenes must not run during a battle or move its camera.
TEST(Film, PlaysOnlyWhileVisibleAndMovesNoOtherCamera)
{
    TestGame game;
    // Searches again on each call, because the timeline disappears when the form closes. The layer
    // check skips timelines outside model views.
    const auto findCutscene = [] {
        for (Timeline* one : The<World>().All<Timeline>()) {
            if (one->Object().Layer() == ModelView::Layer()) return one;
        }
        // The cast gives both returns the same type, which the lambda's deduced return type
        // requires.
        return static_cast<Timeline*>(nullptr);
    };
    The<Forms>().Open(game::UIFormId::OffLineRewardForm);
    ASSERT_TRUE(game.RunUntil([&] { return findCutscene() && findCutscene()->IsPlaying(); }, 3));

    SceneObject &followed = The<World>().Make("followed"), &camera = The<World>().Make("camera");
    auto& rig = camera.Add<VirtualCamera>();
    rig.SetFollow(&followed);
    rig.SetDamping({1, 1, 1});
    game.Run(0.1f);
    // Pausing comes before the jump of 10 units, so no running frame lets the camera start to
    // follow.
    The<Clock>().Pause();
    followed.SetPosition({10, 0, 0});
    const Vec3 position = camera.Position();
    game.Run(0.5f);
    EXPECT_EQ(camera.Position(), position) << "the camera must not move during a pause";
    The<Clock>().Resume();

    The<Forms>().Close(game::UIFormId::OffLineRewardForm);
    game.Run(1);
    EXPECT_FALSE(findCutscene());
    The<Forms>().Open(game::UIFormId::OffLineRewardForm);
    EXPECT_TRUE(game.RunUntil([&] { return findCutscene() && findCutscene()->IsPlaying(); }, 3));
}
