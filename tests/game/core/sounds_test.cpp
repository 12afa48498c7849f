/*
 * Checks that a second solo, started while the first still runs, keeps the music down for its own
 * time.
 */
#include "game/core/sounds.h"

#include "engine/sound/sounds.h"
#include "tests/test_game.h"

namespace {

using namespace game;

// The timer of an earlier solo must not end the next one.
TEST(SoundHelpers, EachSoloLastsItsFullTime)
{
    TestGame game;
    const engine::SoundGroup& music = *The<engine::Sounds>().Group("Music");
    const float whole = music.Loudness();
    for (int i = 0; i < 2; ++i) {
        StartSolo("EnvSound", 0);
        StopSoloLater("EnvSound", 1, 1000);
        game.Run(0.6f);
    }
    // Read 0.6 seconds into the second solo; the music must still get quieter after this.
    const float before = music.Loudness();
    game.Run(0.3f);
    EXPECT_LT(music.Loudness(), before);
    game.Run(3);
    EXPECT_FLOAT_EQ(music.Loudness(), whole);
}

}
