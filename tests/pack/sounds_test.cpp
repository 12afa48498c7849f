/*
 * Packs small made-up content folders and compares the resulting files and error lists with
 * expected ones, then tests the synthesizer without packing. The packing tests share one path:
 * Content.Write stores source files, PackContent packs them and returns the errors, and Files
 * holds what came out. The synthesizer tests go from ReadRecipe to Render, then to SetLoudness or
 * MakeLoop, and measure the samples of the wave.
 */
#include "pack/loudness.h"
#include "pack/synth.h"
#include "tests/pack/packed.h"

#include <algorithm>
#include <cmath>

using namespace pack;
using Texts = std::vector<std::string>;

namespace {

using MadeContent = PackedContent;

TEST_F(MadeContent, SoundsOfALineDifferAndFilesReplaceThem)
{
    // The row stands for three sounds, 7, 8 and 9, with one recipe. The file 9.ogg below takes the
    // place of the third, so its bytes arrive unchanged.
    Content.Write("sounds/game.tsv",
                  "#\tId\n\t7-8,9\tsteps\tnoise 900>250 .06 + sine 110 .05 v.5\t0.5\t128\t1\t18\t\n");
    Content.Write("sounds/9.ogg", "mine");
    ASSERT_EQ(PackContent(), Texts{});
    const auto first = Files;
    EXPECT_EQ(Files["Sounds/GameSound/7.ogg"].substr(0, 4), "OggS");
    EXPECT_NE(Files["Sounds/GameSound/7.ogg"], Files["Sounds/GameSound/8.ogg"]);
    EXPECT_EQ(Files["Sounds/GameSound/9.ogg"], "mine");

    // The output folder is deleted, so the second run finds none of the first run's files there.
    std::filesystem::remove_all(Assets.Path);
    PackContent();
    EXPECT_EQ(Files, first); // packing the same content again produces identical files
}

TEST_F(MadeContent, ErrorsInSoundsMusicAndEffectsAreReportedWithTheirLine)
{
    Content.Write("sounds/ui.tsv",
                  "#\n\t1\t\tpluk 294 .1\t0.5\n\t2\t\tpluck 294\t0.5\n\t3\t\tpluck 294 .1 loud\t0.5\n"
                  "\t4\t\tpluck 294 .1\t0.5\n\t4\t\tpluck 294 .1\t0.5\n");
    Content.Write("sounds/music.tsv", "#\n\t1\t\tlobby\t0.5\n");
    Content.Write("sounds/music/street.txt", "tempo 100\norder A\nA bass h2\n");
    Content.Write("effects/families.json", R"({"hit": {"systems": []}})");
    Content.Write("effects/game.tsv",
                  "#\n\t1\t\thit\tred\t1\t1\t\n\t2\t\thid\tred\t1\t1\t\n\t1\t\thit\tred\t1\t1\t\n");
    Content.Write("effects/ui.tsv", "#\n\t10001\t\thit\tred\t1\t1\t\n");
    const Texts errors = PackContent();
    for (const std::string error :
         {"sounds/ui.tsv:2 pluk: unknown wave; allowed are sine, tri, saw, square, noise, pluck and voice",
          "sounds/ui.tsv:3 \"pluck 294\": expected a wave, a pitch and seconds",
          "sounds/ui.tsv:4 loud: unknown option; allowed are soft, held, lp, vib, at, v and x",
          "sounds/ui.tsv:6 Id: 4 is already used", "sounds/music.tsv:2 there is no piece lobby",
          "sounds/music.tsv the table Music has no rows, so the game would not start",
          "sounds/music/street.txt h2 is not a note",
          "effects/game.tsv:3 there is no family hid in effects/families.json",
          "effects/game.tsv:4 Id: 1 is already used"}) {
        EXPECT_NE(std::find(errors.begin(), errors.end(), error), errors.end()) << error;
    }
    // The nine wanted texts differ from each other, so this count proves that nothing else was
    // reported, for example about the valid row of effects/ui.tsv.
    EXPECT_EQ(errors.size(), 9u) << errors.front();
}

TEST_F(MadeContent, EffectsUseTheirColorAndSizeAndSingleIdsReplaceRanges)
{
    Content.Write("effects/families.json", R"({"colours": {"gold": "#FFC83A"},
        "hit": {"systems": [{"burst": 6, "size": [0.5, 0], "colour": ["$c", "$c80"]}]}, "ring": {"systems": []}})");
    // Id 3 has a row of its own and also lies in the range 1-5. The single id wins although the
    // range comes later in the file.
    Content.Write("effects/game.tsv", "#\n\t3\t\thit\tgold\t2\t1\t\n\t1-5\t\tring\tgold\t1\t0\t\n");
    Content.Write("effects/ui.tsv", "#\n\t10001\t\thit\tgold\t1\t1\t\n");
    ASSERT_EQ(PackContent(), Texts{});
    const std::string& effect = Files["Effects/hit_3.object"];
    // The size 2 of the row turns [0.5,0] into [1,0]. $c becomes the colour gold, and the 80 after
    // it stays as the alpha digits.
    EXPECT_NE(effect.find(R"("burst":6,"size":[1,0],"colour":["#FFC83A","#FFC83A80"],"duration":1)"),
              std::string::npos)
        << effect;
    EXPECT_TRUE(Files.contains("Effects/ring_1.object"));
    EXPECT_EQ(Files["Configs/DataTables/GameEffect.bytes"].find("ring_3"), std::string::npos);
    EXPECT_NE(Files["Configs/DataTables/GameEffect.bytes"].find("hit_3"), std::string::npos);
}

// Returns the loudness for human ears of a sound's loudest twentieth of a second.
float Loudness(Waveform wave)
{
    EarFilter ear;
    for (float& value : wave) value = ear(value);
    constexpr size_t window = SampleRate / 20;
    float max = 0;
    // Windows overlap by half, so a short loud part on the border of two windows lies inside a
    // third. A wave shorter than one window gives 0.
    for (size_t at = 0; at + window <= wave.size(); at += window / 2) {
        float sum = 0;
        for (size_t i = at; i < at + window; ++i) sum += wave[i] * wave[i];
        max = std::max(max, std::sqrt(sum / window));
    }
    return max;
}

TEST(Synth, EqualLoudnessAndNeverClipped)
{
    for (const char* recipe :
         {"sine 200 .5 held", "noise 8000 .3", "voice 110>70 .9 vib5 lp900", "sine 3000 .3 held"}) {
        Waveform wave = Render(ReadRecipe(recipe));
        SetLoudness(wave, 0.2f);
        EXPECT_NEAR(Loudness(wave), 0.2f, 0.004f) << recipe;
        EXPECT_NEAR(wave.back(), 0, 0.05f) << recipe; // no click at the end
    }
    // These sounds must be raised to the highest peak that does not clip.
    for (const char* recipe : {"noise 8000 .01", "sine 30 .5"}) {
        Waveform wave = Render(ReadRecipe(recipe));
        SetLoudness(wave, 0.2f);
        float peak = 0;
        for (const float value : wave) peak = std::max(peak, std::abs(value));
        // The wanted loudness is not checked here, because the limit of the peak stops the gain
        // first.
        EXPECT_NEAR(peak, 0.75f, 0.001f) << recipe;
    }
}

TEST(Synth, LoopsHaveNoGap)
{
    auto layers = ReadRecipe("noise 2600 .6 held lp3400 + tri 220 .6 held");
    for (Layer& layer : layers) layer.IsEndless = true;
    Waveform wave = Render(layers);
    MakeLoop(wave);
    wave.insert(wave.end(), wave.begin(), wave.end());
    constexpr size_t window = SampleRate / 100;
    float min = 1e9f, max = 0;
    for (size_t at = 0; at + window < wave.size(); at += window) {
        float sum = 0;
        for (size_t i = at; i < at + window; ++i) sum += wave[i] * wave[i];
        min = std::min(min, sum);
        max = std::max(max, sum);
    }
    // The sums are of squares, so a factor of 8 allows amplitudes to differ by about 2.8 between
    // the quietest and the loudest hundredth of a second.
    EXPECT_GT(min, max / 8);
}

}
