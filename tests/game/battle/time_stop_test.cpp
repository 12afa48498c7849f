/*
 * Plays whole battles and checks what a time stop freezes, whom it spares and how its traces
 * vanish. A test starts stage 1011, waits until enemies are activated and then stops time through
 * the BattleManager, mostly in favour of the leading hero. The outcome is read from
 * IsTimeStopActive, from IsBeStopTime of the fighters and from shader values such as _Gray, which
 * outlive a battle. The lengths of the runs between the calls decide which phase of the stop the
 * checks see.
 */
#include "engine/base/clock.h"
#include "engine/draw/material.h"
#include "engine/motion/particles.h"
#include "game/battle/combat/effects.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/hud_events.h"
#include "game/battle/queries.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/battle/grey.h"

using namespace battles;

namespace {

constexpr int StopBuff = 11905;

TEST(TimeStop, RepeatedStopsLastEquallyLong)
{
    BattleGame game;
    // The leading 6 matches the six activated enemies awaited below, so the two must change
    // together.
    game.SetBattleRow(1, "[6,0,0,0,0,0,0]\t[1101,100]\t[3101,100]\t0\t\t");
    game.Fight(1011);
    game.RunUntil([&] { return game.ActivatedEnemies().size() == 6; });
    game.Run(3);
    auto& stop = The<BattleManager>().TimeStop();
    const RoleBase& leader = *The<BattleManager>().GetMainRole();
    // The second pass shows that an earlier stop leaves nothing behind that would shorten,
    // lengthen or block the next one.
    for (int i = 0; i < 2; ++i) {
        SCOPED_TRACE(i);
        // Both effects stand at the same place, so only their ids can explain why the stop halts
        // the particles of the first and spares those of the second.
        const int theirs = The<EffectManager>().AddGameEffect(200101, 20, Vec3{9, 0, 9});
        const int ours = The<EffectManager>().AddGameEffect(10014, 20, Vec3{9, 0, 9});
        game.Run(0.1f);
        const float passed = BattlePassedTime();
        ASSERT_TRUE(stop.StopEnemyTime(const_cast<RoleBase*>(&leader), 5, StopBuff));
        EXPECT_FALSE(stop.StopEnemyTime(const_cast<RoleBase*>(&leader), 5, StopBuff));
        EXPECT_TRUE(IsTimeStopActive());
        Enemy& enemy = *game.ActivatedEnemies().front();
        const auto speedOf = [](int effect) { // speed of the effect's particles
            return The<engine::Entities>().Find(effect)->Object().FindInChildren<engine::ParticleSystem>()->Speed();
        };
        // The position is read only after the ten steps in which the world turns grey, about 0.17
        // s, have passed.
        game.Run(0.3f);
        const Vec3 position = enemy.Object().Position();
        game.Run(4.5f);
        EXPECT_EQ(enemy.Object().Position(), position);
        EXPECT_EQ(BattlePassedTime(), passed);
        EXPECT_EQ(speedOf(theirs), 0);
        EXPECT_EQ(speedOf(ours), 1);
        EXPECT_EQ(The<engine::Shaders>().Get("_Gray").Float(), 1);
        // 5 s and ten steps of 1/60 s make about 5.17 s. Less the 0.3 s and 4.5 s already run,
        // 0.37 s remain, which is 22 steps. The limit of 100 ends the loop if the stop never does,
        // and the count then fails the check.
        int steps = 0;
        while (IsTimeStopActive() && steps < 100) {
            game.App->Frame(1 / 60.f);
            ++steps;
        }
        // `steps`: rest of the time stop, which lasts 5 s plus the ten steps in which the world turns grey. 4.8 s
        // have passed.
        EXPECT_NEAR(float(steps), 22, 2);
        EXPECT_FALSE(enemy.IsBeStopTime());
        EXPECT_EQ(speedOf(theirs), 1);
        // A new time stop is refused until the colours of the world have returned.
        EXPECT_FALSE(stop.StopEnemyTime(const_cast<RoleBase*>(&leader), 5, StopBuff));
        // The colours need this time to return. Without it, the next pass would have its stop
        // refused.
        game.Run(0.4f);
        EXPECT_EQ(The<engine::Shaders>().Get("_Gray").Float(), 0);
        EXPECT_GT(BattlePassedTime(), passed);
    }
}

TEST(TimeStop, EnemiesKilledDuringStopDie)
{
    BattleGame game;
    game.SetBattleRow(1, "[6,0,0,0,0,0,0]\t[1101,100]\t[3101,100]\t0\t\t");
    game.Fight(1011);
    game.RunUntil([&] { return game.ActivatedEnemies().size() == 6; });
    game.Run(3);
    constexpr int UntilReleased = 10603;
    RoleBase* leader = The<BattleManager>().GetMainRole();
    game.ActivatedEnemies().front()->EnemyDie(); // the dead enemy's body still exists
    game.Run(0.3f);
    ASSERT_TRUE(The<BattleManager>().TimeStop().StopEnemyTime(leader, 4, UntilReleased));
    game.Run(1);
    // This enemy dies about 1 s into the stop of 4 s, whereas the first one was already dying when
    // the stop began.
    game.ActivatedEnemies().back()->EnemyDie();
    game.Run(12);
    // Looks at the entities of the group rather than at the activated enemies, so that a body
    // stuck in its death is found too.
    for (engine::Entity* entity : The<engine::Entities>().InGroup("Enemy")) {
        const auto& enemy = dynamic_cast<const Enemy&>(*entity);
        EXPECT_FALSE(enemy.IsDead() || enemy.IsBeStopTime());
    }
}

// An elite enemy that spawns while time is stopped turns grey like the others, and regains its colours even if it
// has been killed meanwhile.
TEST(TimeStop, ColorsReturnToTheDead)
{
    BattleGame game;
    // The first group supplies the two enemies awaited before the stop, the second adds the elite
    // as the third.
    game.SetBattleRow(1, "[2,0,0,0,0,0,0][0,1,1,0,0,0,0]\t[1101,100]*[1101,100]\t[3101,100]*[3101,100]\t0\t\t");
    game.Fight(1011);
    game.RunUntil([] { return BattleGame::ActivatedEnemies().size() == 2; });
    ASSERT_TRUE(The<BattleManager>().TimeStop().StopEnemyTime(The<BattleManager>().GetMainRole(), 4, StopBuff));
    // The limit of 3 is shorter than the stop of 4 s, so the elite has to appear while time still
    // stands.
    ASSERT_TRUE(game.RunUntil([] { return BattleGame::ActivatedEnemies().size() == 3; }, 3));
    game.Run(0.3f);
    // The Ref can be tested after the long wait below, where the elite must still exist for its
    // colours to be read.
    const engine::Ref<Enemy> elite = game.ActivatedEnemies().back();
    EXPECT_EQ(GreyOf(*elite), 1);
    elite->EnemyDie();
    game.RunUntil([] { return !IsTimeStopActive(); });
    game.Run(0.3f);
    ASSERT_TRUE(elite);
    EXPECT_EQ(GreyOf(*elite), 0);
}

TEST(TimeStop, ApproachingEnemiesAreStoppedToo)
{
    BattleGame game;
    // Two enemies come first and three more follow, hence the counts 2 and 5 below.
    game.SetBattleRow(1, "[2,0,0,0,0,0,0][3,0,1,0,0,0,0]\t[1101,100]*[1101,100]\t[3101,100]*[3101,100]\t0\t\t");
    game.Fight(1011);
    game.RunUntil([&] { return game.ActivatedEnemies().size() == 2; });
    RoleBase& leader = *The<BattleManager>().GetMainRole();
    auto& stop = The<BattleManager>().TimeStop();
    ASSERT_TRUE(stop.StopEnemyTime(&leader, 4, StopBuff));
    game.RunUntil([&] { return game.ActivatedEnemies().size() == 5; }, 3);
    game.Run(0.2f);
    for (const Enemy* enemy : game.ActivatedEnemies()) EXPECT_TRUE(enemy->IsBeStopTime());
    EXPECT_FALSE(leader.IsBeStopTime());
    // Outlasts the stop of 4 s and the return of the colours, since a new stop would be refused
    // before that.
    game.Run(5);
    // The reverse case: an enemy stops the heroes, and it is the enemy who stays free.
    ASSERT_TRUE(stop.StopRoleTime(game.ActivatedEnemies().front(), 1, StopBuff));
    EXPECT_TRUE(leader.IsBeStopTime());
    EXPECT_FALSE(game.ActivatedEnemies().front()->IsBeStopTime());
    game.Run(1.5f);
    EXPECT_FALSE(leader.IsBeStopTime());
}

// After the fight the picture must have its colours again, also behind the page that pauses the clock.
TEST(TimeStop, EndsWithTheFight)
{
    for (const bool isWon : {true, false}) {
        SCOPED_TRACE(isWon);
        BattleGame game;
        game.SetBattleRow(1, "[6,0,0,0,0,0,0]\t[1101,100]\t[3101,100]\t0\t\t");
        game.Fight(1011);
        game.RunUntil([&] { return game.ActivatedEnemies().size() == 6; });
        RoleBase* leader = The<BattleManager>().GetMainRole();
        ASSERT_TRUE(The<BattleManager>().TimeStop().StopEnemyTime(leader, 8, StopBuff));
        // Only 1 s of the 8 s has passed when the fight ends, so colours that are back 0.2 s later
        // cannot come from the stop running out.
        game.Run(1);
        if (isWon)
            game.KillAll();
        else
            game.Battle().BattleFinish(BattleFinishResultEnum::GIVE_UP);
        game.Run(0.2f);
        EXPECT_EQ(The<engine::Shaders>().Get("_Gray").Float(), 0);
        EXPECT_FALSE(IsTimeStopActive());
        EXPECT_FALSE(The<BattleManager>().TimeStop().StopEnemyTime(leader, 8, StopBuff)) << "the battle is decided";
        ASSERT_TRUE(game.RunUntil([&] { return game.FinishForms == 1; }, 20));
        EXPECT_EQ(The<engine::Shaders>().Get("_Gray").Float(), 0);
    }
}

// The player leaves the battle while the picture is grey and the team is poisoned. Lobby and next battle look normal.
TEST(TimeStop, LeavingBattleRestoresColors)
{
    BattleGame game;
    game.Fight(1011);
    game.RunUntil([&] { return !game.ActivatedEnemies().empty(); });
    ASSERT_TRUE(The<BattleManager>().TimeStop().StopEnemyTime(The<BattleManager>().GetMainRole(), 5, StopBuff));
    // The event stands in for a real poisoning, so the test needs no enemy that poisons.
    Fire(BattleUIRolePoisoningResponseEventArgs{true});
    game.Run(2);
    const auto& shaders = The<engine::Shaders>();
    // The sum is 2 when the grey and the poison overlay are both at full strength, 1 each.
    EXPECT_EQ(shaders.Get("_Gray").Float() + game.At("BattleForm.poison").Alpha(), 2);
    Fire(BackToMenu{});
    ASSERT_TRUE(game.ToLobby());
    for (const char* value : {"_Gray", "_ActorGray", "_SpeedToggle"})
        EXPECT_EQ(shaders.Get(value).Float(), 0) << value;
    game.Fight(1011);
    EXPECT_FALSE(IsTimeStopActive());
    EXPECT_EQ(shaders.Get("_Gray").Float() + game.At("BattleForm.poison").Alpha(), 0);
}

}
