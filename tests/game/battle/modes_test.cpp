/*
 * Plays whole battles by stage number, 1011 for a chapter and 100001 to 500001 for the other
 * modes, and checks what must hold at their edges: leaving, pausing, winning, losing and going on.
 * The tests start through BattleGame, then advance simulated time with Run, or with RunUntil,
 * whose condition also does the player's part on each step. BeginFight takes most of them past the
 * loading and the questions before a fight. Results are read from the battle, the open forms, the
 * clock and the saved modules. Table rows that a test shortens are edited before the battle that
 * reads them is entered.
 */
#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "game/battle/control/battle_mode_story.h"
#include "game/battle/enemies/boss_ele_saw_man.h"
#include "game/core/db_modules.h"
#include "game/data/rows/trial.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/data/put_rows.h"

#include <malloc.h>

using namespace battles;

namespace {

// Leaves battles of all modes after different times: while loading, in a cutscene, a dialogue, the count-down or the
// fight, or before the finish form. After each battle, as many objects must exist as after the previous battle of the
// same mode.
TEST(Modes, FiftyBattlesLeaveNothingBehind)
{
    constexpr int Stages[] = {1011, 100001, 200001, 300001, 400001, 500001}, ModeCount = 6;
    constexpr size_t AllowedGrowth = 3'000'000; // of memory pools, in bytes
    // One game serves all rounds, since the counts of a battle are compared with those of an
    // earlier battle in the same process.
    BattleGame game;
    std::vector<int> countsByMode[ModeCount]; // numbers of objects after the previous battle
    size_t memory = 0;
    for (int round = 0; round < 50; ++round) {
        game.Enter(Stages[round % ModeCount]);
        // Gives each length from 0 to 24 seconds twice in 50 rounds, because 7 and 25 share no
        // factor. Round 4 lasts 28 % 25 = 3 seconds. Rounds 0 and 25 both last 0 seconds, but in
        // different modes, as 25 % 6 = 1.
        const int seconds = round * 7 % 25;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            ActInBattle(frame);
            game.Run(1 / 60.f);
        }
        // Rounds 3, 7, 11 and so on are lost first and left one second later, while the defeat is
        // still being shown.
        if (round % 4 == 3) {
            game.Battle().BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD);
            game.Run(1);
        }
        Fire(BackToMenu{});
        game.RunTo<ProcedureMenu>();
        game.ToLobby();
        game.Run(1);
        const std::vector<int> now{engine::Events::HandlerCount(), The<engine::Timers>().Count(),
                                   The<engine::Routines>().Count(), The<engine::Entities>().Count()};
        auto& before = countsByMode[round % ModeCount];
        // The first battle of a mode may create objects that stay for good, so its counts are
        // overwritten without a comparison. Checks begin at round 12, which is compared with round
        // 6, the second battle of the same mode.
        if (round >= 2 * ModeCount) { EXPECT_EQ(now, before) << "after battle " << round << ", " << seconds << " s"; }
        before = now;
        // Measured half-way, when each mode has been played at least four times. The 24 battles
        // after it together must stay below the allowed growth, so a small leak per battle adds up
        // and shows.
        if (round == 50 / 2) memory = mallinfo2().uordblks;
    }
    EXPECT_LT(mallinfo2().uordblks, memory + AllowedGrowth);
}

// The machine gun mode and the tower have no cutscenes: the boss appears and burns at once, and can be killed.
TEST(Modes, BossChangesStateWithoutCutscene)
{
    constexpr int Rampart = 300001, Tower = 500001;
    for (const int stage : {Rampart, Tower}) {
        SCOPED_TRACE(stage);
        BattleGame game;
        auto& gun = Edit(GetDRBattleBaseMiniGun(Rampart));
        auto& layer = Edit(GetRoadOfTrialEnemyLib(101));
        gun.NaturalRefresh = {{2, 0, 0, 0, 0, 0}, {0, 1, 1, 0, 0, 0}};
        layer.NaturalRefresh = {{2, 0, 0, 0, 0, 0, 0}, {0, 1, 1, 0, 0, 0, 0}};
        // Both waves draw from a library with the single entry 41010, so the elite enemy of the
        // second wave is certain to be this boss.
        gun.NaturalRefreshLibElite = layer.NaturalRefreshLibElite = {{{41010, 100}}, {{41010, 100}}};
        auto& test = The<::game::Test::TestComponent>();
        // With heroes that hold their fire, the boss should lose health only through the strikes
        // below, which keeps the numbers exact.
        test.RoleStopFire = test.IsRoleInvincible = true;
        game.Enter(stage);

        int frame = 0;
        Boss_EleSawMan* man = nullptr;
        // Keeps the first enemy that casts to the boss type and goes on until it is active, since
        // it can be listed before that. The pointer is used for the rest of the loop pass.
        const auto look = [&] {
            stage == Tower ? ActInBattle(frame++) : CloseInstructions();
            for (Enemy* enemy : game.ActivatedEnemies()) {
                if (!man) man = dynamic_cast<Boss_EleSawMan*>(enemy);
            }
            return man && man->IsActive();
        };
        ASSERT_TRUE(game.RunUntil(look, 60));
        const auto strike = [&](float share) {
            const Hit hit = MakeHit();
            // The damage is a share of the full health, not of what is left: 0.95 leaves about a
            // twentieth, and 2 is more than any health the boss can have.
            hit->Damage = int(float(man->MaxHp()) * share);
            hit->DamageType = DamageType::REAL;
            man->ApplyDamage(hit);
            game.Run(0.1f);
        };
        game.Run(2);
        strike(0.95f);
        // This blow would kill twice over, yet the boss must survive it: running out of health the
        // first time starts the change of state instead of death.
        strike(2);
        ASSERT_FALSE(man->IsDead());
        // The second state begins with full health, so both conditions together mark the end of
        // the change. Only after it can a strike be deadly.
        game.RunUntil([&] { return man->IsChangeState && man->CurHp() == man->MaxHp(); }, 40);
        game.Run(2);
        strike(2);
        EXPECT_TRUE(man->IsDead());
        // The tower has no end after one layer, so reaching layer 2 is its sign of success. The
        // same difference explains the expected result NONE below.
        const auto isOver = [stage] {
            BattleGame::Kill(); // kills all enemies that are left
            return stage == Tower ? The<TrialLandManager>().GetCurrentLayer() == 2
                                  : The<BattleManager>().IsBattleFinish();
        };
        game.RunUntil(isOver, 5);
        EXPECT_EQ(game.Result(),
                  stage == Tower ? BattleFinishResultEnum::NONE : BattleFinishResultEnum::MISSION_SUCESS);
    }
}

// Starts a fight in any mode and answers everything that the player is asked before it.
void BeginFight(BattleGame& game, int stage)
{
    // The heroes neither shoot nor die, so the fight can't end by itself while a test examines it.
    auto& test = The<::game::Test::TestComponent>();
    test.RoleStopFire = test.IsRoleInvincible = true;
    game.Enter(stage);
    int frame = 0;
    // The battle form marks the start of the fight. The frame number keeps growing over the steps,
    // because ActInBattle receives it to choose its next action.
    game.RunUntil(
        [&] {
            ActInBattle(frame++);
            return The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr;
        },
        60);
    game.Run(1);
}

TEST(Modes, EscapePausesAndResumes)
{
    using EventType = engine::InputEvent::Type;
    BattleGame game;
    // Sends a full key stroke, down and up, and then leaves half a second for pages to open or
    // close.
    const auto press = [&] {
        for (const EventType what : {EventType::KeyDown, EventType::KeyUp})
            The<engine::Input>().Feed({.Kind = what, .Key = engine::KeyCode::Escape});
        game.Run(0.5f);
    };
    for (const int stage : {1011, 100001, 200001, 300001, 400001, 500001}) {
        SCOPED_TRACE(stage);
        BeginFight(game, stage);
        press();
        EXPECT_TRUE(The<engine::Clock>().IsPaused());
        if (stage == 500001) { // in the tower, a question can cover the pause page
            // Giving up asks for confirmation above the pause page. The next Escape may close only
            // that question, so the clock must still stand; the Escape after it resumes the fight.
            game.Press("TrialLandPauseForm.panel.giveUp");
            game.Run(0.5f);
            press();
            EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::CommonConfirmTipsForm));
            EXPECT_TRUE(The<engine::Clock>().IsPaused());
        }
        press();
        EXPECT_FALSE(The<engine::Clock>().IsPaused());
        Fire(BackToMenu{});
        game.LeaveBattle();
        game.ToLobby();
    }
}

// A late answer from the store, or an advert, can open pages of the lobby while the battle loads.
TEST(Modes, NoPageOfTheLobbyCoversTheFight)
{
    BattleGame game;
    auto& forms = The<engine::Forms>();
    // Fires the event directly instead of calling Enter, so that the test can stop in the middle
    // of the scene change and open pages there.
    Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    game.RunTo<ProcedureChangeSceneMenuToBattle>();
    ShowGetReward({.OriginUIItemInfos = {RewardUtility::VOItemInfoToVOUIItemInfo({1002, 100})}});
    forms.Open(UIFormId::SettingForm); // in the group "Top"
    game.RunTo<ProcedureBattle>();
    game.Run(1);
    EXPECT_FALSE(forms.Find(UIFormId::CommonGetRewardForm) || forms.Find(UIFormId::SettingForm));
    Fire(BackToMenu{});
    game.RunTo<ProcedureMenu>();
    // The reward page was only held back: it must come up again once the player is in the menu.
    game.RunUntil([&] { return forms.Find(UIFormId::CommonGetRewardForm) != nullptr; }, 5);
}

// A cutscene, a dialogue and a page follow a victory. A player who closes the game there keeps the rewards, and gets
// nothing twice.
TEST(Modes, RewardsAreSavedBeforeFinishForm)
{
    namespace Of = Constant::DBModule;
    for (const int stage : {1011, 100001, 200001, 300001, 400001}) {
        SCOPED_TRACE(stage);
        BattleGame game;
        // A chapter stage such as 1011 stores its progress in another module than the modes with
        // numbers above 100000.
        const char* progress = stage > 100000 ? Of::DailyMission : Of::Chapter;
        const auto saved = [&](const char* module) {
            The<DBService>().HasModule(module); // waits for pending writes
            return The<DBService>().Load(module);
        };
        BeginFight(game, stage);
        const std::string bag = saved(Of::Item), progressBefore = saved(progress);
        game.Battle().BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
        // Long enough for the victory to be handled and short enough that the finish form is not
        // open yet. Both modules must already differ from their state before the victory.
        game.Run(0.3f);
        EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::FinishForm));
        const std::string wonBag = saved(Of::Item), progressAfter = saved(progress);
        EXPECT_NE(wonBag, bag);
        EXPECT_NE(progressAfter, progressBefore);
        const auto isFinishFormOpen = [frame = 0]() mutable {
            ActInBattle(frame++);
            return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr;
        };
        game.RunUntil(isFinishFormOpen, 60);
        game.Run(1);
        // Equal text before and after the finish form proves that the form adds nothing to the bag
        // or the progress a second time.
        EXPECT_EQ(saved(Of::Item), wonBag);
        EXPECT_EQ(saved(progress), progressAfter);
        EXPECT_EQ(game.Results.size(), 1u);
    }
}

// Counts the frames from the defeat to the finish form, and among them those in which the clock
// runs slower than normal. In stage 1011, about 120 of 240 frames must be slow; in stage 100001,
// all of about 180.
TEST(Modes, DefeatStartsInSlowMotion)
{
    struct Case {
        int Stage;
        float Slow, Whole; // real seconds in slow motion, and in total
    };
    BattleGame game;
    for (const Case& testCase :
         {Case{1011, 2, 4}, {100001, 3, 3}, {200001, 3, 3}, {300001, 3, 3}, {400001, 2, 4}, {500001, 2, 4}}) {
        SCOPED_TRACE(testCase.Stage);
        BeginFight(game, testCase.Stage);
        game.Battle().BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD);
        int slow = 0, frames = 0;
        // The limit of 600 frames, ten seconds, ends the loop if the form doesn't open; the check
        // of the total time then fails.
        for (; !The<engine::Forms>().Find(UIFormId::FinishForm) && frames < 600; ++frames) {
            game.Run(1 / 60.f);
            slow += The<engine::Clock>().Speed() < 1;
        }
        EXPECT_NEAR(float(slow) / 60, testCase.Slow, 0.1f);
        EXPECT_NEAR(float(frames) / 60, testCase.Whole, 0.2f);
        game.ToLobby();
    }
}

// One enemy dies, and all others vanish without a death. The battle must continue by itself in every mode.
TEST(Modes, VanishedEnemiesDoNotBlockBattle)
{
    constexpr int Chapter = 1011, Spiders = 100001, Lorry = 200001, Gun = 300001, Tower = 500001;
    for (const int stage : {Chapter, Spiders, Lorry, Gun, Tower}) {
        SCOPED_TRACE(stage);
        BattleGame game;
        // Cuts a row of any mode to two waves of three normal enemies. It is generic because the
        // rows have different types that share the field NaturalRefresh.
        const auto shorten = [](const auto& row) {
            auto& short_ = Edit(row);
            short_.NaturalRefresh.resize(2);
            for (Ints& wave : short_.NaturalRefresh) {
                wave[0] = 3;
                wave[1] = 0;
                wave[2] = wave[4] = 1;
            }
        };
        shorten(GetDRBattleBase(1));
        shorten(GetDRBattleBaseSpider(Spiders));
        shorten(GetDRBattleBaseMiniGun(Gun));
        shorten(GetRoadOfTrialEnemyLib(101));
        for (const auto* round : GetDRBattleBaseStoryList({2000101})) shorten(*round);
        // Each mode goes on in its own way: the tower to layer 2, the story mode to its search
        // part, and the others to a finished battle. The cast yields null for modes other than the
        // story.
        const auto isOver = [&] {
            if (stage == Tower) return The<TrialLandManager>().GetCurrentLayer() == 2;
            const auto* story = dynamic_cast<const BattleModeStory*>(&game.Battle());
            return story ? story->StoryMode() == BattleModeStory::SearchPart : The<BattleManager>().IsBattleFinish();
        };
        BeginFight(game, stage);
        int frame = 0;
        // Kills one enemy at a time until a kill is counted, then hides whatever is active on each
        // step. Repeating this matters, as enemies of the second wave can appear later.
        const auto vanish = [&] {
            ActInBattle(frame++);
            const bool hasKill = game.Battle().BattleEnemyManager().KillNumber() > 0;
            if (!hasKill) {
                game.Kill(1);
                return false;
            }
            for (Enemy* enemy : game.ActivatedEnemies()) enemy->HideSelf(true);
            return isOver();
        };
        game.RunUntil(vanish, 60);
        // The tower and the lorry continue with another part, so they have no result to compare
        // yet.
        if (stage < Tower && stage != Lorry) { EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS); }
        // The battle must also have reported that it went on without the missing enemies.
        EXPECT_TRUE(game.TakeError("continuing without them"));
    }
}

}
