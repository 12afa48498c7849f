/*
 * Tests baked animation clips from the file format to the movement they cause. SmallModel and a
 * generated figure are written to bytes and parsed again, also from cut and corrupted data. The
 * PlayerTest cases build clips with Clip, hand them over through Use and advance them by chosen
 * times, to check frames, events, fades, rounded lengths and root motion.
 */
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/troupemesh.h"

#include "engine/world/world.h"
#include "pack/figures.h"
#include "tests/engine/base/base_test.h"

using namespace game;

namespace {

// Each event carries its index as its string parameter, so the text collected in Played shows
// which events fired and in which order.
AnimationInfo Clip(const char* name, int frames, int fps, WrapMode wrap, std::vector<float> events = {})
{
    AnimationInfo clip;
    clip.animationName = name;
    clip.animationNameHash = AnimationNameHash(name);
    clip.totalFrame = frames;
    clip.fps = fps;
    clip.wrapMode = wrap;
    for (const float time : events)
        clip.eventList.push_back({"Step", std::to_string(clip.eventList.size()), "", 0, 0, time});
    return clip;
}

// Fills the optional parts of the format too: events in one clip, root motion with one entry per
// frame in the other, and an extra bone.
BakedModel SmallModel()
{
    BakedModel model;
    model.Clips.listAniInfo = {Clip("ZB001_Walk_1", 30, 30, WrapMode::Loop, {0.1f, 0.9f}),
                               Clip("Fall", 2, 10, WrapMode::Once)};
    model.Clips.listAniInfo[1].rootMotion = true;
    model.Clips.listAniInfo[1].velocity = {{1, 2, 3}, {4, 5, 6}};
    model.Clips.listAniInfo[1].angularVelocity = {{0, 90, 0}, {}};
    model.Clips.extraBoneInfo = ExtraBoneInfo{{"Prop"}, {{1, 0, 0, 0, 0, 1}}};
    model.Texture = {"", {{48, 8, std::string(48 * 8 * 8, 'x')}}, 12, 1};
    return model;
}

// Player and bodies are given the address of Clips, so the clips have to stay in this member while
// they are played.
struct PlayerTest : BaseTest {
    InstanceAnimationInfo Clips;
    BakedPlayer Player;
    std::string Played;

    void Use(std::vector<AnimationInfo> clips)
    {
        // Sorted by hash, as the clips of a parsed file are.
        std::sort(clips.begin(), clips.end(),
                  [](const auto& a, const auto& b) { return a.animationNameHash < b.animationNameHash; });
        Clips.listAniInfo = std::move(clips);
        Player.SetClips(&Clips);
    }
    // The default time is exactly one frame of a clip with 30 frames per second.
    void Step(float elapsed = 1 / 30.f)
    {
        Player.UpdateAnimation(elapsed, [this](const AnimationEvent& event) { Played += event.stringParameter; });
    }
};

}

TEST(BakedClips, ReadingRestoresWrittenClips)
{
    const std::string bytes = WriteBytesData(SmallModel());
    // The length is given because the expected bytes contain zeros, which would end a plain C
    // string.
    EXPECT_EQ(bytes.substr(0, 5), std::string("\x02\0\0\0\x0c", 5)); // two clips, the first with a name of 12 letters
    const BakedModel read = ParseBytesData("ZB", bytes);
    ASSERT_EQ(read.Clips.listAniInfo.size(), 2u);
    EXPECT_LT(read.Clips.listAniInfo[0].animationNameHash, read.Clips.listAniInfo[1].animationNameHash);
    const bool isWalkFirst = read.Clips.listAniInfo[0].animationName == "ZB001_Walk_1";
    // The order after reading depends on the hashes, so the bool serves as index: if the walk is
    // first, it is at 0 and the fall at 1.
    const AnimationInfo &walk = read.Clips.listAniInfo[!isWalkFirst], &fall = read.Clips.listAniInfo[isWalkFirst];
    EXPECT_EQ(walk.eventList[1].time, 0.9f);
    EXPECT_EQ(walk.eventList[1].function, "Step");
    EXPECT_EQ(fall.velocity[1], (engine::Vec3{4, 5, 6}));
    EXPECT_EQ(read.Clips.extraBoneInfo->extraBone.front(), "Prop");
    EXPECT_EQ(read.Texture.name, "ZB");
    // Only sizes are compared, because reading may have changed the order of the clips.
    EXPECT_EQ(WriteBytesData(read).size(), bytes.size());
}

TEST(BakedClips, IncompleteFilesAreRefused)
{
    const std::string bytes = WriteBytesData(SmallModel());
    // Tries every length below 400 bytes, then every 97th to save time.
    for (size_t length = 0; length < bytes.size(); length += length < 400 ? 1 : 97)
        EXPECT_THROW(ParseBytesData("ZB", bytes.substr(0, length)), std::runtime_error) << length;
    for (size_t at = 0; at < 300; ++at) { // a corrupt byte must not cause reads beyond the end of the file
        std::string broken = bytes;
        broken[at] = char(0xFF);
        // Both outcomes are fine, since a changed byte may still be valid data, for example in a
        // name. Any other exception fails the test.
        try {
            ParseBytesData("ZB", broken);
        } catch (const std::runtime_error&) {}
    }
}

TEST(BakedClips, EqualMotionsShareFrames)
{
    pack::figures::FigureDesign figure;
    figure.motion = "shamble";
    figure.crowd = true;
    const auto model = pack::figures::BuildFigure("ZB", figure, pack::figures::Scripts::Read("content"));
    const BakedModel baked = ParseBytesData("ZB", WriteBytesData(BakeClips(model, "ZB")));
    BakedPlayer player;
    player.SetClips(&baked.Clips);
    const auto* first = player.GetAnimationInfo("ZB001_Run_1");
    ASSERT_TRUE(first);
    // Equal indices mean that both clips use the same frames of the texture.
    EXPECT_EQ(first->animationIndex, player.GetAnimationInfo("ZB001_Run_3")->animationIndex);
    EXPECT_NE(first->animationIndex, player.GetAnimationInfo("ZB001_Run_4")->animationIndex);
    EXPECT_EQ(first->wrapMode, WrapMode::Loop);
    EXPECT_FLOAT_EQ(player.GetAnimationInfo("ZB001_Atk_1")->Seconds(), 1.2f);
    EXPECT_EQ(player.GetAnimationInfo("ZB001_Die_11")->wrapMode, WrapMode::Once);
    EXPECT_EQ(baked.Texture.boneTexture.front().Width, 1008);
}

TEST_F(PlayerTest, WrapModeDecidesNextFrame)
{
    struct Case {
        WrapMode Wrap;
        float From, Frames, To;
        bool IsPaused;
    };
    // The last of 30 frames is 29. Loop: 28.9 + 1.5 = 30.4, less 29 is 1.4. PingPong: 28.5 + 1.5 =
    // 30 is one beyond the end and turns back to 28. Once and ClampForever both stay at 29, but
    // only Once pauses.
    for (const Case& c : {Case{WrapMode::Loop, 28.9f, 1.5f, 1.4f, false}, Case{WrapMode::Once, 28.9f, 1.5f, 29, true},
                          Case{WrapMode::Default, 3, 1, 4, false}, Case{WrapMode::PingPong, 28.5f, 1.5f, 28, false},
                          Case{WrapMode::ClampForever, 28.5f, 9, 29, false}}) {
        Use({Clip("A", 30, 30, c.Wrap)});
        // A new player forgets the pause and frame of the previous case, but also its clips, so
        // they are set again.
        Player = {};
        Player.SetClips(&Clips);
        Player.PlayAnimation("A");
        Player.curFrame = c.From;
        Step(c.Frames / 30);
        EXPECT_NEAR(Player.curFrame, c.To, 1e-3f) << int(c.Wrap);
        EXPECT_EQ(Player.IsPause(), c.IsPaused) << int(c.Wrap);
    }
    // PingPong plays forwards and backwards at constant speed.
    Use({Clip("A", 5, 30, WrapMode::PingPong)});
    // Without this, "A" could count as still running and keep its old frame instead of starting at
    // 0.
    Player.Stop();
    Player.PlayAnimation("A");
    for (const float frame : {1, 2, 3, 4, 3, 2, 1, 0, 1, 2}) {
        Step();
        EXPECT_NEAR(Player.curFrame, frame, 1e-3f);
    }
}

TEST_F(PlayerTest, FiresEachEventInEachLoop)
{
    // 11 frames have 10 steps between them, so at 10 frames per second a loop takes 1 s and the 30
    // calls below make three loops. The event at 0.25 lies between two calls and must still fire.
    Use({Clip("Walk", 11, 10, WrapMode::Loop, {0, 0.25f, 0.3f, 0.95f})});
    Player.PlayAnimation("Walk");
    for (int i = 0; i < 30; ++i) Step(0.1f);
    EXPECT_EQ(Played, "123123123"); // an event at time 0 never fires
}

TEST_F(PlayerTest, CrossFadesAndKeepsRunningClip)
{
    Use({Clip("A", 30, 30, WrapMode::Loop), Clip("B", 30, 30, WrapMode::Once)});
    Player.PlayAnimation("A");
    for (int i = 0; i < 4; ++i) Step();
    // Playing the clip that is already running does not restart it.
    Player.PlayAnimation("A");
    EXPECT_NEAR(Player.curFrame, 4, 1e-3f);
    Player.CrossFade("B", 0.1f);
    EXPECT_NEAR(Player.preAniFrame, 4.5f, 1e-3f);
    // Half of the 0.1 s fade is over, and the old clip keeps moving meanwhile. The next step
    // brings the total to 0.11 s and ends the fade.
    Step(0.05f);
    EXPECT_NEAR(Player.transitionProgress, 0.5f, 1e-3f);
    EXPECT_GT(Player.PreFrameIndex(), 4);
    Step(0.06f);
    EXPECT_FALSE(Player.isInTransition);
    EXPECT_EQ(Player.PreFrameIndex(), -1);
    // Pauses are not counted: one Resume ends both.
    Player.Pause();
    Player.Pause();
    Player.Resume();
    EXPECT_FALSE(Player.IsPause());
    Player.PlayAnimation("Nothing of that name");
    EXPECT_EQ(Player.GetCurrentAnimationInfo()->animationName, "B");
    Player.Pause();
    // Unlike a running clip, a paused one starts again from frame 0.
    Player.PlayAnimation("B");
    EXPECT_EQ(Player.curFrame, 0);
}

TEST_F(PlayerTest, ClipLengthsAreRounded)
{
    auto& body = engine::The<engine::World>().Make("zombie").Add<Troupemesh>();
    Use({Clip("A", 1, 8, WrapMode::Loop), Clip("B", 25, 30, WrapMode::Loop), Clip("C", 3, 8, WrapMode::Loop)});
    body.SetClips(&Clips);
    AnimController controller;
    controller.BindAnimInstance(body);
    EXPECT_EQ(controller.GetAnimationTime(), 0);
    // A length is frames divided by rate. Without a name it is rounded to two decimals, with one
    // to three. Exact halves go to the even digit: 0.125 becomes 0.12, 0.375 becomes 0.38.
    for (const auto& [name, coarse, fine] :
         {std::tuple{"A", 0.12f, 0.125f}, {"B", 0.83f, 0.833f}, {"C", 0.38f, 0.375f}}) {
        controller.PlayEnemyAnim(name, 0);
        EXPECT_FLOAT_EQ(controller.GetAnimationTime(), coarse);
        EXPECT_FLOAT_EQ(controller.GetAnimationTime(name), fine);
    }
}

TEST_F(PlayerTest, RootMotionMovesObject)
{
    auto& object = engine::The<engine::World>().Make("zombie");
    auto& body = object.Add<Troupemesh>();
    // 61 frames give 60 steps, so the second played below ends before the clip wraps.
    AnimationInfo walk = Clip("Walk", 61, 60, WrapMode::Loop);
    walk.rootMotion = true;
    walk.velocity.assign(61, {0, 0, 2});
    walk.angularVelocity.assign(61, {0, 90, 0});
    Use({walk});
    body.SetClips(&Clips);
    body.applyRootMotion = true;
    body.playSpeed = 1;
    body.PlayAnimation("Walk");
    for (int i = 0; i < 60; ++i) {
        Frame();
        engine::The<engine::Animators>().Step();
    }
    // The velocity follows the object's own facing. An arc of 2 m over 90 degrees has a radius of
    // 2 / (pi / 2) = 1.27, which is the distance covered along both X and Z.
    EXPECT_NEAR(engine::Yaw(object.Forward()), 90, 3); // the object has walked 2 m along a quarter of a circle
    EXPECT_NEAR(object.Position().X, 1.27f, 0.05f);
    EXPECT_NEAR(object.Position().Z, 1.27f, 0.05f);
}
