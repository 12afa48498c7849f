#include "engine/sound/sounds.h"
#include "tests/engine/base/beat.h"

#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

struct SoundTest : BaseTest {
    std::filesystem::path Folder = std::filesystem::temp_directory_path() / ("sounds" + std::to_string(::getpid()));
    Sounds& All = The<Sounds>();

    SoundTest()
    {
        std::filesystem::create_directories(Folder);
        std::ofstream(Folder / "shot.ogg") << "x";
        The<Assets>().Mount(Folder.string());
    }
    ~SoundTest() override { std::filesystem::remove_all(Folder); }

    void Hear(float seconds)
    {
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) Frame(), All.Frame(1 / 60.f);
    }
};

TEST_F(SoundTest, TheLeastImportantVoiceGivesWay)
{
    std::vector<int> ids;
    for (int i = 0; i < 6; ++i)
        ids.push_back(All.Play("shot.ogg", "EnvSound", {.Loop = true, .Priority = i == 2 ? 200 : 100}));
    const int more = All.Play("shot.ogg", "EnvSound", {.Loop = true, .Priority = 100});
    EXPECT_FALSE(All.IsPlaying(ids[2]));
    EXPECT_EQ(All.Play("shot.ogg", "EnvSound", {.Priority = 150}), 0); // less important than all
    const int next = All.Play("shot.ogg", "EnvSound", {.Loop = true, .Priority = 100});
    EXPECT_FALSE(All.IsPlaying(ids[0])); // among equals the oldest
    EXPECT_TRUE(All.IsPlaying(more) && All.IsPlaying(next));
}

TEST_F(SoundTest, SoundsEndByStopFadeAndScope)
{
    Scope scope;
    const int loading = All.Play("shot.ogg", "Sound", {.Loop = true});
    All.Stop(loading);
    const int fading = All.Play("shot.ogg", "Sound", {.Loop = true}),
              scoped = All.Play("shot.ogg", "Sound", {.Loop = true, .In = &scope});
    Hear(0.1f);
    EXPECT_FALSE(All.IsPlaying(loading));
    All.Stop(fading, 0.5f);
    Hear(0.3f);
    EXPECT_TRUE(All.IsPlaying(fading));
    Hear(0.3f);
    EXPECT_FALSE(All.IsPlaying(fading));
    scope.End();
    EXPECT_FALSE(All.IsPlaying(scoped));
    All.Stop(0), All.Stop(fading);
}

TEST_F(SoundTest, GroupsFadeByATwentiethEachSecondFifth)
{
    SoundGroup& music = *All.Group("Music");
    music.Fade(1, 0.5f);
    Hear(1);
    EXPECT_NEAR(music.Loudness(), 0.8f, 0.021f);
    Hear(2);
    EXPECT_NEAR(music.Loudness(), 0.5f, 1e-4f);
    EXPECT_EQ(All.Group("Nothing"), nullptr);
}

TEST_F(SoundTest, AMissingSoundIsSilenceWithOneLogLine)
{
    All.Play("none.ogg", "Sound"), All.Play("none.ogg", "Sound");
    Hear(0.1f);
    ASSERT_EQ(Errors.size(), 1u);
    EXPECT_NE(Errors[0].find("none.ogg"), std::string::npos);
    Errors.clear();
}

}
