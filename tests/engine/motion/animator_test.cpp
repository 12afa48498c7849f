/*
 * Checks that animators play clips, call events, move bones and run controllers, and that model
 * files survive a round trip. The fixture builds a figure, writes it and a controller to a
 * temporary folder, mounts that folder and gives the model to an animator on a child object. A
 * recorder on the parent collects the event calls in one string, and Steps moves the clock and the
 * animators together. The last two tests need no world: they write and read model data directly
 * and expect exceptions for damaged input.
 */
#include "engine/motion/animator.h"

#include "engine/base/registry.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "pack/figures.h"
#include "tests/engine/base/base_test.h"
#include "tests/pack/folder.h"

using namespace engine;

namespace {

// The first layer starts in Idle, and IsMove switches it to Go, which blends from Idle at X = 0 to
// Run at X = 1. The second layer has no start state; a Shoot with X = 1 meets only the second half
// of the condition for Attack. The transition from Attack has an empty target, so the layer is
// without a state again when the clip ends.
constexpr const char* Rules = R"({
  "parameters": { "IsMove": false, "Speed": 1, "X": 0, "Shoot": "trigger" },
  "layers": [
    { "start": "Idle", "fade": 0.1,
      "states": { "Go": { "blend": ["X"], "clips": { "Idle": 0, "Run": 1 }, "speed": "Speed" } },
      "transitions": { "Idle > Go": "IsMove", "Go > Idle": "!IsMove" } },
    { "from": "Bip001 Spine", "fade": 0.05,
      "transitions": { "* > Somersault": "Shoot", "* > Attack": "Shoot & X > 5 | Shoot & X < 5", "Attack > ": "end" } } ] })";

// Writes each call as the operation, its text and a space, so one comparison covers names, texts,
// order and number of calls.
struct CallRecorder : Component {
    std::string Calls;
    bool OnCall(Name operation, const CallValues& values) override
    {
        Calls += operation.Text() + values.Text + " ";
        return true;
    }
};

struct AnimatorTest : BaseTest {
    TestFolder Folder;
    Animator* Body = nullptr;
    CallRecorder* Ear = nullptr;

    AnimatorTest()
    {
        pack::figures::FigureDesign figure;
        figure.motion = "archer";
        ModelData model = pack::figures::BuildFigure("Hero", figure, pack::figures::Scripts::Read("content"));
        pack::figures::AddDefaultEvents(model, true);
        for (ClipData& clip : model.Clips) {
            // Begin stands at time 0 and at the front of the list, so it is called before
            // MoveStep1 even though both fall into the first step.
            if (clip.Name == "Run") clip.Events.insert(clip.Events.begin(), {0, "Begin", "", 0, 0});
        }
        Folder.Write("Assets/GameMain/Models/Hero.model", WriteModel(model));
        Folder.Write("Assets/GameMain/Models/hero.controller", Rules);
        // The files have to be in place and mounted before SetModel looks for "Hero" by name.
        The<Assets>().Mount(Folder.Path.string());
        SceneObject& hero = The<World>().Make("Hero");
        Ear = &hero.Add<CallRecorder>();
        Body = &The<World>().Make("Model", &hero).Add<Animator>();
        Body->SetModel("Hero");
    }
    static void Steps(int count)
    {
        for (int i = 0; i < count; ++i) {
            Frame();
            The<Animators>().Step();
        }
    }
};

}

TEST_F(AnimatorTest, EventsCanChangeForOneAnimator)
{
    SceneObject& twin = The<World>().Make("Twin");
    auto& twinCalls = twin.Add<CallRecorder>();
    auto& twinBody = twin.Add<Animator>();
    twinBody.SetModel("Hero");
    const auto play = [&] {
        Ear->Calls = twinCalls.Calls = "";
        for (Animator* body : {Body, &twinBody}) body->Play("Run");
        Steps(41); // the clip lasts 42 steps
    };
    // The second identical event is dropped: only one ShoutRun is expected. The event with the
    // text "Twice" differs, so it is kept beside it. Without a text of its own, an event carries
    // the clip's name.
    for (int again = 0; again < 2; ++again) Body->AddAnimationEvent("Run", "Shout", 0.25f);
    Body->AddAnimationEvent("Run", "Shout", 0.25f, 0, 0, "Twice");
    Body->AddAnimationEvent("No such clip", "Shout", 0.25f);
    play();
    EXPECT_EQ(Ear->Calls, "Begin MoveStep1 ShoutRun ShoutTwice MoveStep2 ");
    EXPECT_EQ(twinCalls.Calls, "Begin MoveStep1 MoveStep2 ");
    // This also removes the events that came with the clip, but only for this animator; the twin
    // plays the same model and keeps them.
    Body->CleanAllEvent();
    play();
    EXPECT_EQ(Ear->Calls, "");
    EXPECT_EQ(twinCalls.Calls, "Begin MoveStep1 MoveStep2 ");
}

TEST_F(AnimatorTest, ClipEventsFollowSpeedAndLoops)
{
    EXPECT_FLOAT_EQ(Body->Length("Skill"), 1.2f);
    EXPECT_EQ(Body->Length("No such clip"), 0);
    // Play alone calls nothing; even the event at time 0 waits for the first step.
    Body->Play("Run");
    EXPECT_EQ(Ear->Calls, "");
    Steps(1);
    EXPECT_EQ(Ear->Calls, "Begin MoveStep1 ");
    Steps(42 + 1); // 42 steps (0.7 s) are one loop of the animation
    EXPECT_EQ(Ear->Calls, "Begin MoveStep1 MoveStep2 Begin MoveStep1 ");

    Ear->Calls.clear();
    Body->SetSpeed(2);
    // 42 steps at double speed cover 84 steps of the clip, which is two loops, so each event comes
    // twice.
    Steps(42);
    EXPECT_EQ(Ear->Calls, "MoveStep2 Begin MoveStep1 MoveStep2 Begin MoveStep1 ");
    Body->SetSpeed(0);
    Steps(30);
    // The string above has 52 characters, 26 for each loop, so an unchanged length means that no
    // event was called at speed 0.
    EXPECT_EQ(Ear->Calls.size(), 52u);

    Ear->Calls.clear();
    // 126 / 42 = 3 loops. Events passed within a single step are all called, in order, none merged
    // or skipped.
    Body->SetSpeed(126); // three loops per step
    Steps(1);
    EXPECT_EQ(Ear->Calls, "MoveStep2 Begin MoveStep1 MoveStep2 Begin MoveStep1 MoveStep2 Begin MoveStep1 ");
}

TEST_F(AnimatorTest, ObjectsFollowTheirBones)
{
    SceneObject* hand = Body->Object().Find("WeaponR");
    ASSERT_TRUE(hand);
    // Read before anything is played, so the raised hand can be compared with the resting one.
    const Vec3 rest = hand->Position();
    Body->Play("AimIdle");
    Steps(2);
    EXPECT_GT(hand->Position().Y, rest.Y + 0.2f);    // the hand is raised to the shoulder
    EXPECT_GT(Dot(hand->Forward(), Forward), 0.95f); // the hand points ahead
}

TEST_F(AnimatorTest, ControllersMixLayersAndResetTriggers)
{
    // The template names its component as text, so Animator has to be registered before the object
    // is made.
    The<Registry<Component>>().Add<Animator>();
    SceneObject& figure = The<World>().Make(*Template::Read(
        "Figure.object", R"({"name":"Figure","has":[["Animator",{"model":"Hero","controller":"hero"}]]})"));
    figure.SetActive(true);
    // The rest of the test uses this figure, which has a controller, instead of the fixture's
    // animator.
    Body = figure.Get<Animator>();
    Body->Set("IsMove", true);
    Body->Set("X", 1);
    Steps(10);
    EXPECT_EQ(Body->State(), Name("Go"));
    Body->Trigger("Shoot");
    Steps(1);
    EXPECT_EQ(Body->State(1), Name("Attack"));
    // Taking the transition uses up the trigger, so one Shoot starts one Attack. The first layer
    // stays in Go meanwhile.
    EXPECT_EQ(Body->Value("Shoot"), 0);
    EXPECT_EQ(Body->State(), Name("Go"));
    Steps(30);
    EXPECT_TRUE(Body->State(1).IsEmpty());

    // Switching the object off and on resets both states and parameters. IsMove falls back to
    // false, otherwise the figure would leave Idle again.
    Body->Object().SetActive(false);
    Body->Object().SetActive(true);
    EXPECT_EQ(Body->State(), Name("Idle"));
    EXPECT_EQ(Body->Value("IsMove"), 0);
}

TEST_F(AnimatorTest, UnknownNamesChangeNothing)
{
    Body->Play("Idle");
    Steps(5);
    Body->Play("No such state");
    Body->Set("No such parameter", 1);
    EXPECT_EQ(Body->State(), Name("Idle"));
    EXPECT_GT(Body->Progress(), 0);
    Body->SetModel("No such model");
    Steps(1);
    EXPECT_TRUE(Body->Clips().empty());
    // The single error is about the model, so the unknown state and parameter above were ignored
    // without one.
    ASSERT_EQ(Errors.size(), 1u);
    EXPECT_NE(Errors.front().find("No such model"), std::string::npos);
    Errors.clear();
}

TEST(Gltf, GeneratedFiguresSurviveWritingAndReading)
{
    pack::figures::FigureDesign figure;
    figure.motion = "soldier";
    figure.gear = {"hair", "braid"};
    ModelData built = pack::figures::BuildFigure("Hero", figure, pack::figures::Scripts::Read("content"));
    pack::figures::AddDefaultEvents(built, true);
    const ModelData read = pack::figures::ReadGltf(pack::figures::WriteGltf(built));
    ASSERT_EQ(read.Bones.size(), built.Bones.size());
    ASSERT_EQ(read.Clips.size(), built.Clips.size());
    const auto &a = built.Meshes.front(), &b = read.Meshes.front();
    ASSERT_EQ(a.Vertices.size(), b.Vertices.size());
    EXPECT_EQ(a.Triangles, b.Triangles);
    EXPECT_EQ(a.Vertices[77].Position, b.Vertices[77].Position);
    // Colours may differ by 1 after the round trip, while positions and triangles have to be
    // identical.
    for (size_t i = 0; i < 4; ++i) EXPECT_NEAR(a.Vertices[500].Color[i], b.Vertices[500].Color[i], 1);
    const ClipData *run = built.FindClip("Run"), *again = read.FindClip("Run");
    EXPECT_TRUE(again->Loops);
    EXPECT_EQ(again->Seconds, run->Seconds);
    EXPECT_EQ(again->Events.size(), 2u);
    Pose first, second;
    // Both poses start from rest, so a bone that the clip leaves alone still has a defined
    // rotation to compare.
    RestPose(built, first);
    RestPose(read, second);
    SamplePose(*run, 0.3f, first);
    SamplePose(*again, 0.3f, second);
    for (size_t i = 0; i < first.size(); ++i)
        EXPECT_NEAR(Angle(first[i].Rotation, second[i].Rotation), 0, 0.2f) << built.Bones[i].Name;

    std::string broken = pack::figures::WriteGltf(built);
    // Half of the text is cut off in the middle, while "{}" is complete JSON without any of the
    // figure's data. Both have to throw.
    EXPECT_THROW(pack::figures::ReadGltf(broken.substr(0, broken.size() / 2)), std::runtime_error);
    EXPECT_THROW(pack::figures::ReadGltf("{}"), std::runtime_error);
}

TEST(Model, RejectsTruncatedModels)
{
    pack::figures::FigureDesign figure;
    figure.motion = "soldier";
    ModelData model = pack::figures::BuildFigure("Hero", figure, pack::figures::Scripts::Read("content"));
    // One clip keeps the data short, as the loop below reads a new prefix for every 41 bytes.
    model.Clips.resize(1);
    const std::string bytes = WriteModel(model);
    EXPECT_EQ(WriteModel(ReadModel(bytes)), bytes);
    // Starts with empty input. As 41 is odd, the cuts at 0, 41, 82 and 123 fall on different
    // offsets within four-byte values.
    for (size_t length = 0; length < bytes.size(); length += 41)
        EXPECT_THROW(ReadModel(std::string_view(bytes).substr(0, length)), std::runtime_error) << length;
}
