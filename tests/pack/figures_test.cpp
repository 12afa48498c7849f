/*
 * Checks how the designs in models/figures.json, together with the scripts for motions and parts,
 * become packed models, and how mistakes in them are reported. The tests that pack start from a
 * temporary content folder with copies of the real motions and parts, write the files that they
 * are about, and look at the returned errors or read the packed model back. Other tests build
 * figures in memory from the real scripts, without the packer. The path "content" is relative, so
 * the tests must run in the folder that contains it.
 */
#include "pack/figures.h"

#include "engine/base/files.h"
#include "engine/motion/controller.h"
#include "pack/packer.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace pack {
void PackModels(Job& job);
void PackController(Job& job);
}

using namespace pack;
using Texts = std::vector<std::string>;
using engine::Vec3;

namespace {

// GoogleTest makes a new object for each test, so no test sees the files of another. Inside one
// test, all calls of PackFigures share both folders, and later calls start with the assets of
// earlier ones.
struct FiguresTest : testing::Test {
    TestFolder Content, Assets;

    // Copying a folder does not create its parents, so "models" must exist first. No figures.json
    // is copied: each test that packs writes its own.
    FiguresTest()
    {
        std::filesystem::create_directories(Content.Path / "models");
        for (const char* texts : {"models/motions", "models/parts"})
            std::filesystem::copy(std::filesystem::path("content") / texts, Content.Path / texts);
    }
    PackResult PackFigures()
    {
        // The list of the packer's own source files is left empty, so from one call to the next
        // only the content differs.
        static const Rule rules[] = {{"models", "", PackModels}, {"models", ".json", PackController}};
        return Pack(Content.Path, Assets.Path, rules, {});
    }
    // Reads what PackFigures has written, so it must be called after it.
    engine::ModelData Model(const std::string& name)
    {
        return engine::ReadModel(Assets.Read("Assets/GameMain/Models/" + name + ".model"));
    }
};

}

TEST_F(FiguresTest, HandmadeModelsReplaceFiguresAndMissingPartsAreReported)
{
    const std::string line = R"({ "Hero": { "motion": "archer", "colours": ["#FF0000", "#101010", "#E0C0A0"] } })";
    Content.Write("models/figures.json", line);
    EXPECT_TRUE(PackFigures().Errors.empty());
    const size_t corners = Model("Hero").Meshes.front().Vertices.size();

    // The handmade model gets a heavier motion and plates, so that it has more corners than the
    // archer. The higher count below then proves that the .glb file was packed and not the design,
    // which stays in figures.json.
    figures::FigureDesign other;
    other.motion = "heavy";
    other.gear = {"plates"};
    engine::ModelData made = figures::BuildFigure("Hero", other, figures::Scripts::Read("content"));
    Content.Write("models/Hero.glb", figures::WriteGltf(made));
    EXPECT_TRUE(PackFigures().Errors.empty());
    EXPECT_GT(Model("Hero").Meshes.front().Vertices.size(), corners);
    EXPECT_EQ(Model("Hero").FindClip("Run")->Events.size(), 2u); // the packer adds events that play footstep sounds

    // Takes away one clip and, by renaming the last bone, SkillStartPos. Both must appear in a
    // single error, which names the design's line and the .glb file.
    std::erase_if(made.Clips, [](const auto& clip) { return clip.Name == "Run"; });
    made.Bones.back().Name = "Somewhere";
    Content.Write("models/Hero.glb", figures::WriteGltf(made));
    const auto errors = PackFigures().Errors;
    // Stops the test here if there is no error, because front() needs an element.
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_EQ(errors.front(), "models/figures.json:1 Hero (models/Hero.glb) lacks clip Run, bone SkillStartPos");
}

// Other programs often export centimetres below a node with the scale 0.01, and one mesh for each material.
TEST_F(FiguresTest, ModelsOfOtherProgramsBecomeOneMeshInMetres)
{
    figures::FigureDesign figure;
    figure.motion = "gunner";
    engine::ModelData made = figures::BuildFigure("Hero", figure, figures::Scripts::Read("content"));
    // The reference is written and read too, so that whatever this does to a mesh happens to both
    // models.
    const engine::ModelData plain = figures::ReadGltf(figures::WriteGltf(made));
    for (engine::BoneData& bone : made.Bones) {
        bone.Position = bone.Position * 100;
        // The armature is inserted before all bones below, so each index of a bone grows by one.
        // The root's parent changes from -1 to 0, which is the armature.
        ++bone.Parent;
    }
    engine::BoneData armature;
    armature.Name = "Armature";
    armature.Parent = -1;
    armature.Scale = {0.01f, 0.01f, 0.01f};
    made.Bones.insert(made.Bones.begin(), armature);
    engine::Pose rest, modelPose;
    RestPose(made, rest);
    ToModelSpace(made, rest, modelPose);
    // FromModel must fit vertices in centimetres. The armature's scale brings the pose back to
    // metres, so a bone at a height of 1.5 is put at 150 here, like the vertices around it.
    for (size_t i = 0; i < modelPose.size(); ++i)
        made.Bones[i].FromModel = (engine::Matrix::Of(modelPose[i].Position * 100, modelPose[i].Rotation)).Inverse();
    engine::MeshData& body = made.Meshes.front();
    for (engine::MeshVertex& vertex : body.Vertices) {
        vertex.Position = vertex.Position * 100;
        // These are indices of bones too, and must move by one like the parents above.
        for (uint8_t& bone : vertex.Bones) ++bone;
    }
    // Copy the body before it is cut. The body keeps the first 300 indices, which are 100
    // triangles, and the copy keeps the others. Both still have all vertices.
    engine::MeshData half = body;
    half.Material = "Material.001";
    half.Triangles.erase(half.Triangles.begin(), half.Triangles.begin() + 300);
    body.Triangles.resize(300);
    // This can move the meshes in memory, so the reference `body` must not be used after it.
    made.Meshes.push_back(half);
    // Only the resting shape is compared, and the clips were not converted to centimetres.
    made.Clips.clear();

    const engine::ModelData read = figures::ReadGltf(figures::WriteGltf(made));
    ASSERT_EQ(read.Meshes.size(), 1u);
    const engine::MeshData &its = read.Meshes.front(), &wanted = plain.Meshes.front();
    ASSERT_EQ(its.Triangles.size(), wanted.Triangles.size());
    // Compares corners through the triangles, because the order and number of the vertices may
    // differ after two meshes are joined. The triangles must keep their order.
    for (size_t i = 0; i < its.Triangles.size(); ++i) {
        const Vec3 a = its.Vertices[its.Triangles[i]].Position, b = wanted.Vertices[wanted.Triangles[i]].Position;
        ASSERT_LT(Distance(a, b), 0.001f) << i;
    }
}

TEST_F(FiguresTest, AllErrorsInFiguresAreReportedWithTheirLine)
{
    Content.Write("models/figures.json", R"({
  "A": { "motion": "dance" },
  "B": { "motion": "archer", "gear": ["hood", "crown"] },
  "C": { "motion": "archer", "hieght": 2 },
  "D": { "plan": "spider", "motion": "crawl", "legs": 5 },
  "E": { "motion": "stomp", "gear": ["saw*9"] },
  "H": { "motion": "archer", "holds": ["A", "Spear"] },
  "G": { "motion": "stomp", "clips": { "Skill_2": "fly" } },
  "F": { "motion": "run", "crowd": true, "gear": ["coat", "saw", "helmet", "plates", "belly", "hook", "hat"] } })");
    // This file is for the other rule, PackController. Its error must arrive in the same result as
    // those of the figures.
    Content.Write("models/steps.json",
                  R"({ "layers": [ { "start": "Idle", "transitions": { "Idle > Run": "IsFast" } } ] })");
    const auto errors = PackFigures().Errors;
    ASSERT_EQ(errors.size(), 9u);
    const char* expected[] = {"figures.json:2 A: there is no motion \"dance\"",
                              "figures.json:3 B: there is no gear \"crown\"",
                              "figures.json:4 C: ",
                              "figures.json:5 D: legs must be 4, 6 or 8",
                              "figures.json:6 E: saw*9: the size must be 0.3 to 4",
                              "figures.json:7 H: there is no Spear to hold",
                              "figures.json:8 G: there is no motion \"fly\" for Skill_2",
                              "vertices; at most 600 are allowed",
                              "steps.json"};
    // Looks for parts of the messages in any order. The count above makes sure that there are no
    // others.
    for (const char* text : expected)
        EXPECT_TRUE(std::any_of(errors.begin(), errors.end(), [&](const auto& error) {
            return error.find(text) != error.npos;
        })) << text;
}

TEST_F(FiguresTest, ErrorsInMotionsAreReportedWithTheirLine)
{
    Content.Write("models/figures.json", R"({ "Hero": { "motion": "archer" } })");
    // Each file gets one mistake. The files are written in a different order from the expected
    // errors, which are sorted by path.
    Content.Write("models/motions/heroes.txt", "stance stand\n  hips.y -.1  nose 3\n");
    Content.Write("models/motions/giants.txt", "stance stand\nfilm Show 2 stand\n  .5  = asleep\n");
    Content.Write("models/motions/crowd.txt", "stance stand\n  [run] head 1 2\n");
    const std::vector<std::string> expected{"models/motions/crowd.txt:2 head: expected 3 numbers",
                                            "models/motions/giants.txt:3 there is no asleep above this line",
                                            "models/motions/heroes.txt:2 unknown word nose"};
    EXPECT_EQ(PackFigures().Errors, expected);
}

TEST_F(FiguresTest, ClipsBelowForAreOnlyForTheseMotions)
{
    figures::Scripts scripts = figures::Scripts::Read("content");
    // A line with "for" applies until the next one, and "for all" ends the restriction. The archer
    // gets the Attack of 1 second and Die. The guard also gets the lines between, where the Attack
    // of 2 seconds replaces the first one but keeps its place in the list.
    scripts.Heroes = "stance stand\nfilm Attack 1 stand\n  1\nfor guard fencer\nfilm Attack 2 stand\n  1\n"
                     "film Skill3 1 stand\n  1\nfor all\nfilm Die 3 stand\n  1\n";
    const auto clips = [&](const char* motion) {
        figures::FigureDesign figure;
        figure.motion = motion;
        std::string listed;
        for (const engine::ClipData& clip : figures::BuildFigure("Hero", figure, scripts).Clips)
            listed += clip.Name + engine::Format(": {0} ", int(clip.Seconds));
        return listed;
    };
    EXPECT_EQ(clips("archer"), "Attack: 1 Die: 3 ");
    EXPECT_EQ(clips("guard"), "Attack: 2 Skill3: 1 Die: 3 ");
}

// The game ignores transitions to clips that a hero does not have, so it would not report a misspelt clip.
TEST_F(FiguresTest, EachStateOfTheHeroControllerIsAClip)
{
    // Collects the clips of all persons together, so a clip that only one motion has is enough for
    // the controller to name it.
    std::set<engine::Name> clips;
    for (const std::string_view motion : figures::MotionNames()) {
        figures::FigureDesign figure;
        figure.motion = motion;
        if (!figure.IsPerson()) continue;
        for (const auto& clip : figures::BuildFigure("Hero", figure, figures::Scripts::Read("content")).Clips)
            clips.emplace(clip.Name);
    }
    const auto rules = engine::Controller::Read("hero", engine::ReadFile("content/models/hero.json").value());
    for (const auto& layer : rules->Layers) {
        // A transition may name a clip directly or a state that its own layer declares. The set
        // starts again for each layer, so states of one layer do not count in another.
        std::set<engine::Name> states = clips;
        for (const auto& state : layer.States) {
            states.insert(state.Name);
            // Compares with the clips and not with the states, because a state must play something
            // that exists.
            for (const auto& clip : state.Clips) EXPECT_TRUE(clips.contains(clip.Clip)) << clip.Clip.Text();
        }
        for (const auto& transition : layer.Transitions) {
            // An end of a transition may be empty. This runs after all states of the layer are
            // known, so their order in the file does not matter.
            for (const engine::Name end : {transition.From, transition.To})
                EXPECT_TRUE(end.IsEmpty() || states.contains(end)) << end.Text();
        }
    }
}

TEST_F(FiguresTest, PartsFitTheBodyAndErrorsAreReportedWithTheirLine)
{
    Content.Write("models/figures.json", R"({ "A": { "motion": "archer", "gear": ["crown"] },
        "B": { "motion": "stomp", "gear": ["crown"] }, "C": { "plan": "thing", "gear": ["spoon"] } })");
    Content.Write("models/parts/weapons.txt", "part spoon\n  box 0 0 0  .1 .1 1  light\n");
    // The box is for persons only, and "both" makes it on each side of the body.
    Content.Write("models/parts/gear.txt", "part crown head\n  on Head\n  both\n"
                                           "    [person] box 2 neck+3 0  .5 .5 .5  main\n  end\n");
    EXPECT_EQ(PackFigures().Errors, Texts{});
    // Give side 1 or -1. If nothing reaches further than 0.5 to that side, the result is 0.
    const auto highest = [&](const char* name, float side) { // highest point above one shoulder
        float max = 0;
        const engine::ModelData model = Model(name);
        for (const engine::MeshVertex& vertex : model.Meshes.front().Vertices) {
            if (vertex.Position.X * side > 0.5f) max = std::max(max, vertex.Position.Y);
        }
        return max;
    };
    // The figure is 1.75 high, with the neck at 0.775 of this and a head of 0.225. The box is 3
    // heads above the neck and 0.5 heads high, so its top is at 3 + 0.25 = 3.25 heads, or about
    // 2.636.
    const float wanted = 1.75f * (0.775f + 3.25f * 0.225f);
    EXPECT_NEAR(highest("A", 1), wanted, 0.001f);
    EXPECT_NEAR(highest("A", -1), wanted, 0.001f);
    EXPECT_LT(highest("B", 1), 1.75f); // figure B has no crown, because it is not a person

    // Each case replaces the second line of the file. Figures A and B both use the crown, but the
    // mistake must be reported once. A missing "end" is reported at the line that opens the block.
    for (const auto& [line, error] :
         std::map<std::string, std::string>{{"on Nose", "unknown bone Nose"},
                                            {"bocks 0 0 0", "unknown word bocks"},
                                            {"box 0 0", "0: expected more words after it"},
                                            {"box 0 0 0  1 1 1  pink", "unknown colour pink"},
                                            {"box 0 nose+1 0  1 1 1  main", "unknown measure nose"},
                                            {"on Head Chest", "Chest is not allowed here"},
                                            {"both", "missing \"end\""}}) {
        Content.Write("models/parts/gear.txt", "part crown head\n  " + line + "\n");
        EXPECT_EQ(PackFigures().Errors, Texts{"models/parts/gear.txt:2 " + error});
    }
}
