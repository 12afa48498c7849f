/*
 * Plays the story mission, in which the first team guards a car against waves of enemies and the
 * second team then searches for gears, for one or more rounds. StoryGame prepares the teams,
 * shortens the rounds and offers steps that have to be used in the order of the battle: Begin,
 * FinishGuardPart, WaitForPart with SearchPart, then StandAtGear until enough gears are found.
 * Waiting goes through Until, which also taps dialogues away. The tests cover the course of the
 * mission, its defeats and what carries over between parts, and at the end the gear positions and
 * the form on their own.
 */
#include "engine/base/clock.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_direction_guid.h"
#include "game/battle/control/battle_mode_story.h"
#include "game/battle/control/story_car.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud/battle_story_form.h"
#include "game/battle/population/battle_role_compose_entity.h"
#include "game/battle/population/role_events.h"
#include "game/battle/queries.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/sounds.h"
#include "game/dev/steer.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/player_manager.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/data/put_rows.h"

using namespace battles;

namespace {

struct StoryGame : BattleGame {
    static constexpr int MissionId = 10004, OneRound = 200001, TwoRounds = 200003;
    // Counts the calls across all uses of Until, so that dialogues are tapped at an even pace.
    int Frames = 0;

    static DRBattleBaseStory& Row(int id) { return Edit(GetDRBattleBaseStory(id)); }
    // The cast is to a reference, so it throws std::bad_cast when the running battle is not a
    // story battle.
    static BattleModeStory& Story() { return dynamic_cast<BattleModeStory&>(Battle()); }
    static bool IsPassed(int stage) { return The<DailyMissionManager>().IsStagePass(MissionId, stage); }
    // Null while no car exists, as in the search part, so it may be dereferenced only in the guard
    // part.
    static BattleStoryGuardCarEntity* Car() { return The<engine::World>().First<BattleStoryGuardCarEntity>(); }

    // Without teams only hero 1007 is unlocked, and the test has to fill both teams itself.
    // Otherwise 1008 guards the car, and 1001 leads the search with 1007.
    explicit StoryGame(bool hasTeams = true)
    {
        auto& heroes = The<NewRoleManager>();
        heroes.RewardRoleUnlock(1007, "");
        if (hasTeams) {
            heroes.RewardRoleUnlock(1008, "");
            heroes.AddToTeam(1008, 1);
            heroes.AddToTeam(1001, 2);
            heroes.AddToTeam(1007, 2);
        }
        for (const int round : {2000101, 2000301, 2000302}) { // makes these rounds of the story mode short
            // The two waves bring 3 + 4 = 7 enemies, the number that the first test expects as
            // target and as reported kills.
            Row(round).NaturalRefresh = {{3, 0, 0, 0, 0, 0, 1}, {4, 0, 1, 0, 0, 0, 2}};
            // A fixed order of places makes the gears appear at the same spots in each run.
            Row(round).CollectSort = {0, 1, 2, 3, 4, 5, 6, 7};
        }
    }
    // Runs until `condition` returns true, and taps through all dialogues.
    bool Until(const std::function<bool()>& condition, float seconds = 60)
    {
        return RunUntil(
            [&] {
                // Every 20th call is a tap, and it comes before the condition is read, so a
                // dialogue cannot hold up the wait until it times out.
                if (++Frames % 20 == 0 && The<engine::Forms>().Find(UIFormId::PlotForm)) Press("PlotForm.bg");
                return condition();
            },
            seconds);
    }
    // Until calls this from inside its condition, where running another step would nest the game
    // loop. A widget that cannot be pressed is skipped silently. It hides the Press of TestGame,
    // which has to be called with its class name.
    static void Press(const std::string& path) // presses a button without running a step
    {
        if (CanPress(WidgetAt(path))) PressWidget(WidgetAt(path));
    }
    // Waits for the form as well as for the part, because callers read the form's widgets right
    // afterwards. The result is false when the time runs out.
    bool WaitForPart(int part)
    {
        return Until(
            [part] { return Story().StoryMode() == part && The<engine::Forms>().Find(UIFormId::BattleStoryForm); });
    }
    static void SetInvincible(bool is) { The<Test::TestComponent>().IsRoleInvincible = is; }
    void Begin(int stage)
    {
        // Both settings are made before the battle is entered, so they hold from its first step.
        The<Test::TestComponent>().RoleStopFire = true;
        SetInvincible(true);
        Enter(stage);
        WaitForPart(BattleModeStory::GuardPart);
    }
    void FinishGuardPart() // kills enemies until GuardPart, the first part of the mission, ends
    {
        // Kills in every step, because the enemies arrive in waves. A finished battle also ends
        // the wait, so that a defeat does not use up the whole time limit.
        Until([] {
            Kill();
            return Story().StoryMode() == BattleModeStory::SearchPart || Story().IsBattleFinish();
        });
    }
    // Needs at least one missing gear, and has to run before StandAtGear, which collects the gear
    // that the arrow should point to.
    void ExpectArrowToGear() // checks the direction of the arrow in front of the leader
    {
        Run(0.2f);
        engine::SceneObject& leader = The<BattleManager>().GetMainRole()->Object();
        // Puts the leader 6 beside the gear on the X axis. The gear then lies in the direction +X,
        // which is a yaw of 90 degrees.
        leader.SetPosition(Story().MissingGears().front().Position - Vec3{6, 0, 0});
        Run(0.2f);
        Fire(UIRoleMoveDirArgs{BattleRoleForwardTipsEnum::SHOW_DIR, &leader, {}});
        Run(0.1f);
        const auto* arrow = The<engine::World>().First<RoleDirectionGuid>()->Object().Find("Arrow");
        EXPECT_NEAR(engine::Yaw(arrow->Forward()), 90, 10);
    }
    // Also needs a missing gear. The count is read before the leader moves, so that a gear
    // collected at once is noticed too.
    void StandAtGear()
    {
        RoleBase& leader = *The<BattleManager>().GetMainRole();
        const int before = Story().GotCollectionNum();
        leader.Object().SetPosition(Story().MissingGears().front().Position);
        Until([before] { return Story().GotCollectionNum() > before; }, 5);
    }
};

TEST(Story, FirstTeamGuardsAndSecondSearches)
{
    StoryGame game;
    int reported = 0; // kills reported to the tasks
    game.Events.On<StatisticsEnemyEvent>([&](const StatisticsEnemyEvent& event) {
        for (const auto& [type, number] : event.KillEnemyDic) reported += number;
    });
    game.Begin(game.OneRound);
    // The text shows the current part out of all parts. One round has two parts, so guarding is
    // 1/2 and searching 2/2.
    EXPECT_EQ(game.At("BattleStoryForm.GuardCarPanel.NumText").Text(), "1/2");
    ASSERT_TRUE(game.Car());
    // The leader is the first hero of the team at work: 1008 now, and 1001 after the change to the
    // second team.
    EXPECT_EQ(The<BattleManager>().GetMainRole()->GetRoleData().TypeId, 1008);
    EXPECT_EQ(game.Battle().BattleEnemyManager().TargetEnemyNumber(), 7);
    game.Until([] { return !BattleGame::ActivatedEnemies().empty(); });
    for (const Enemy* enemy : game.ActivatedEnemies()) // enemies are near the spawn points that their wave names
        EXPECT_LT(Distance(enemy->Object().Position(), {1, 0, 24}), 4);

    // Recruits requested in the first part of the battle must not appear in the second part.
    game.Battle().RoleCompose().StartCreateRoleCompose(1);
    game.FinishGuardPart();
    EXPECT_FALSE(game.Story().IsBattleFinish());
    ASSERT_TRUE(game.WaitForPart(BattleModeStory::SearchPart));
    // All enemies of both waves count, even though the test killed them directly.
    EXPECT_EQ(reported, 7);
    EXPECT_EQ(The<BattleManager>().SceneName(), "Depot_01");
    EXPECT_EQ(The<BattleManager>().GetRoleNumber(), 2);
    EXPECT_EQ(The<BattleManager>().GetMainRole()->GetRoleData().TypeId, 1001);
    EXPECT_FALSE(game.Car());
    EXPECT_EQ(game.At("BattleStoryForm.CollectPanel.NumText").Text(), "2/2");
    // Gives a recruit left over from the guard part enough time to show up.
    game.Run(8);
    EXPECT_TRUE(game.Battle().RoleCompose().GetAllRoleComposeEntityPos().empty());

    // While the heroes search for gears, enemies patrol.
    game.Until([] { return BattleGame::ActivatedEnemies().size() >= 2; }, 20);
    EXPECT_FALSE(game.ActivatedEnemies().front()->GetPatrolPoints().empty());
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::NONE);

    for (int gear = 1; gear <= game.Story().TargetCollectionNum(); ++gear) {
        // One gear is offered at a time, so the next one appears only after the previous one has
        // been collected.
        EXPECT_EQ(game.Story().MissingGears().size(), 1u);
        game.ExpectArrowToGear();
        // The hint "Stand here" is visible only at the first of the gears that the heroes have to fetch.
        EXPECT_EQ(game.At("BattleForm.ComposeSign").IsVisible(), gear == 1);
        game.StandAtGear();
        EXPECT_EQ(game.Story().GotCollectionNum(), gear);
    }
    game.Run(0.1f);
    // Collecting the last required gear wins the mission without any further kill.
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
    game.ToLobby();
    ASSERT_EQ(game.Results.size(), 1u);
    EXPECT_EQ(game.Results[0].StageType, 2);
    EXPECT_TRUE(game.IsPassed(game.OneRound));
    EXPECT_EQ(GetItemNum(3001), 380);
}

TEST(Story, KeepsSelectedSpeedInAllParts)
{
    StoryGame game;
    engine::Scope vip;
    VipBonus_SpeedUp.SetHandler(vip, [] { return 2.5f; });
    game.Begin(game.OneRound);
    // Written with the class name because StoryGame has a Press of its own that runs no step.
    game.TestGame::Press("BattleForm.btnUpSpeed");
    EXPECT_EQ(The<engine::Clock>().Speed(), 1.5f);
    game.FinishGuardPart();
    ASSERT_TRUE(game.WaitForPart(BattleModeStory::SearchPart));
    // The search takes place in another scene, so the chosen speed has to survive the change of
    // scene.
    EXPECT_EQ(The<engine::Clock>().Speed(), 1.5f);
}

TEST(Story, ArrowPointsToDistantCar)
{
    StoryGame game;
    game.Begin(game.OneRound);
    engine::Widget& panel = game.At("BattleForm.pointParent");
    // Puts the leader at an offset from the car and looks through the pointers on the screen. Only
    // a visible child that contains "dir" counts, since the panel may hold other children.
    const auto isShown = [&](Vec3 from) {
        The<BattleManager>().GetMainRole()->Object().SetPosition(game.Car()->Object().Position() + from);
        game.Run(1); // until the camera has followed the leader
        for (int i = 0; i < panel.ChildCount(); ++i) {
            if (panel.Child(i).IsVisible() && panel.Child(i).Find("dir")) return true; // the arrow towards the car
        }
        return false;
    };
    // At a distance of 4 the car needs no pointer, at 20 it does.
    EXPECT_FALSE(isShown({0, 0, -4}));
    EXPECT_TRUE(isShown({0, 0, -20}));
}

// Plays a story mission as a player does: the reward for player level 7 is Carl, who can guard the car. The mission
// opens, both teams get heroes, and at the end the player returns to the mission's page.
TEST(Story, CanBePlayedFromLobby)
{
    StoryGame game(false);
    const std::string page = "DailyMissionDetailsForm.", team = "MenuReadyBattleForm.";
    // StoryGame's Press runs no step, so the time for the page to open and to react is added here.
    const auto touch = [&](const std::string& path) {
        game.Run(0.4f); // players need a moment to see a new page
        game.Press(path);
        game.Run(1);
    };
    // Passes the eight stages 1011, 1021 up to 1081, which the mission needs to be open.
    for (int stage = 1011; stage <= 1081; stage += 10) The<ChapterManager>().StagePass(stage);
    The<PlayerManager>().AddPlayerExp(1300);
    game.ClearLobby();
    touch("MenuForm.main.top.top.playerLevel.playerLevelBtn");
    touch("PlayerLevelForm.list.Level_7.collect");
    EXPECT_TRUE(The<NewRoleManager>().IsRoleUnLock(1008));
    game.ClearLobby();
    touch("MenuForm.bottomCom.adventure");
    engine::Widget& cards = game.At("DailyMissionForm.list");
    // The mission's card is the last one. It is scrolled into view first, because Press does
    // nothing on a widget that cannot be pressed.
    cards.ScrollTo(cards.CellCount() - 1);
    game.Run(0.2f);
    touch(engine::Format("DailyMissionForm.list.Item_{0}.click", cards.CellCount() - 1));
    touch(page + "list.Item_0.challenge");
    touch(team + "BottomPanel.BattleBtn"); // no effect: both teams are empty
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::CommonConfirmTipsForm));
    touch(team + "TeamPanel.RoleSelectList.Role_0");
    touch(team + "RoleLibPanel.RoleLibList.Role_1001"); // refused: Daric may not join the team that guards the car
    touch(team + "RoleLibPanel.RoleLibList.Role_1008");
    touch(team + "ReturnBtn");
    touch(team + "BottomPanel.NextTeamBtn");
    touch(team + "TeamPanel.RoleSelectList.Role_0");
    touch(team + "RoleLibPanel.RoleLibList.Role_1001");
    touch(team + "RoleLibPanel.RoleLibList.Role_1007");
    touch(team + "ReturnBtn");
    // Each team has five slots, and 0 marks an empty one. The refused hero must not have taken a
    // slot, so 1008 stands in the first.
    EXPECT_EQ(The<NewRoleManager>().GetTeam(1).HeroIdsBySlot(), (std::vector{1008, 0, 0, 0, 0}));
    EXPECT_EQ(The<NewRoleManager>().GetTeam(2).HeroIdsBySlot(), (std::vector{1001, 1007, 0, 0, 0}));
    game.Press(team + "BottomPanel.BattleBtn");
    game.RunTo<ProcedureBattle>();
    game.WaitForPart(BattleModeStory::GuardPart);
    game.FinishGuardPart();
    ASSERT_TRUE(game.WaitForPart(BattleModeStory::SearchPart));
    while (game.Story().GotCollectionNum() < game.Story().TargetCollectionNum()) game.StandAtGear();
    game.LeaveBattle();
    // Ends on the page from which the mission was started, not on the main menu.
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::DailyMissionDetailsForm) != nullptr; });
    EXPECT_TRUE(game.IsPassed(game.OneRound));
}

TEST(Story, IsLostWithCarTeamOrTime)
{
    using enum BattleFinishResultEnum;
    StoryGame game;
    // Two seconds are enough for the search to run out, since nobody fetches a gear in that case.
    game.Row(2000101).TimeLimit = 2;
    for (const auto expected : {ROLE_ALL_DEAD, MISSION_FAILURE, TIME_OVER}) { // TIME_OVER: gears not found in time
        SCOPED_TRACE(int(expected));
        game.Begin(game.OneRound);
        const Hit end = MakeHit();
        end->Damage = 1000000;
        if (expected == TIME_OVER) {
            game.FinishGuardPart();
        } else if (expected == MISSION_FAILURE) {
            // Stops between the last kill and the change of the part. The result is still open at
            // this moment, so losing the car must still count.
            game.Until([] {
                BattleGame::Kill();
                return BattleGame::Battle().IsFightOver();
            });
            EXPECT_EQ(game.Result(), NONE);
            game.Car()->ApplyDamage(end); // destroys the car one step before GuardPart would be won
        } else {
            // Begin has made the heroes invincible, yet this direct loss of health is expected to
            // kill them.
            for (RoleBase* hero : game.Battle().BattleRoleGroup().GetAllAliveRoles()) hero->ReduceHP(end);
        }
        game.Until([] { return The<BattleManager>().IsBattleFinish(); });
        // A search that runs out of time is reported as MISSION_FAILURE. TIME_OVER only names the
        // case in this loop.
        EXPECT_EQ(game.Result(), expected == TIME_OVER ? MISSION_FAILURE : expected);
        game.ToLobby();
        EXPECT_FALSE(game.IsPassed(game.OneRound));
    }
    // Each of the three battles reports its result once, so an earlier defeat neither blocks nor
    // repeats a later one.
    EXPECT_EQ(game.Results.size(), 3u);
}

// The last hero dies just as a part of the battle ends. The defeat must follow at once, not the next part, and the
// game must not stay paused.
TEST(Story, DefeatInLastStepOfPartIsShown)
{
    for (const bool isPaused : {false, true}) { // true: the game is already paused for the change of the scene
        SCOPED_TRACE(isPaused);
        StoryGame game;
        game.Begin(game.OneRound);
        // Without the pause this stops as soon as the fight is over. With it, the loop goes on
        // until the clock has been stopped for the change as well.
        ASSERT_TRUE(game.Until([&] {
            BattleGame::Kill();
            return BattleGame::Battle().IsFightOver() && (!isPaused || The<engine::Clock>().IsPaused());
        }));
        EXPECT_EQ(IsMuted("Sound"), isPaused); // otherwise weapons would hum behind the loading page
        // Empties the health in the hero's data, so no hit is needed to bring about the defeat
        // while the clock may stand still.
        for (RoleBase* hero : game.Battle().BattleRoleGroup().GetAllAliveRoles()) hero->GetRoleData().EmtyHP();
        game.Run(0.5f);
        EXPECT_EQ(game.Result(), BattleFinishResultEnum::ROLE_ALL_DEAD);
        EXPECT_FALSE(The<engine::Clock>().IsPaused() || IsMuted("Sound"));
        // The mode must not have moved on, which shows that the defeat came before the search part
        // could begin.
        EXPECT_EQ(game.Story().StoryMode(), BattleModeStory::GuardPart);
    }
}

// A hero touches a recruit in the last step of a part. The merged hero is still loading and returns in the next
// round.
TEST(Story, HeroWhoMergesAtEndOfPartReturns)
{
    StoryGame game;
    // The search ends after one second without a gear, which leads to the second round, where the
    // first team fights again.
    game.Row(2000301).TimeLimit = 1;
    game.Begin(game.TwoRounds);
    ASSERT_TRUE(game.Until([] {
        BattleGame::Kill();
        return BattleGame::Battle().IsFightOver();
    }));
    const Vec3 position = The<BattleManager>().GetMainRole()->Object().Position();
    // Reports the merge at the leader's own position and with 1008, the only hero of the first
    // team.
    Fire(BattleRoleComposeActivatedResponseEventArgs{0, 1008, 0, position});
    ASSERT_TRUE(game.WaitForPart(BattleModeStory::SearchPart));
    ASSERT_TRUE(game.WaitForPart(BattleModeStory::GuardPart));
    // Checked only now, because the second team plays the search part in between. Level 1 shows
    // that the merge was not lost.
    EXPECT_EQ(The<BattleManager>().GetMainRole()->GetRoleData().ComposeLevel, 1);
}

TEST(Story, SearchWaitsWhileTimeStandsStill)
{
    StoryGame game;
    game.Begin(game.OneRound);
    game.FinishGuardPart();
    ASSERT_TRUE(game.WaitForPart(BattleModeStory::SearchPart));
    const auto shown = [&] { return game.At("BattleStoryForm.CountDown.Time").Text(); };
    game.Run(1);
    constexpr int StopTime = 10603;
    // Stops the time for 4 seconds. The first 3 seconds lie within the stop, so the countdown
    // keeps its text, and after 6 seconds it must be running again.
    ASSERT_TRUE(game.Battle().TimeStop().StopEnemyTime(The<BattleManager>().GetMainRole(), 4, StopTime));
    const std::string before = shown();
    game.Run(3);
    EXPECT_EQ(shown(), before);
    game.Run(3);
    EXPECT_NE(shown(), before);
}

// The search runs out of time. In the second round the car keeps its lost health, and the team its gears.
TEST(Story, SecondRoundKeepsCarGearsAndHealth)
{
    StoryGame game;
    // Leaves time to fetch one gear but not all of them, so the search ends by time and the second
    // round begins.
    game.Row(2000301).TimeLimit = 6;
    game.Begin(game.TwoRounds);
    const Hit scratch = MakeHit();
    scratch->Damage = 500;
    // This type of damage is taken exactly, without the random addition of normal hits, so the
    // car's health can be predicted.
    scratch->DamageType = DamageType::REAL;
    game.Car()->ApplyDamage(scratch);
    // Invincibility is lifted just for this loss of health and restored before the enemies are
    // fought, so that nothing else changes the number.
    game.SetInvincible(false);
    RoleBase& guard = *The<BattleManager>().GetMainRole();
    guard.ConsumeHP(guard.MaxHp() / 2);
    // The number is kept instead of the hero, because the leader of the second round is fetched
    // anew.
    const int wounded = guard.CurHp();
    game.SetInvincible(true);
    game.FinishGuardPart();
    ASSERT_TRUE(game.WaitForPart(BattleModeStory::SearchPart));
    game.StandAtGear();

    ASSERT_TRUE(game.WaitForPart(BattleModeStory::GuardPart));
    EXPECT_EQ(game.Story().CurrentCarHp(), game.Row(2000301).CarHp - 500);
    // The health is kept in the mode between the rounds, and the new car has to start with it.
    EXPECT_EQ(game.Car()->CurHp(), game.Story().CurrentCarHp());
    EXPECT_EQ(The<BattleManager>().GetMainRole()->CurHp(), wounded);
    EXPECT_EQ(game.Story().GotCollectionNum(), 1);
    // Two rounds have four parts, so guarding in the second round is the third of them.
    EXPECT_EQ(game.At("BattleStoryForm.GuardCarPanel.NumText").Text(), "3/4");
    EXPECT_TRUE(game.Story().IsLastRound());
    game.FinishGuardPart();
    ASSERT_TRUE(game.WaitForPart(BattleModeStory::SearchPart));
    while (game.Story().GotCollectionNum() < game.Story().TargetCollectionNum()) game.StandAtGear();
    game.Run(0.1f);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
}

TEST(Story, CarTakesAndShowsDamage)
{
    StoryGame game;
    game.Begin(game.OneRound);
    BattleStoryGuardCarEntity& car = *game.Car();
    engine::Scope events;
    int reported = 0;
    events.On<Story::BattleStoryCarHpUpdateResponseEventArgs>([&](const auto& event) { reported = event.CurrentHp; });
    // Returns the health that one hit costs, and also checks that the event reported the same new
    // health.
    const auto lost = [&](int damage, DamageType type) {
        const int before = car.CurHp();
        const Hit hit = MakeHit();
        hit->Damage = damage;
        hit->DamageType = type;
        car.ApplyDamage(hit);
        game.Run(0.1f);
        EXPECT_EQ(reported, car.CurHp());
        return before - car.CurHp();
    };
    EXPECT_EQ(lost(40, DamageType::REAL), 40);
    // A normal hit costs at least one point, even with a damage of 0.
    EXPECT_EQ(lost(0, DamageType::NORMAL), 1);
    const int normal = lost(40, DamageType::NORMAL);
    // Normal hits add 0 to 5 at random, so 40 becomes 40 to 45.
    EXPECT_GE(normal, 40);
    EXPECT_LE(normal, 45);

    for (const auto& [share, effect] : std::vector<std::pair<float, std::string>>{
             {0.8f, "Idles"}, {0.65f, "Steams"}, {0.3f, "Smokes"}, {0.0f, "Burns"}}) {
        // Brings the car down to the given share of its maximum. With a maximum of 1000 and 914
        // left, the share 0.8 needs a hit of 114. The shares have to fall, because a hit cannot
        // restore health.
        lost(car.CurHp() - int(share * float(car.MaxHp())), DamageType::REAL);
        for (const char* one : {"Idles", "Steams", "Smokes", "Burns"})
            EXPECT_EQ(car.Object().Find(one)->IsActive(), one == effect) << one << " at " << share;
    }
}

TEST(Story, GearPositionsFollowOrderOrAreRandom)
{
    StoryGame game;
    auto& world = The<engine::World>();
    const Vec3 places[]{{0, 0, 0}, {30, 0, 0}, {0, 0, 25}, {100, 0, 0}};
    Texts names;
    for (const Vec3& position : places) {
        // The size is read before the name is added, so the names are Place0 to Place3 and match
        // the indices of the array.
        names.push_back("Place" + std::to_string(names.size()));
        world.Make(names.back()).SetPosition(position);
    }
    CollectionPoints gears;
    // An unknown name throws, and the same object can be set up with valid names afterwards.
    EXPECT_THROW(gears.InitAllCollectionBornPos({"Nowhere"}), std::exception);
    gears.InitAllCollectionBornPos(names);
    // Five calls walk through the given order 2, 0, 1, 3 and then start again at 2.
    for (const int index : {2, 0, 1, 3, 2})
        EXPECT_EQ(gears.GetSortNextCollectionBornPos({2, 0, 1, 3}), places[index]);
    // With four places the valid indices are 0 to 3, so an order made only of 4 has nothing to
    // offer.
    EXPECT_THROW(gears.GetSortNextCollectionBornPos({4, 4, 4, 4}), std::exception);
    // The choice is random, so one call could be right by chance.
    for (int i = 0; i < 20; ++i) {
        // The leader is at the origin. Only places[1] and places[2] are 20 to 40 m away, and places[1] is excluded.
        EXPECT_EQ(gears.GetRandomCollectionBornPos({}, places[1]), places[2]);
        // From here each place is at least 400 away, so none is at the preferred distance. A place
        // is still returned, but not the excluded one.
        EXPECT_NE(gears.GetRandomCollectionBornPos({500, 0, 0}, places[0]), places[0]);
    }
}

TEST(Story, FormShowsCountDownAndGears)
{
    StoryGame game;
    auto& form = dynamic_cast<BattleStoryForm&>(*game.Open(UIFormId::BattleStoryForm, BattleStoryFormData{2}));
    // The hint about the next wave is visible for the last ten seconds only, and the values on
    // both sides of each limit are tried.
    for (const auto& [seconds, isShown] : {std::pair{0, false}, {1, true}, {10, true}, {11, false}}) {
        form.SetGuardNextWaveEnemyCDTime(seconds);
        EXPECT_EQ(game.At("BattleStoryForm.NextWaveEnemyTips").IsVisible(), isShown) << seconds;
    }
    form.SetCollectCDTime(75);
    // A negative time is ignored, so the text keeps the 75 seconds set before, shown as 01:15.
    form.SetCollectCDTime(-1);
    EXPECT_EQ(game.At("BattleStoryForm.CountDown.Time").Text(), "01:15");
    form.UpdateUiCollectInfo(2, 5);
    engine::Widget& gears = game.At("BattleStoryForm.CollectPanel.ScrewList");
    ASSERT_EQ(gears.CellCount(), 5);
    // Page 1 marks a gear that has been found: cells 0 and 1 show it, and cells 2 to 4 stay on
    // page 0.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(gears.Cell(i).PageIndex(), i < 2) << i;
    form.SetPhaseInfo(2, 3, 2);
    form.SetCurRoundProgress(0.5f);
    // 0.875 is 3.5 / 4, that is three full quarters and half of the last one. This agrees with the
    // third icon being lit and the fourth not.
    EXPECT_FLOAT_EQ(game.At("BattleStoryForm.FightingProgress2.Progress").Amount(), 0.875f);
    EXPECT_EQ(game.At("BattleStoryForm.FightingProgress2.ItemIcon3").PageIndex(), 1);
    EXPECT_EQ(game.At("BattleStoryForm.FightingProgress2.ItemIcon4").PageIndex(), 0);
}

}
