/*
 * Tests the sound service in two ways. SoundTest looks only at its state: which sounds play, which
 * are refused and how group volumes change, while Advance runs asset loading and sound frames
 * together. SoundOutputTest also opens SDL's dummy device and records what the mixer puts out, so
 * loudness, limits and clicks can be measured in samples. The recording arrives on the audio
 * thread, so the tests wait for new output after each change instead of reading at once.
 */
#include "engine/sound/sounds.h"
#include "tests/engine/base/base_test.h"

#include <condition_variable>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <mutex>
#include <SDL_mixer.h>
#include <thread>

using namespace engine;

namespace {

struct SoundTest : BaseTest {
    // The process id keeps test processes that run at the same time out of each other's folder,
    // which the destructor deletes.
    std::filesystem::path Folder = std::filesystem::temp_directory_path() / ("sounds" + std::to_string(::getpid()));
    Sounds& All = The<Sounds>();

    SoundTest()
    {
        std::filesystem::create_directories(Folder);
        std::ofstream(Folder / "shot.ogg") << "x";
        The<Assets>().Mount(Folder.string());
    }
    ~SoundTest() override { std::filesystem::remove_all(Folder); }

    void Advance(float seconds)
    {
        // Adding 0.5 rounds to the nearest frame, so that a product such as 5.9999 still gives 6
        // frames.
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) {
            Frame();
            All.Frame(1 / 60.f);
        }
    }
};

TEST_F(SoundTest, FullGroupsEndTheLeastImportantSound)
{
    std::vector<int> ids;
    // Six sounds fill the group. A higher number means less important, so the seventh sound ends
    // ids[2] with its 200.
    for (int i = 0; i < 6; ++i)
        ids.push_back(All.Play("shot.ogg", "EnvSound", {.Loop = true, .Priority = i == 2 ? 200 : 100}));
    const int more = All.Play("shot.ogg", "EnvSound", {.Loop = true, .Priority = 100});
    EXPECT_FALSE(All.IsPlaying(ids[2]));
    EXPECT_EQ(All.Play("shot.ogg", "EnvSound", {.Priority = 150}), 0); // refused: less important than all others
    const int next = All.Play("shot.ogg", "EnvSound", {.Loop = true, .Priority = 100});
    EXPECT_FALSE(All.IsPlaying(ids[0])); // stopped: the oldest sound of equal priority
    EXPECT_TRUE(All.IsPlaying(more) && All.IsPlaying(next));
}

TEST_F(SoundTest, StopFadeAndScopeEndSounds)
{
    Scope scope;
    const int loading = All.Play("shot.ogg", "Sound", {.Loop = true});
    // The sound is stopped before its file has loaded, and it must not begin when loading ends.
    All.Stop(loading);
    const int fading = All.Play("shot.ogg", "Sound", {.Loop = true}),
              scoped = All.Play("shot.ogg", "Sound", {.Loop = true, .Owner = &scope});
    Advance(0.1f);
    EXPECT_FALSE(All.IsPlaying(loading));
    All.Stop(fading, 0.5f);
    Advance(0.3f);
    EXPECT_TRUE(All.IsPlaying(fading));
    Advance(0.3f);
    EXPECT_FALSE(All.IsPlaying(fading));
    scope.End();
    EXPECT_FALSE(All.IsPlaying(scoped));
    // 0 is the id of a refused sound, and `fading` has already ended. Stopping either must do no
    // harm.
    All.Stop(0);
    All.Stop(fading);
}

TEST_F(SoundTest, MusicFadesOutWhenTheNextIsLoaded)
{
    std::ofstream(Folder / "next.ogg") << "x";
    const int first = All.Play("shot.ogg", "Music", {.Loop = true});
    Advance(0.1f);
    All.Stop(first, 0.5f);
    const int next = All.Play("next.ogg", "Music", {.Loop = true});
    // These 60 frames last a second, twice the fade time, yet the first music must keep playing
    // until its successor has loaded.
    for (int i = 0; i < 60; ++i) All.Frame(1 / 60.f); // does not call Assets::Frame, so next.ogg stays pending
    EXPECT_TRUE(All.IsPlaying(first));
    Advance(0.6f);
    EXPECT_FALSE(All.IsPlaying(first));
    EXPECT_TRUE(All.IsPlaying(next));
}

TEST_F(SoundTest, GroupsChangeTheirVolumeInSmallSteps)
{
    SoundGroup& music = *All.Group("Music");
    music.FadeTo(0.5f);
    Advance(1);
    // The volume moves by 0.2 per second: 1 falls to 0.8 after one second and needs 2.5 seconds to
    // reach 0.5.
    EXPECT_NEAR(music.Loudness(), 0.8f, 0.021f);
    Advance(2);
    EXPECT_NEAR(music.Loudness(), 0.5f, 1e-4f);
    music.FadeTo(1);
    Advance(0.5f);
    EXPECT_NEAR(music.Loudness(), 0.6f, 0.021f); // the volume rises from its current value
    EXPECT_EQ(All.Group("Nothing"), nullptr);
}

TEST_F(SoundTest, MissingSoundsAreSilentAndLoggedOnce)
{
    All.Play("none.ogg", "Sound");
    All.Play("none.ogg", "Sound");
    Advance(0.1f);
    ASSERT_EQ(Errors.size(), 1u);
    EXPECT_NE(Errors[0].find("none.ogg"), std::string::npos);
    Errors.clear();
}

TEST_F(SoundTest, IgnoresASoundThatHasJustBegun)
{
    // The first pass repeats the sound while its file is still loading, the second when it is
    // loaded. The repeat is refused in both, and 0.1 s later the sound may play again.
    for (const bool isLoaded : {false, true}) {
        const int shot = All.Play("shot.ogg", "Sound");
        EXPECT_EQ(The<Assets>().Load<SoundAsset>("shot.ogg").IsDone(), isLoaded);
        EXPECT_EQ(All.Play("shot.ogg", "Sound"), 0);
        EXPECT_TRUE(All.IsPlaying(shot));
        Advance(0.1f);
    }
    EXPECT_NE(All.Play("shot.ogg", "Sound"), 0);
}

// ---- Output of the mixer, recorded with SDL's dummy device ----

struct RecordingDevice {
    RecordingDevice()
    {
        // SDL reads this variable when it opens the audio device, so it has to be set first.
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        Sounds::OpenDevice();
        Mix_SetPostMix(
            [](void* self, Uint8* bytes, int size) {
                auto& me = *static_cast<RecordingDevice*>(self);
                // SDL calls this on its audio thread, while the test reads Given on its own.
                const std::lock_guard guard(me.Lock);
                const auto* samples = reinterpret_cast<const int16_t*>(bytes);
                // `size` counts bytes, and a sample has two.
                me.Given.insert(me.Given.end(), samples, samples + size / 2);
                me.Comes.notify_one();
            },
            this);
    }
    ~RecordingDevice()
    {
        Mix_SetPostMix(nullptr, nullptr); // SDL_mixer would call the callback for the next device, too
        Sounds::CloseDevice();
    }

    // Calls `change`, then waits for at least `samples` new samples of output and returns them.
    std::vector<int16_t> Next(size_t samples, const std::function<void()>& change = {})
    {
        // The lock is free while `change` runs. A mixer call in there may wait for the audio
        // thread, whose callback may be waiting for Lock, and holding it would block both.
        std::unique_lock guard(Lock);
        Given.clear();
        guard.unlock();
        if (change) change();
        guard.lock();
        // The condition is checked before waiting, so output that came during `change` counts too.
        // The result may be longer than `samples`.
        Comes.wait(guard, [&] { return Given.size() >= samples; });
        return Given;
    }

    std::mutex Lock;
    std::condition_variable Comes;
    std::vector<int16_t> Given;
};

// The order of the bases matters: the device opens before SoundTest is built and closes after it
// is destroyed.
struct SoundOutputTest : RecordingDevice,
                         SoundTest { // "shot.ogg" has a constant level: each jump in the output is a fault
    static constexpr size_t Buffer = 1024 * 2;
    static constexpr int16_t Steady = 8000;

    // Replaces the one-letter file of SoundTest by one second of real samples.
    SoundOutputTest() { Write("shot.ogg", 44100); }

    void Write(const char* name, uint32_t count) const
    {
        constexpr uint32_t rate = 44100;
        // `count` is in frames of two 16-bit samples, 4 bytes each: 1000 frames give 4000 bytes,
        // or 2000 samples.
        const uint32_t size = count * 4;
        const uint32_t head[] = {0x46464952, size + 36, 0x45564157, 0x20746d66, 16,  0x00020001,
                                 rate,       rate * 4,  0x00100004, 0x61746164, size};
        const std::vector<int16_t> samples(size / 2, Steady);
        std::ofstream file(Folder / name, std::ios::binary);
        file.write(reinterpret_cast<const char*>(head), sizeof head);
        file.write(reinterpret_cast<const char*>(samples.data()), size);
    }

    int Loudness(const SoundOptions& options, Vec3 ear) // output level after some audio buffers
    {
        All.SetListener(ear, {});
        const int id = All.Play("shot.ogg", "Sound", options);
        Advance(0.1f);
        // Earlier buffers may still hold the previous level, so only the last sample after four
        // buffers is used.
        const int loud = Next(4 * Buffer).back();
        All.Stop(id);
        Advance(0.1f);
        return loud;
    }
};

TEST_F(SoundOutputTest, SoundsWithoutAPositionIgnoreTheDistance)
{
    const SoundOptions nowhere{.Loop = true, .SpatialBlend = 1},
        here{.Loop = true, .Position = Vec3{}, .SpatialBlend = 1};
    const int loud = Loudness(nowhere, {});
    // Makes sure that the sound can be heard at all, or the comparisons below could pass with
    // silence.
    EXPECT_GT(loud, Steady / 2);
    EXPECT_NEAR(Loudness(nowhere, {100, 0, 0}), loud, 20);
    EXPECT_NEAR(Loudness(here, {}), loud, 20);
    EXPECT_EQ(Loudness(here, {0, 0, 100}), 0);
}

TEST_F(SoundOutputTest, AnEndedSoundKeepsItsChannelUntilItsVoiceIsRemoved)
{
    Write("short.ogg", 1000);
    const int late = All.Play("shot.ogg", "Sound", {.Loop = true}); // loads until The<Assets>().Frame()
    const auto loaded = The<Assets>().LoadNow<SoundAsset>("short.ogg");
    const int ended = All.Play("short.ogg", "Sound");
    // Starts only "short.ogg", which LoadNow has made ready. Its 1000 frames last about 23 ms.
    All.Frame(1 / 60.f);
    while (Mix_Playing(-1) > 0) std::this_thread::yield();
    EXPECT_TRUE(All.IsPlaying(ended));
    // The next sound frame has to start `late` and remove `ended` together. If `late` were given
    // the channel that `ended` still holds, removing `ended` would silence it.
    The<Assets>().Frame();
    All.Frame(1 / 60.f);
    EXPECT_TRUE(All.IsPlaying(late));
    EXPECT_FALSE(All.IsPlaying(ended));
}

TEST_F(SoundOutputTest, WarningsLowerOtherSoundsForTwoSeconds)
{
    const int loud = Loudness({.Loop = true}, {});
    All.Play("shot.ogg", "Sound", {.Loop = true});
    const auto warn = [this] {
        // With volume 0 the warning adds nothing to the output, so the measured level is that of
        // the other sound alone.
        All.Play("shot.ogg", "UISound", {.Volume = 0, .Loop = true, .IsWarning = true});
        Advance(0.2f);
        return Next(4 * Buffer).back();
    };
    All.Group("UISound")->SetMuted(true);
    EXPECT_NEAR(warn(), loud, 20); // a muted warning does not lower the other sound
    All.Group("UISound")->SetMuted(false);
    All.StopAll();
    Advance(0.1f);
    All.Play("shot.ogg", "Sound", {.Loop = true});
    EXPECT_NEAR(warn(), loud * 0.3f, 20);
    // The warning loops on, so the level returns because the two seconds are over, not because the
    // warning has ended.
    Advance(2.5f);
    EXPECT_NEAR(Next(4 * Buffer).back(), loud, 20);
}

TEST_F(SoundOutputTest, SoundsEndWithoutClicksAndTheirSumIsLimited)
{
    std::vector<int> ids;
    for (int i = 0; i < 16; ++i) ids.push_back(All.Play("shot.ogg", "Sound", {.Loop = true}));
    Advance(0.1f);
    const auto all = Next(4 * Buffer);
    // 16 * 8000 = 128000 would be far beyond the 16-bit range. The level must exceed two sounds,
    // yet stay below 29000.
    EXPECT_GT(all.back(), 20000);
    EXPECT_LT(*std::max_element(all.begin(), all.end()), 29000);
    for (const int id : ids) {
        if (id != ids[0]) All.Stop(id);
    }
    Advance(0.1f);
    Next(40 * Buffer); // until the buffers contain only the sound ids[0]
    const auto last = Next(4 * Buffer, [&] {
        All.Stop(ids[0]);
        All.Frame(0.1f); // a long game frame
    });
    int jump = 0;
    // Left and right samples alternate, so the previous sample of the same channel is two places
    // back.
    for (size_t i = 2; i < last.size(); ++i) jump = std::max(jump, std::abs(last[i] - last[i - 2]));
    EXPECT_GT(last.front(), Steady / 2);
    EXPECT_EQ(last.back(), 0);
    // Falling from the steady level to 0 in one go would be a jump of thousands; 80 is the limit
    // here.
    EXPECT_LT(jump, Steady / 100);
}

}
