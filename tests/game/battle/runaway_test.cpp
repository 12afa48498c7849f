#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/draw/camera_rig.h"
#include "engine/motion/animator.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/control/battle_mode_runaway.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/population/runaway_things.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/setting_keys.h"
#include "game/data/rows/drops.h"
#include "game/dev/steer.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/data/put_rows.h"

using namespace battles;

namespace {

// The first stage of the mode in which the team leaves the town.
struct Runaway : BattleGame {
    static constexpr int MissionId = 10003, StageId = 400001;

    explicit Runaway(bool hasRead = true) // hasRead: the player has read the first dialogue
    {
        if (hasRead) The<engine::Settings>().Set(Constant::Setting::IsPlotUsedRunaway, true);
    }

    static DRBattleBaseRunaway& Row() { return Edit(GetDRBattleBaseRunaway(StageId)); }
    static RoleBase& Leader() { return *The<BattleManager>().GetMainRole(); }
    static Vec3 End() { return The<engine::World>().Find("End")->Position(); }
    void Pass(const char* trigger) // moves the leader through this trigger
    {
        Leader().Object().SetPosition(
            The<engine::World>().Find(Format("触发器/{0}", trigger))->Position().Horizontal());
        Run(0.2f);
    }
};

TEST(Runaway, ReachingTheEndWinsAndPaysPickups)
{
    Runaway game;
    game.Row().PickThingConfig = {{"1", "2"}, {"nowhere", "1"}};
    Edit(GetDRRunawayPickItem(2)).Reward = {{1, 1002, 7, 7}, {1, 1010, 1, 1}};
    const int diamonds = GetItemNum(1002);
    game.Fight(game.StageId);
    EXPECT_EQ(game.ActivatedEnemies().size(), 0u); // enemies shown in the entrance cutscene were removed
    EXPECT_GT(game.Battle().UI().RemainingDistance(), 130);

    const auto things = game.FindEntities<BattleRunawayPickThing>("Drop");
    ASSERT_EQ(things.size(), 1u);
    game.Leader().Object().SetPosition(things[0]->Object().Position());
    game.Run(0.2f);
    EXPECT_TRUE(game.FindEntities<BattleRunawayPickThing>("Drop").empty());

    RoleBase* companion = nullptr; // a companion accompanies the heroes but does not belong to the team
    for (RoleBase* hero : game.FindEntities<RoleBase>("Player")) {
        if (hero->GetRoleData().CreateType == RoleCreateType::Npc) companion = hero;
    }
    ASSERT_TRUE(companion);
    companion->Object().SetPosition(game.End());
    game.Run(0.2f);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::NONE);

    game.Leader().Object().SetPosition(game.End());
    game.Run(0.2f);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
    game.ToLobby();
    EXPECT_TRUE(The<DailyMissionManager>().IsStagePass(game.MissionId, game.StageId));
    EXPECT_EQ(GetItemNum(1002), diamonds + 7);
}

// The victory page pauses the game and with it all animations. If it opens too early, the winners stop in the middle
// of their pose and look at the ground.
TEST(Runaway, WinnersFinishTheirPoseAtHighSpeed)
{
    Runaway game;
    game.Fight(game.StageId);
    The<engine::Clock>().SetSpeed(2.5f);
    game.Leader().Object().SetPosition(game.End());
    game.RunUntil([&] { return game.FinishForms == 1; });
    EXPECT_EQ(game.Leader().AnimController().Animator()->State().Text(), "Idle");
}

TEST(Runaway, DefeatOnTheWayAdvisesToRunPastTheEnemies)
{
    Runaway game;
    game.Fight(game.StageId);
    EXPECT_EQ(game.Battle().WhyLost(), engine::Text("text_defeat_still"));
    for (int frame = 0; frame < 2 * 60; ++frame) {
        Steer(RunawayDirection(0));
        game.Frames(1);
    }
    EXPECT_EQ(game.Battle().WhyLost(), engine::Text("text_defeat_van"));
}

// Zombies that gnaw at a corpse do not notice a hero behind a car, and Orissa cannot reach them from there.
TEST(Runaway, SimulatedPlayerDoesNotWaitForEnemiesOutOfRange)
{
    constexpr int Daric = 1001, Orissa = 1018;
    Runaway game;
    auto& heroes = The<NewRoleManager>();
    heroes.RewardRoleUnlock(Orissa, "test");
    heroes.AddToTeam(Orissa, 0);
    heroes.RemoveFromTeam(Daric, 0);
    game.Fight(game.StageId);
    game.Pass("K2");
    game.Leader().Object().SetPosition({-44, 0, 28});
    game.Run(2);
    ASSERT_GE(game.Battle().BattleEnemyManager().GetValidEnemyBySightCount({-44, 0, 28}, 7), 3);
    EXPECT_NE(RunawayDirection(3), engine::Vec2());
}

TEST(Runaway, FirstDialogueAppearsOnce)
{
    Runaway game(false);
    const char* key = Constant::Setting::IsPlotUsedRunaway;
    const auto isTalking = [] { return The<engine::Forms>().Find(UIFormId::PlotForm) != nullptr; };
    game.Enter(game.StageId);
    ASSERT_TRUE(game.RunUntil(isTalking));
    EXPECT_FALSE(The<engine::Settings>().Get(key, false)); // quitting now must not mark the dialogue as read
    while (isTalking()) {
        game.Press("PlotForm.bg");
        game.Run(0.5f);
    }
    game.WaitForFight();
    EXPECT_TRUE(The<engine::Settings>().Get(key, false));
    const Hit end = MakeHit();
    end->Damage = 1000000;
    for (RoleBase* hero : game.Battle().BattleRoleGroup().GetAllAliveRoles()) hero->ReduceHP(end);
    game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); }, 3);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::ROLE_ALL_DEAD);
    game.ToLobby();
    EXPECT_FALSE(The<DailyMissionManager>().IsStagePass(game.MissionId, game.StageId));

    game.Enter(game.StageId);
    bool hasTalked = false;
    game.RunUntil([&] {
        hasTalked |= isTalking();
        return The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr;
    });
    EXPECT_FALSE(hasTalked);
}

// Jero usually defends the road. If he is in the player's team, another hero replaces him.
TEST(Runaway, EachHeroAppearsOnce)
{
    Runaway game(false);
    constexpr int Daric = 1001, Jero = 1009;
    auto& heroes = The<NewRoleManager>();
    heroes.RewardRoleUnlock(Jero, "test");
    if (!heroes.IsInTeam(Jero, 0)) heroes.AddToTeam(Jero, 0);
    heroes.RemoveFromTeam(Daric, 0);
    game.Enter(game.StageId);
    ASSERT_TRUE(game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::PlotForm) != nullptr; }));
    game.Run(1);
    std::set<int> kinds;
    const auto shown = game.FindEntities<RoleBase>("Player");
    for (const RoleBase* hero : shown) kinds.insert(hero->GetRoleData().TypeId);
    EXPECT_EQ(kinds.size(), shown.size());
    EXPECT_EQ(kinds.count(Daric), 0u);
    const std::string speaker = game.At("PlotForm.left.speech.roleName").Text();
    game.Press("PlotForm.bg"); // shows the rest of the first line at once
    game.Press("PlotForm.bg"); // second tap of a double tap: ignored
    EXPECT_EQ(game.At("PlotForm.left.speech.roleName").Text(), speaker);
    game.Run(0.5f);
    game.Press("PlotForm.bg");
    game.Run(1);
    EXPECT_EQ(game.At("PlotForm.right.speech.roleName").Text(), engine::Text("text_name_role_1009") + ":");
}

// The first trigger that fires spawns enemies from the first library, the second one from the second library. A
// cluster uses the libraries with the same index as its entry in TriggerStackGroup.
TEST(Runaway, TriggersSpawnGroupsAndClusters)
{
    Runaway game;
    game.Row().TriggerRefresh = {{"S2", "4", "1"}, {"S2", "9", "1"}, {"S1", "2", "1"}, {"S3", "5", "1"}};
    game.Row().TriggerRefreshLib = {{{1102, 100}}, {{1103, 100}}};
    game.Row().TriggerStackGroup = {{"K2", "3", "2"}};
    game.Row().TriggerStackNormalLib = {{{1101, 100}}};
    game.Row().TriggerStackEliteLib = {{{3101, 100}}};
    game.Fight(game.StageId);
    const auto count = [&](int monster) {
        int found = 0;
        for (const Enemy* enemy : game.ActivatedEnemies()) found += enemy->GetEnemyData().TypeId == monster;
        return found;
    };
    const int before = game.Battle().BattleEnemyManager().TargetEnemyNumber();
    game.Pass("S2");
    // TriggerRefresh has two entries for S2, but only the first one applies.
    EXPECT_EQ(game.Battle().BattleEnemyManager().TargetEnemyNumber(), before + 4);
    game.Run(2);
    EXPECT_EQ(count(1102), 4);
    game.Pass("S1");
    game.Pass("S3"); // no effect: only two trigger libraries exist
    game.Pass("S2"); // no effect: a trigger fires only once
    game.Run(2);
    EXPECT_EQ(count(1103), 2);
    EXPECT_EQ(int(game.ActivatedEnemies().size()), 6);

    game.Pass("K2");
    game.Run(1);
    const auto points = The<engine::World>().Find("BornPosRoot/K2")->Children();
    EXPECT_EQ(count(1101), 3);
    EXPECT_EQ(count(3101), 2);
    for (const Enemy* enemy : game.ActivatedEnemies()) {
        if (enemy->GetEnemyData().TypeId != 3101) continue;
        EXPECT_LT(Distance(enemy->GetEnemyData().Position, points[0]->Position()), 0.1f);
    }
}

TEST(Runaway, EnemiesReachWaitingTeam)
{
    for (const Vec3 position : {Vec3{10, 0, 0}, Vec3{-20, 0, 0}, Vec3{-50, 0, 30}}) {
        Runaway game;
        game.Fight(game.StageId);
        for (const char* trigger : {"H1", "H2"}) {
            if (position.X < 0) game.Pass(trigger);
            if (position.Z == 0) break;
        }
        game.Leader().Object().SetPosition(position);
        const auto isCaught = [&] {
            const Enemies awake = game.ActivatedEnemies();
            return std::any_of(awake.begin(), awake.end(), [&](const Enemy* enemy) {
                return Distance(enemy->Object().Position(), game.Leader().Object().Position()) < 3;
            });
        };
        EXPECT_TRUE(game.RunUntil(isCaught, 40)) << position.X;
        game.Kill();
        EXPECT_TRUE(game.RunUntil(isCaught, 40)) << position.X; // after Kill, new enemies must reach the leader, too
    }
}

TEST(Runaway, CameraAndStickFollowRoad)
{
    Runaway game;
    game.Fight(game.StageId);
    const auto ahead = [&](Vec2 stick) { // direction in which the leader walks
        const Vec3 from = game.Leader().Object().Position();
        game::Steer(stick);
        game.Run(0.1f);
        game::Steer(stick);
        game.Run(0.5f);
        game::Steer({});
        return Normalize((game.Leader().Object().Position() - from).Horizontal());
    };
    EXPECT_LT(ahead({0, 1}).X, -0.9f);
    game.Leader().Object().SetPosition({-50, 0, 6});
    game.Run(1.5f);
    EXPECT_GT(ahead({0, 1}).Z, 0.9f);
    const auto& cameras = The<engine::World>().FindTagged("VirtualCamera")->Need<engine::MixingCamera>();
    EXPECT_FLOAT_EQ(cameras.Weight(0), 1);
    EXPECT_FLOAT_EQ(cameras.Weight(1), 0);
    game.Leader().Object().SetPosition({-40, 0, 61});
    game.Run(0.2f);
    EXPECT_GT(ahead({0, 1}).X, 0.9f);
}

TEST(Runaway, RoadblockOpensAfterTwelveSeconds)
{
    Runaway game;
    game.Row().TriggerRefresh.clear();
    game.Fight(game.StageId);
    const auto isOpen = [&] {
        std::vector<Vec3> path;
        return The<engine::Navigation>().FindPath(game.Leader().Object().Position(), game.End(), path) ==
               engine::PathKind::Complete;
    };
    EXPECT_TRUE(isOpen());
    const int left = game.Battle().UI().RemainingDistance();
    game.Pass("S2");
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(game.At("InfoTipForm.tip.tip").Text(), engine::Text("text_Tips_2009")); // a tip explains the roadblock
    // distance to the road's end; ignores the roadblock
    EXPECT_NEAR(game.Battle().UI().RemainingDistance(), left - 38, 8);
    game.Run(11);
    EXPECT_FALSE(isOpen());
    game.Run(1.5f);
    EXPECT_TRUE(isOpen());
}

}
