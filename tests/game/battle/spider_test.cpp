/*
 * Plays battles on the first spider stage and checks victory, defeat, rewards, traps and cocoons.
 * SpiderLand supplies the stage's ids, its editable table row and its pass record. The tests
 * adjust the row before the battle starts, then kill enemies or move objects directly and let the
 * game run until the effect shows. Result is read during the battle, while Results and the reports
 * to the tasks are read after the return to the lobby. The last test repeats whole battles to see
 * whether objects pile up.
 */
#include "engine/app/entity.h"
#include "engine/app/tables.h"
#include "engine/motion/animator.h"
#include "game/battle/combat/damage.h"
#include "game/battle/control/spider_cocoon.h"
#include "game/battle/control/trap.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/core/enums/items.h"
#include "game/core/queries.h"
#include "game/data/rows/fighters.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/save/views/role_view.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/data/put_rows.h"

#include <algorithm>

using namespace battles;

namespace {

// The first stage of the spider mode.
struct SpiderLand : BattleGame {
    static constexpr int MissionId = 10002, StageId = 100001;

    explicit SpiderLand(bool hasPicture = false) : BattleGame(1, hasPicture) {}
    // Gives write access to the table row, so a changed value also holds for the later battles of
    // the same test.
    static DRBattleBaseSpider& Row() { return Edit(GetDRBattleBaseSpider(StageId)); }
    static bool IsPassed() { return The<DailyMissionManager>().IsStagePass(MissionId, StageId); }
};

TEST(SpiderLand, IsWonByKillsAndPaidOnce)
{
    SpiderLand game;
    game.Row().TargetKillNumber = 5;
    // Only the difference counts, because the player may already own some of these items.
    const int parts = GetItemNum(3002);
    game.Fight(game.StageId);
    // Waits for nine enemies: five are killed for the victory, and the others are needed to show
    // that they die with it.
    game.RunUntil([&] { return game.ActivatedEnemies().size() > 8 && game.ActivatedEnemies()[8]->IsActive(); });
    EXPECT_EQ(game.Battle().UI().GetKilledEnemyNumber(), 0);
    // Four kills are one short of the target, so the battle must still be undecided after them.
    game.Kill(4);
    game.Run(0.1f);
    EXPECT_EQ(game.Battle().UI().GetKilledEnemyNumber(), 4);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::NONE);
    game.Kill(1);
    game.Run(0.1f);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
    EXPECT_TRUE(game.ActivatedEnemies().empty()); // the remaining enemies have died too
    EXPECT_TRUE(game.IsPassed());                 // recorded before the finish form opens
    game.ToLobby();
    // Exactly one result is sent, although the pass was already recorded during the battle.
    ASSERT_EQ(game.Results.size(), 1u);
    EXPECT_EQ(game.Results[0].StageType, 2);
    EXPECT_EQ(game.Results[0].StageId, game.StageId);
    EXPECT_TRUE(game.IsPassed());
    EXPECT_EQ(GetItemNum(3002), parts + 2);
}

// The remaining enemies die with the victory: they drop nothing and do not count for tasks.
TEST(SpiderLand, OnlyKillsBeforeVictoryPay)
{
    SpiderLand game;
    // With a target of two, the first kill shows what one enemy drops and the second one wins.
    game.Row().TargetKillNumber = 2;
    game.Fight(game.StageId);
    game.RunUntil([&] { return game.ActivatedEnemies().size() > 8 && game.ActivatedEnemies()[8]->IsActive(); });
    // The rows change after the enemies have appeared, so the test relies on drops being looked up
    // at death.
    for (const DRMonsterBase* row : engine::Rows<DRMonsterBase>().All())
        Edit(*row).DropReward = {{1, 100}}; // each enemy drops a few bills
    int reported = 0; // kills reported to the tasks
    game.Events.On<StatisticsEnemyEvent>([&](const StatisticsEnemyEvent& event) {
        for (const auto& [type, number] : event.KillEnemyDic) reported += number;
    });
    const int bill = int(ItemIdEnum::Bill), before = GetItemNum(bill);
    game.Kill(1);
    game.Run(0.1f);
    const auto countDrops = [&] {
        int sum = 0;
        for (const VOItemInfo& drop : game.Battle().Rewards().GetBattleRewardList())
            sum += drop.Id == bill ? drop.Num : 0;
        return sum;
    };
    const int first = countDrops();
    game.Kill(1);
    game.RunUntil([&] { return game.FinishForms > 0; });
    game.Run(4);
    int due = countDrops();
    // Two kills should bring about twice the first drop. The limit of four times leaves room for
    // varying amounts, yet stays well below the drops of all nine or more enemies.
    EXPECT_TRUE(first > 0 && due > first && due < 4 * first) << first << ", " << due;
    // The common reward of the stage is paid on top of the drops, so it belongs to the expected
    // gain.
    for (const VOUIItemInfo& common : game.Battle().StageConfig().RewardCommon)
        due += common.ID == bill ? common.Number : 0;
    EXPECT_EQ(GetItemNum(bill) - before, due);
    game.ToLobby();
    // Read only after the return to the lobby. A larger number would mean that the enemies who
    // died with the victory were reported too.
    EXPECT_EQ(reported, 2);
}

TEST(SpiderLand, IsLostByTimeOrDeadTeam)
{
    SpiderLand game;
    for (const auto expected : {BattleFinishResultEnum::TIME_OVER, BattleFinishResultEnum::ROLE_ALL_DEAD}) {
        const bool isSlow = expected == BattleFinishResultEnum::TIME_OVER;
        // The short limit runs out within the six seconds waited below. The long one cannot, so
        // the other case has to end through the dead team.
        game.Row().StageTime = isSlow ? 5 : 100;
        game.Fight(game.StageId);
        if (!isSlow) {
            const Hit end = MakeHit();
            end->Damage = 1000000;
            for (RoleBase* hero : game.Battle().BattleRoleGroup().GetAllAliveRoles()) hero->ReduceHP(end);
        }
        game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); }, 6);
        EXPECT_EQ(game.Result(), expected);
        game.Kill(); // the battle has ended: killing enemies must not change its result
        game.ToLobby();
        ASSERT_FALSE(game.Results.empty());
        // Results grows with each battle of this game, so the last entry belongs to this one.
        EXPECT_EQ(game.Results.back().ResultEnum, expected);
        EXPECT_FALSE(game.IsPassed());
    }
}

TEST(SpiderLand, TrapPoisonsOnlyHeroes)
{
    SpiderLand game;
    game.Fight(game.StageId);
    const auto traps = game.FindEntities<Trap>("Drop");
    ASSERT_EQ(int(traps.size()), game.Row().TrapNumber);
    // The reference tests as false once the trap is gone, so it can still be asked after the trap
    // has vanished.
    const engine::Ref<Trap> trap = traps.front();
    const Vec3 position = trap->Object().Position();
    game.RunUntil([&] { return !game.ActivatedEnemies().empty() && game.ActivatedEnemies().front()->IsActive(); });
    Enemy& spider = *game.ActivatedEnemies().front();
    spider.Object().SetPosition(position);
    // Longer than the 0.8 + 0.4 = 1.2 seconds in which a hero sets off the trap below, so the
    // trap's survival is no matter of timing.
    game.Run(1.5f);
    EXPECT_TRUE(trap); // spiders do not trigger the trap

    RoleBase& hero = *The<BattleManager>().GetMainRole();
    hero.Object().SetPosition(position);
    game.Run(0.8f);
    ASSERT_TRUE(trap);
    // After 0.8 seconds the trap has started its animation but has not poisoned anyone yet. It
    // disappears within the next 0.4 seconds, and the poison may follow a little later.
    EXPECT_EQ(trap->Object().FindInChildren<engine::Animator>()->State(), engine::Name("Bow"));
    EXPECT_FALSE(hero.IsHaveBuff(BuffType::POISON));
    game.Run(0.4f);
    EXPECT_FALSE(trap);
    game.RunUntil([&] { return hero.IsHaveBuff(BuffType::POISON); }, 2);
    EXPECT_FALSE(spider.IsHaveBuff(BuffType::POISON));
    // Exactly one trap is used up.
    EXPECT_EQ(game.FindEntities<Trap>("Drop").size(), traps.size() - 1);
}

TEST(SpiderLand, CocoonAddsUpVisits)
{
    SpiderLand game;
    game.Fight(game.StageId);
    auto data = std::make_shared<SpiderCocoonData>(std::make_shared<VONewRoleInfo>(1007, 5, 0, 5, 0, 1));
    data->Position = {30, 0, 30};
    The<engine::Entities>().Show<SpiderCocoon>(data);
    game.Run(0.5f);
    ASSERT_EQ(game.FindEntities<SpiderCocoon>("Drop").size(), 1u);
    const int before = The<BattleManager>().GetRoleNumber();
    RoleBase& hero = *The<BattleManager>().GetMainRole();
    // The stays add up to 2, 2.7 and 3.3 seconds. The number of heroes is checked before each
    // stay, so 2.7 seconds must not be enough, and the last stay alone is far too short unless the
    // earlier ones count.
    for (const float seconds : {2.f, 0.7f, 0.6f}) { // seconds at the cocoon; the third stay frees the hero inside
        EXPECT_EQ(The<BattleManager>().GetRoleNumber(), before);
        hero.Object().SetPosition({30, 0, 31});
        game.Run(seconds);
        // Moves the hero 20 away from the cocoon, which ends the stay. A distance of 1 counts as
        // being there.
        hero.Object().SetPosition({10, 0, 31});
        game.Run(1.2f);
    }
    // The freed hero may need some time to join, so the count is awaited instead of read at once.
    game.RunUntil([&] { return The<BattleManager>().GetRoleNumber() == before + 1; }, 5);
    game.Run(2);
    EXPECT_TRUE(game.FindEntities<SpiderCocoon>("Drop").empty());
}

// Battles are won, given up, or left while they load. The number of remaining objects must not grow.
TEST(SpiderLand, LeavesNothingBehind)
{
    SpiderLand game;
    game.Row().TargetKillNumber = 3;
    std::vector<int> previous;
    for (int round = 0; round < 12; ++round) {
        // Rounds 0, 3, 6 and 9 leave after 0, 0.375, 0.75 and 1.125 seconds and so interrupt
        // loading at different points. The rounds after them are won, and the next ones are given
        // up.
        if (round % 3 == 0) {
            game.Enter(game.StageId);
            game.Run(float(round) / 8);
            Fire(BackToMenu{});
        } else {
            game.Fight(game.StageId);
            if (round % 3 == 1) {
                game.KillAll();
            } else {
                game.Press("BattleForm.btnPause");
                game.Press("PauseForm.window.botton_pause_GiveUp");
                EXPECT_EQ(game.Result(), BattleFinishResultEnum::GIVE_UP);
            }
        }
        game.LeaveBattle();
        ASSERT_TRUE(game.ToLobby());
        game.Run(1);
        // Event handlers, timers, routines and entities are counted after a second in the lobby,
        // so that objects which end a little late are not taken for leftovers.
        const std::vector<int> now{engine::Events::HandlerCount(), The<engine::Timers>().Count(),
                                   The<engine::Routines>().Count(), The<engine::Entities>().Count()};
        // Rounds 0 to 4 are not compared, because the first battles may create things that stay
        // for good. From round 5 on each count must equal the one before.
        if (round > 4) { EXPECT_EQ(now, previous) << "after battle " << round; }
        previous = now;
    }
}

}
