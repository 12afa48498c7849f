#include "engine/input/input.h"
#include "game/dev/sample_player.h"
#include "tests/test_game.h"

#include <random>

using engine::InputEvent;
using engine::The;

// Two fingers touch random positions, also while pages open, scenes change and heroes fight. No error may be logged,
// and the game must still run at the end.
TEST(CarelessPlayer, BreaksNothing)
{
    for (const bool isNew : {true, false}) {
        const engine::TemporaryFolder folder;
        if (!isNew) game::WriteSamplePlayer("content/samples/player", folder.Path);
        TestGame game({.DataFolder = folder.Path, .HasPicture = true}); // adverts need a display
        std::mt19937 random(7);
        const auto any = [&](int limit) { return int(random() % unsigned(limit)); };
        const auto frames = [&](int count) {
            for (int i = 0; i < count; ++i) ASSERT_TRUE(game.App->Frame(1 / 60.f));
        };
        for (int touch = 0; touch < 300; ++touch) {
            const int finger = any(8) == 0;
            const engine::Vec2 position{float(any(720)), float(any(1440))};
            const auto feed = [&](InputEvent::Type kind, engine::Vec2 at) {
                The<engine::Input>().Feed({.Kind = kind, .Finger = finger, .Position = at});
            };
            feed(InputEvent::Type::FocusGained, position);
            feed(InputEvent::Type::TouchDown, position);
            frames(any(3));
            if (any(3) == 0) feed(InputEvent::Type::TouchMove, position + engine::Vec2{float(any(400)) - 200, 90});
            frames(any(3) == 0 ? any(40) : 0);
            feed(any(20) == 0 ? InputEvent::Type::FocusLost : InputEvent::Type::TouchUp, position);
            frames(any(4) == 0 ? any(90) : any(5));
        }
    }
}
