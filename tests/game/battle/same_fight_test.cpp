/*
 * Plays the same seeded battle several times and compares text snapshots, so that a fight whose
 * course depends on how it is watched gives a different string. Fight enters the battle, drives it
 * by clock steps and collects a DescribeFight text after each of four parts. The first test
 * compares these texts between ways of watching, and the second compares the end of two
 * identically played missions. Each run builds its own TestGame, and the seed has to be set before
 * the battle is entered.
 */
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/input/input.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/queries.h"
#include "game/core/scene_events.h"
#include "game/lobby/chapter_manager.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

struct ViewOptions { // how the player watches a fight; must not change its result
    float Speed = 1;
    bool HasPause = false, HasPicture = false;
    int BattlesBefore = 0;
};

using EventType = engine::InputEvent::Type;
void Press(EventType kind) { The<engine::Input>().Feed({.Kind = kind, .Key = engine::KeyCode::Right}); }

// The state of the random generator is part of the text, so fights that drew different random
// numbers are told apart even while health and positions still agree.
std::string DescribeFight()
{
    std::string seen = Format("{0} {1}: ", BattlePassedTime(), The<engine::Random>().State());
    for (const TargetableObject* hero : AllAliveRoles()) {
        const Vec3 at = hero->Object().Position();
        seen += Format("{0} {1} {2}, ", hero->CurHp(), at.X, at.Z);
    }
    for (const Enemy* enemy : The<BattleManager>().BattleEnemyManager().GetAllEnemy()) {
        if (enemy->IsDead()) continue; // equal fights may remove dead bodies at different times
        const Vec3 at = enemy->Object().Position();
        seen += Format("{0} {1} {2} {3}, ", enemy->GetEnemyData().TypeId, enemy->CurHp(), at.X, at.Z);
    }
    return seen;
}

// Returns the state of the fight after each ten seconds.
std::vector<std::string> Fight(const ViewOptions& options)
{
    TestGame game({.HasPicture = options.HasPicture});
    std::vector<std::string> story;
    // With BattlesBefore = 9 the rounds 0 to 8 are left after three seconds and round 9 is the one
    // measured. Seeding in every round keeps the earlier battles from shifting its random numbers.
    for (int round = 0; round <= options.BattlesBefore; ++round) {
        The<ChapterManager>().SetCurrentStage(1011);
        The<engine::Random>().Seed(5);
        Fire(EnterToBattle{BattleModeEnum::CHAPTER});
        game.RunTo<ProcedureBattle>();
        game.RunUntil([] { return BattlePassedTime() > 0; });
        if (round < options.BattlesBefore) {
            game.Run(3);
            Fire(BackToMenu{});
            game.RunTo<ProcedureChangeSceneBattleToMenu>();
            game.ToLobby();
        }
    }
    engine::Clock& clock = The<engine::Clock>();
    clock.SetSpeed(options.Speed);
    // Progress is counted in clock steps, not in frames, so that snapshots at different speeds
    // belong to the same moment of the fight: steps 600, 1200, 1800 and 2400.
    const int64_t since = clock.StepCount();
    bool hasPaused = false;
    for (int part = 1; part <= 4; ++part) {
        while (clock.StepCount() < since + part * 600) {
            // Steps since the start. From step 300 to 420 the leader runs to the right.
            const int64_t now = clock.StepCount() - since;
            // The comparison is exact, so a frame has to begin at steps 300 and 420. With two
            // steps per frame this holds: 0, 2, ..., 300.
            if (now == 300 || now == 420) Press(now == 300 ? EventType::KeyDown : EventType::KeyUp);
            game.App->Frame(1 / 60.f);
            // Waits for a bullet, so that the pause interrupts objects in flight. The flag limits
            // it to one pause.
            if (options.HasPause && part == 2 && !hasPaused && !The<engine::Entities>().InGroup("Bullet").empty()) {
                hasPaused = true;
                clock.Pause();
                game.Run(10);
                clock.Resume();
            }
        }
        story.push_back(DescribeFight());
    }
    // Fails if no bullet appeared in the second part, because the case would then have compared
    // fights without a pause.
    EXPECT_EQ(hasPaused, options.HasPause);
    return story;
}

TEST(SameFight, SpeedPauseAndPictureChangeNothing)
{
    const auto usual = Fight({});
    // The texts after 20 and 30 seconds must differ, or the equalities below would only compare a
    // fight that stands still.
    EXPECT_NE(usual[1], usual[2]);
    for (const auto& [name, how] :
         std::initializer_list<std::pair<const char*, ViewOptions>>{{"again", {}},
                                                                    {"at speed 2", {.Speed = 2}},
                                                                    {"with a pause", {.HasPause = true}},
                                                                    {"drawn", {.HasPicture = true}},
                                                                    {"as the tenth battle", {.BattlesBefore = 9}}}) {
        const auto other = Fight(how);
        for (size_t i = 0; i < usual.size(); ++i)
            EXPECT_EQ(other[i], usual[i]) << name << ", " << i * 10 + 10 << " s";
    }
}

// Plays the first stage of each daily mission twice, with the same player actions.
class SameFightOf : public testing::TestWithParam<int> {};
TEST_P(SameFightOf, SameSeedGivesSameMission)
{
    constexpr int Seconds = 38;
    std::string seen[2];
    for (std::string& one : seen) {
        TestGame game;
        EnterStage(GetParam());
        for (int frame = 0; frame < Seconds * 60; ++frame) {
            // The action depends on the frame number, so both runs get the same input at the same
            // moment.
            ActInBattle(frame);
            game.App->Frame(1 / 60.f);
        }
        // Two empty battlefields would also give equal texts, so some enemies must be present at
        // the end.
        EXPECT_GT(The<BattleManager>().BattleEnemyManager().GetActivatedEnemyNumber(), 0);
        one = DescribeFight();
    }
    EXPECT_EQ(seen[0], seen[1]);
}
INSTANTIATE_TEST_SUITE_P(, SameFightOf, testing::Values(100001, 200001, 300001, 400001, 500001));

}
