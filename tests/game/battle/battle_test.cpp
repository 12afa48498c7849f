/*
 * Plays battles from start to end and checks what comes out of them: results, forms, camera,
 * rewards and leftover objects. Each test builds its own BattleGame, prepares table rows or
 * handlers, starts a stage with Fight or Enter, and then alternates between letting the game run
 * and reading its state through the shared managers behind The<>. A replaced battle row has to be
 * in place before the stage starts. Where two things must coincide, a test does both before it
 * lets the game run on. Event handlers and routines hang on an engine::Scope, which limits how
 * long they stay registered.
 */
#include "engine/app/entity.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "engine/motion/animator.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_direction_guid.h"
#include "game/battle/enemies/anim_gpu_component.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/battle_reward_entity.h"
#include "game/battle/queries.h"
#include "game/core/constants.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/setting_manager.h"
#include "game/core/sounds.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/progress.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/save/views/role_view.h"
#include "game/scene/vcam.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/data/put_rows.h"

#include <array>
#include <map>

using namespace battles;

namespace {

// Plays the same battle four times and compares a text fingerprint of its end with that of the
// first run. The second run repeats the first exactly; the third doubles the game speed and the
// fourth uses frames four times as long, so neither may influence the simulation.
TEST(Battle, SameSeedGivesSameResult)
{
    struct Machine {
        float Speed, Frame; // Speed: game speed; Frame: seconds per frame
    };
    std::string first;
    for (const Machine machine : {Machine{1, 1 / 60.f}, {1, 1 / 60.f}, {2, 1 / 60.f}, {1, 1 / 15.f}}) {
        // A new game with the same seed for each machine, so that nothing from the previous run
        // can influence the next.
        BattleGame game(7);
        game.Fight(1011, false);
        The<engine::Clock>().SetSpeed(machine.Speed);
        std::string end;
        engine::Scope events;
        events.Run([&]() -> engine::Routine { // reads the state in the step that ends the battle
            while (!The<BattleManager>().IsBattleFinish()) co_await engine::NextStep{};
            // The state of the random generator belongs to the fingerprint because it reveals one
            // draw too many or too few, even if the heroes still end up in the same places.
            end = Format("{0} {1} {2}", The<engine::Clock>().StepCount(),
                         BattleGame::Battle().Rewards().GetBattleRewardList().size(), The<engine::Random>().State());
            for (const auto& role : BattleGame::Battle().BattleRoleGroup().GetAllAliveRoles())
                end += Format(" {0} {1}", role->Object().Position().X, role->Object().Position().Z);
        });
        // The limit keeps a battle that never ends from hanging the test. It counts frames, not
        // seconds: 18000 frames are 300 seconds at 60 frames per second, but 1200 seconds at 15.
        for (int i = 0; i < 300 * 60 && end.empty(); ++i) game.App->Frame(machine.Frame);
        events.End();
        EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
        // The first run supplies the reference, so its own comparison below is trivially true. If
        // the battle did not end in time, the text is empty and the check of the result above has
        // already failed.
        if (first.empty()) first = end;
        EXPECT_EQ(end, first) << "at speed " << machine.Speed << ", " << 1 / machine.Frame << " frames per second";
        // The result reaches Results later than the battle finishes, so the test waits for it
        // before it asks whether the stage is passed.
        game.RunUntil([&] { return !game.Results.empty(); });
        EXPECT_TRUE(The<ChapterManager>().IsStagePassedByIndex(1, 1011));
    }
}

// GetAnimData only looks for clips that are already there, while GetOrLoad fetches them. The order
// of the checks matters: after GetOrLoad, the first check could no longer find the clips missing.
TEST(Battle, ClipsLoadWhenFirstNeeded)
{
    BattleGame game;
    auto& clips = The<AnimGPUComponent>();
    EXPECT_FALSE(clips.GetAnimData("ZB_Shambler")); // on slow frames a zombie can appear before its clips are loaded
    EXPECT_TRUE(clips.GetOrLoad("ZB_Shambler"));
    // An unknown name yields an empty result, not an exception.
    EXPECT_FALSE(clips.GetOrLoad("Nobody"));
}

TEST(Battle, RushSpawnsAtNearestDistantPoints)
{
    BattleGame game;
    game.SetBattleRow(1, TwoWaves);
    std::string kinds;
    std::set<std::pair<int, int>> places;
    engine::Scope events;
    bool isAnnounced = false;
    // Subscribed before Fight, so that a warning opened while the battle starts is noticed too.
    events.On<engine::FormOpened>(
        [&](const auto& form) { isAnnounced |= form.Id == int(UIFormId::BossWarningForm); });
    game.Fight(1011);
    EXPECT_EQ(game.RemainingText(), "16");
    // Subscribed only after Fight, so enemies that appeared during the start are not in `kinds`.
    // This is why the checks below accept several beginnings.
    events.On<engine::EntityShown>([&](const engine::EntityShown& shown) {
        // The event also reports entities that are not enemies, such as rewards; the cast yields
        // null for them.
        const auto* enemy = dynamic_cast<Enemy*>(shown.Entity.Get());
        if (!enemy) return;
        kinds += enemy->GetEnemyData().EnemyType == EnemyType::ELITE ? 'E' : 'z';
        const Vec3 at = enemy->GetEnemyData().Position;
        // Coordinates are cut to tenths, so that enemies at practically the same point count as
        // one place: 12.34 and 12.38 both become 123.
        places.insert({int(at.X * 10), int(at.Z * 10)});
        EXPECT_GT(Length(at), 18);
    });
    game.Run(4.5f);
    EXPECT_TRUE(isAnnounced);
    EXPECT_TRUE(kinds == "EEzz" || kinds == "EEzzz" || kinds == "Ezzz") << kinds;
    game.Run(8);
    // `kinds` has one letter for each enemy that spawned after the test had subscribed to the event.
    EXPECT_TRUE(std::string("EEzzzzzzzz").ends_with(kinds)) << kinds;
    // Ten enemies share at most two spawn points.
    EXPECT_LE(places.size(), 2u);
    events.End();
}

// Checks the choice of the three nearest enemies without computing it a second time: a circle
// around the leader that just reaches the farthest arrow target must contain exactly three
// enemies.
TEST(Battle, ArrowsPointToThreeNearestEnemies)
{
    BattleGame game;
    game.SetBattleRow(1, "[10,0,0,0,0,0,0]\t[1101,100]\t[3101,100]\t0\t\t");
    game.Fight(1011);
    game.RunUntil([&] { return game.ActivatedEnemies().size() == 10; });
    engine::SceneObject& leader = The<BattleManager>().GetMainRole()->Object();
    auto& enemies = BattleGame::Battle().BattleEnemyManager();
    // The leader jumps from one side to the other and no game time passes in between. The enemies
    // therefore stand still, and only the leader's position can change which ones are nearest.
    for (const Vec3 position : {Vec3{24, 0, 6}, Vec3{-24, 0, 6}}) {
        leader.SetPosition(position);
        float farthest = 0;
        const auto points = enemies.GetEnemyPoints({EnemyType::NORMAL});
        for (const GuidePoint& point : points) farthest = std::max(farthest, Distance(point.Position, position));
        EXPECT_EQ(points.size(), 3u);
        // Had GetEnemyPoints left out a nearer enemy, that one would also lie in this circle and
        // the count would be 4. The extra 0.01 keeps the farthest of the three inside despite
        // rounding.
        EXPECT_EQ(enemies.GetEnemyBySight(position, farthest + 0.01f).size(), 3u);
    }
    // A search without any enemy type is refused with an exception, not answered with an empty
    // list.
    EXPECT_THROW(enemies.GetEnemyPoints({}), std::exception);
}

// A leader who walks straight at a lamp goes around it. In front of a house he stops.
TEST(Battle, LeaderWalksAroundLamps)
{
    BattleGame game;
    game.Fight(1011);
    // Puts the team at `from`, drags a finger from the touch point for two seconds and returns
    // where the leader ends up. The offset is scaled by 100: {0, 1} drags from (360, 500) to (360,
    // 600), which steers him towards greater Z.
    const auto push = [&game](Vec3 from, Vec2 offset) {
        using EventType = engine::InputEvent::Type;
        auto& input = The<engine::Input>();
        BattleGame::Battle().BattleRoleGroup().AllRoleChangePosition(from);
        game.Run(0.2f);
        input.Feed({.Kind = EventType::TouchDown, .Position = {360, 500}});
        input.Feed({.Kind = EventType::TouchMove, .Position = Vec2{360, 500} + offset * 100});
        game.Run(2);
        // The finger must be lifted, or the leader would still be steered when the next call puts
        // him elsewhere.
        input.Feed({.Kind = EventType::TouchUp, .Position = {360, 500}});
        game.Run(0.2f);
        return The<BattleManager>().GetMainRole()->Object().Position();
    };
    const Vec3 lamp{-5, 0, 13.2f}, beforeHouse{-4.4f, 0, 19.2f};
    // He starts at Z 10.7, and the lamp stands at 13.2. Getting beyond 14.2 is possible only if he
    // has passed it.
    EXPECT_GT(push(lamp - Vec3{0, 0, 2.5f}, {0, 1}).Z, lamp.Z + 1);
    // He pushes towards smaller X, against the house. Z must stay within 0.5 of 19.2, so he may
    // not slide along the wall.
    EXPECT_NEAR(push(beforeHouse, {-1, 0}).Z, beforeHouse.Z, 0.5f);
}

// The path between a wreck and a crate of stage 3-2 first leads away from the leader.
TEST(Battle, CrowdsPassNarrowPlaces)
{
    BattleGame game;
    game.Fight(3021);
    auto& enemies = BattleGame::Battle().BattleEnemyManager();
    // Removes the enemies that the stage itself has placed, so that they do not get in the way of
    // the runners.
    for (Enemy* enemy : enemies.GetAllEnemy()) enemy->HideSelf(true);
    const Vec3 leader{-0.5f, 0, 13};
    The<BattleManager>().GetMainRole()->Object().SetPosition(leader);
    std::vector<int> runners;
    // Seven starting points close together, roughly 11 to 13 units from the leader. The second
    // number of each pair becomes Z.
    for (const Vec2 position : {Vec2{10.28f, 14.79f},
                                {10.44f, 14.1f},
                                {10.68f, 15.15f},
                                {10.88f, 14.6f},
                                {11.38f, 15.04f},
                                {11.55f, 14.38f},
                                {12.09f, 15.11f}}) {
        const auto runner = std::make_shared<EnemyData>(1102);
        runner->Position = {position.X, 0, position.Y};
        runner->BeCreateType = EnemyBeCreateType::TRIGGER;
        enemies.CreateSingleEnemy(runner);
        // The test keeps ids, not pointers, and looks the enemies up again after the run.
        runners.push_back(runner->Id);
    }
    game.Run(12);
    for (const int id : runners) {
        const auto* runner = The<engine::Entities>().Find<Enemy>(id);
        // Stops here if a runner no longer exists, because the next line dereferences it.
        ASSERT_TRUE(runner);
        // Starting more than 10 units away, each runner has to come through the gap to get this
        // close; one that is stuck in the crowd fails.
        EXPECT_LT(Distance(runner->Object().Position(), leader), 5);
    }
}

// In the yard of stage 1-10, a leader who walks towards the tents wakes more enemies, but only once.
TEST(Battle, TriggerWakesMoreEnemiesOnce)
{
    BattleGame game;
    game.Fight(1101);
    // Moves the whole team to the given Z at once and gives the trigger a second to react.
    const auto walk = [&game](float z) {
        BattleGame::Battle().BattleRoleGroup().AllRoleChangePosition({0, 0, z});
        game.Run(1);
    };
    // The enemies that wake without the trigger get time to do so before the two counts are taken
    // for comparison.
    game.Run(4);
    const int left = BattleGame::Battle().Verdict().RemainingEnemies(),
              awake = int(BattleGame::ActivatedEnemies().size());
    walk(5.5f);
    EXPECT_EQ(BattleGame::Battle().Verdict().RemainingEnemies(), left + 10);
    // Leaves the trigger area and enters it again. The second entry must not add another ten
    // enemies, so the count below is still left + 10.
    walk(0);
    walk(5.5f);
    game.Run(2);
    EXPECT_EQ(BattleGame::Battle().Verdict().RemainingEnemies(), left + 10);
    // At least ten more, not exactly ten, because other enemies may wake up in the meantime.
    EXPECT_GE(int(BattleGame::ActivatedEnemies().size()), awake + 10);
}

// Follows the bills from the kill to the hero: one entity appears for each killed zombie, the
// amounts are added up in a single list entry, and after a few seconds the entities are gone.
TEST(Battle, RewardsFlyToHero)
{
    BattleGame game;
    game.SetBattleRow(1, TwoWaves);
    auto& drops = Edit(GetDRMonsterBase(1101)).DropReward;
    // The row is shared table data, so the usual drops are kept here and put back at the end of
    // the test.
    const auto usual = std::exchange(drops, {{1, 101}}); // each of these zombies now drops bills
    game.Fight(1011);
    engine::Scope events;
    std::vector<int> shown;
    events.On<engine::EntityShown>([&](const engine::EntityShown& one) {
        if (dynamic_cast<BattleRewardEntity*>(one.Entity.Get())) shown.push_back(one.Entity->Id());
    });
    const int killed = game.Kill(2);
    game.Run(0.5f);
    EXPECT_EQ(int(shown.size()), killed);
    // The list already contains rewards that no hero has collected yet.
    const auto rewards = BattleGame::Battle().Rewards().GetBattleRewardList();
    ASSERT_EQ(rewards.size(), 1u);
    // Each kill brings at least 4, so two kills must give 8 or more.
    EXPECT_GE(rewards[0].Num, 4 * killed);
    game.Run(5);
    for (const int id : shown) EXPECT_EQ(The<engine::Entities>().Find<BattleRewardEntity>(id), nullptr);
    events.End();
    drops = usual;
}

// Follows a boss stage through its phases: the ordinary enemies die, the battle form hides for the
// cutscene, it returns with the boss's health in place of the target number, and the death of the
// boss ends the battle.
TEST(Battle, KillingBossWins)
{
    BattleGame game;
    game.SetBattleRow(5, BossWave);
    game.Fight(1051);
    game.KillUntil(BattleGame::IsBossCalled);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::BattleForm)->IsVisible());
    // The boss is not loading yet: it spawns 0.5 seconds later.
    EXPECT_EQ(BattleGame::Battle().BattleEnemyManager().PendingEnemyNumber(), 0);
    // The form returns after the cutscene.
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::BattleForm)->IsVisible(); }, 8);
    game.Run(0.2f);
    EXPECT_TRUE(game.At("BattleForm.bossInfoPanel").IsVisible());
    EXPECT_FALSE(game.At("BattleForm.panelTargetNumber").IsVisible());
    EXPECT_EQ(game.At("BattleForm.bossInfoPanel.hpNum").Text(), "x5");
    // The ordinary enemies are dead by now, but that alone must not win a boss stage.
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::NONE);
    game.KillAll(10);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
}

// Lets both sides die before the next step, so that the conditions for victory and defeat are met
// together. Either outcome is accepted, but it must stay the same and be reported once.
TEST(Battle, SimultaneousDeathsGiveOneResult)
{
    BattleGame game;
    game.SetBattleRow(1, OneWave);
    game.Fight(1011);
    // Being listed as activated is not enough: the test also waits until the last of the three
    // enemies is active, so that Kill reaches them.
    game.RunUntil([] {
        return BattleGame::ActivatedEnemies().size() == 3 && BattleGame::ActivatedEnemies().back()->IsActive();
    });
    int reports = 0;
    game.Events.On<StatisticsEnemyEvent>([&] { ++reports; });
    BattleGame::Kill();
    // Loops over its own list of heroes, so that deaths cannot change the list during the loop.
    for (RoleBase* role : Roles(BattleGame::Battle().BattleRoleGroup().GetAllAliveRoles()))
        role->GetRoleData().EmtyHP();
    game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); });
    const auto first = game.Result();
    game.Run(1);
    EXPECT_EQ(game.Result(), first);
    game.ToLobby();
    EXPECT_EQ(game.Results.size(), 1u);
    EXPECT_EQ(game.FinishForms, 1);
    EXPECT_EQ(reports, 1);
}

TEST(Battle, GivingUpDoesNotPassStage)
{
    BattleGame game;
    game.Fight(1011);
    game.Press("BattleForm.btnPause");
    const double since = The<engine::Clock>().GameTime();
    game.Run(3);
    // An exact comparison is right here: a paused clock must not advance at all, however long the
    // real time that passes.
    EXPECT_EQ(The<engine::Clock>().GameTime(), since);
    game.Press("PauseForm.window.botton_pause_GiveUp");
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::GIVE_UP);
    BattleGame::Kill(); // deaths after the end of the battle change nothing
    game.ToLobby();
    EXPECT_EQ(game.FinishForms, 1);
    // Giving up opens the finish form like another ending, but it adds no result, so the stage
    // cannot count as passed.
    EXPECT_TRUE(game.Results.empty());
    EXPECT_FALSE(The<ChapterManager>().IsStagePassedByIndex(1, 1011));
}

// The fight must not go on without the player. The pause page waits until the player has returned and closes it.
TEST(Battle, PausesWhileAnotherWindowIsInFront)
{
    using Type = engine::InputEvent::Type;
    BattleGame game;
    const auto feed = [&](Type type) {
        The<engine::Input>().Feed({.Kind = type, .Position = {360, 400}});
        game.Run(0.5f);
    };
    // Both must be true: a stopped clock without the page would leave the player no button to go
    // on.
    const auto isPaused = [] {
        return The<engine::Clock>().IsPaused() && The<engine::Forms>().Find(UIFormId::PauseForm);
    };
    const auto resume = [&] {
        game.Press("PauseForm.window.botton_pause_Return");
        game.Run(0.5f);
        EXPECT_FALSE(The<engine::Clock>().IsPaused());
    };
    game.Fight(1011);
    feed(Type::TouchDown); // the player steers when the window loses the focus
    feed(Type::FocusLost);
    EXPECT_TRUE(isPaused());
    // Losing the focus must also let go of the stick, or the leader would keep walking after the
    // pause although no finger touches the screen.
    EXPECT_FALSE(The<engine::Input>().Stick().IsHeld());
    feed(Type::FocusGained);
    EXPECT_TRUE(isPaused());
    resume();

    // The player has paused before the window loses the focus. If a second page were opened or the
    // pause counted twice, one press of the return button in `resume` would not set the clock
    // going again.
    game.Press("BattleForm.btnPause");
    feed(Type::FocusLost);
    feed(Type::FocusGained);
    resume(); // the page has not opened twice

    BattleGame::Battle().UI().ShowBattleForm(false); // hidden during cutscenes, which continue
    feed(Type::FocusLost);
    EXPECT_FALSE(The<engine::Clock>().IsPaused());
    // The focus is still lost at this point, as no FocusGained was fed. The pause that was held
    // back during the cutscene must therefore follow as soon as the form is visible.
    BattleGame::Battle().UI().ShowBattleForm(true);
    game.Run(0.1f);
    EXPECT_TRUE(isPaused());
}

// Covers a pause that begins between the last kill and the step that counts it. The battle must
// still end, close the page and release the clock, or the player would be stuck on a page of a
// finished battle.
TEST(Battle, VictoryClosesPauseForm)
{
    BattleGame game;
    game.SetBattleRow(1, OneWave);
    game.Fight(1011);
    game.RunUntil([] {
        return BattleGame::ActivatedEnemies().size() == 3 && BattleGame::ActivatedEnemies().back()->IsActive();
    });
    // Kills the enemy; the battle counts its death in the next step.
    for (Enemy* enemy : BattleGame::ActivatedEnemies()) enemy->HideSelf();
    // Opened before the game runs on, so the page is already there when the deaths are counted.
    The<engine::Forms>().Open(UIFormId::PauseForm);
    game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); }, 1);
    game.Run(0.1f);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::PauseForm));
    EXPECT_FALSE(The<engine::Clock>().IsPaused());
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
    game.ToLobby();
    EXPECT_EQ(game.FinishForms, 1);
}

// Loses a stage and starts it again in the same game. The second battle must begin without a
// result and with both heroes, so nothing of the defeat may be carried over.
TEST(Battle, StageCanBeRetriedAfterDefeat)
{
    BattleGame game;
    game.Fight(1011);
    The<game::Test::TestComponent>().IsRoleInvincible = false;
    game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); }, 300); // all heroes die: they do not shoot
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::ROLE_ALL_DEAD);
    game.ToLobby();
    // Asserted, because the next line reads the first element.
    ASSERT_EQ(game.Results.size(), 1u);
    EXPECT_EQ(game.Results[0].ResultEnum, BattleFinishResultEnum::ROLE_ALL_DEAD);
    EXPECT_FALSE(The<ChapterManager>().IsStagePassedByIndex(1, 1011));
    game.Fight(1011);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::NONE);
    EXPECT_EQ(The<BattleManager>().GetRoleNumber(), 2);
}

TEST(Battle, BattleClockFollowsSpeed)
{
    BattleGame game;
    game.Fight(1011);
    // Returns how much battle time passes in the given real time. Most calls below choose the real
    // time so that 6 seconds should come out: 6 at speed 1, 4 at 1.5 and 3 at 2.
    const auto fought = [&](float realSeconds) {
        const float since = BattleGame::Battle().Timer().BattlePassedTime();
        game.Run(realSeconds);
        return BattleGame::Battle().Timer().BattlePassedTime() - since;
    };
    EXPECT_NEAR(fought(6), 6, 0.05f);
    game.Press("BattleForm.btnUpSpeed");
    EXPECT_EQ(game.At("BattleForm.btnUpSpeed.title").Text(), "X1.5");
    EXPECT_NEAR(fought(4), 6, 0.05f);
    game.Press("BattleForm.btnUpSpeed");
    EXPECT_NEAR(fought(3), 6, 0.05f);
    game.Press("BattleForm.btnPause");
    EXPECT_NEAR(fought(5), 0, 0.05f);
    game.Press("PauseForm.window.botton_pause_Return");
    // Closing the pause page must bring back speed 2, not speed 1: 3 real seconds give 6 again.
    EXPECT_NEAR(fought(3), 6, 0.1f);
    EXPECT_EQ(The<SettingManager>().GetBattleSpeedMultiple(), 2);
    game.KillAll();
    game.ToLobby();
    // The chosen speed applies to battles only; back in the lobby the clock runs normally.
    EXPECT_EQ(The<engine::Clock>().Speed(), 1);
}

// Presses the two speed buttons in turn and compares the clock, the title and the page of the VIP
// button after each step. The steps build on each other, so their order cannot be changed.
TEST(Battle, SpeedButtonsShowTheSpeedOfTheClock)
{
    BattleGame game;
    engine::Scope vip;
    // Offers a bonus speed of 2.5, which is in force from the start of the battle, as the first
    // step without any press shows.
    VipBonus_SpeedUp.SetHandler(vip, [] { return 2.5f; });
    game.Fight(1011);
    // Switching VIP speed off does not return to the earlier choice: the player had 1.5 before the
    // VIP button was pressed, but the next press leads to 1.
    const struct {
        std::vector<std::string> Pressed;
        float Speed;
        const char* Title;
        int VipPage; // page of the VIP speed button; 0: VIP speed is on
    } steps[] = {
        {{}, 2.5f, "X2.5", 0},
        {{"BattleForm.btnPause", "PauseForm.window.botton_pause_Return"}, 2.5f, "X2.5", 0},
        {{"BattleForm.btnUpSpeed"}, 1.5f, "X1.5", 1},
        {{"BattleForm.SpeedUpBtn"}, 2.5f, "X2.5", 0},
        {{"BattleForm.SpeedUpBtn"}, 1, "X1.0", 1},
    };
    for (const auto& step : steps) {
        for (const std::string& button : step.Pressed) {
            game.Press(button);
            game.Run(0.5f);
        }
        SCOPED_TRACE(step.Title);
        EXPECT_EQ(The<engine::Clock>().Speed(), step.Speed);
        EXPECT_EQ(game.At("BattleForm.btnUpSpeed.title").Text(), step.Title);
        EXPECT_EQ(game.At("BattleForm.SpeedUpBtn").PageIndex(), step.VipPage);
    }
}

TEST(Battle, WinnersFaceCameraWithoutArrowAndRings)
{
    BattleGame game;
    game.Fight(1011);
    const engine::SceneObject& arrow = *The<engine::World>().First<RoleDirectionGuid>()->Object().Find("Arrow");
    const engine::SceneObject& ring = *The<BattleManager>().GetMainRole()->Object().Find("RoleSelection");
    const engine::SceneObject& sign = *The<BattleManager>().GetMainRole()->Object().Find("Friend");
    // Makes sure that both are visible during the fight; otherwise their absence after the victory
    // would prove nothing.
    EXPECT_TRUE(ring.IsActive() && sign.IsActive());
    game.KillAll();
    game.Run(6); // long enough for the arrow that shows an idle leader where to go
    EXPECT_FALSE(arrow.IsActive());
    EXPECT_FALSE(ring.IsActive() || sign.IsActive());
    for (const RoleBase* hero : BattleGame::Battle().BattleRoleGroup().GetAllAliveRoles()) {
        // The camera may be higher than the heroes, so only the horizontal direction towards it is
        // compared with the direction in which a hero looks.
        const Vec3 offset = engine::Camera::Main()->Object().Position() - hero->Object().Position();
        EXPECT_LT(engine::Angle(hero->GetRoleAngleGameObj().Forward(), offset.Horizontal()), 10);
    }
}

// Crowds the whole team into one point beside an obstacle and then wins. The heroes must find
// separate places before they pose, although the fence or the house takes away part of the room.
TEST(Battle, WinnersPoseBesideEachOther)
{
    for (const Vec3 corner : {Vec3{12, 0, -2.2f}, Vec3{-6.3f, 0, 13}}) { // beside a fence, beside a house
        BattleGame game;
        game.Fight(1011);
        BattleRoleGroupBase& team = The<BattleManager>().BattleRoleGroup();
        for (const int id : {1002, 1004, 1005, 1008})
            team.CreateRole(std::make_shared<VONewRoleInfo>(id, 1, 1, 1, 0, 1), corner, RoleCreateType::Rescue, 1);
        // New heroes do not appear at once, so the list for the checks is taken only after they
        // have joined.
        game.RunUntil([&] { return team.GetAliveRoleCount() > 4; });
        const Roles heroes = team.GetAllAliveRoles();
        for (RoleBase* hero : heroes) hero->Object().SetPosition(corner);
        game.KillAll();
        std::map<const RoleBase*, Vec3> posing; // position at which each hero began to pose
        // Each pass looks at the heroes first and then advances by one frame, so no frame is
        // skipped in which a pose could begin.
        for (int frame = 0; frame < 180; ++frame, game.Frame()) {
            for (const RoleBase* hero : heroes) {
                // try_emplace keeps the first position and ignores later ones, so the map holds
                // where the pose began, not where it was last seen.
                if (hero->GetRoleAngleGameObj().Need<engine::Animator>().State() == engine::Name("Show"))
                    posing.try_emplace(hero, hero->Object().Position());
            }
        }
        for (const RoleBase* hero : heroes) {
            const Vec3 position = hero->Object().Position();
            ASSERT_TRUE(posing.contains(hero));
            EXPECT_LT(Distance(position, posing[hero]), 0.1f); // the hero has not moved during his pose
            // A hero has distance 0 to himself and is therefore left out of the comparison.
            for (const RoleBase* other : heroes)
                EXPECT_TRUE(other == hero || Distance(position, other->Object().Position()) > 0.6f);
        }
    }
}

// The battle is already lost when the boss dies. The camera must turn to him all the same, and his
// death must not turn the defeat into a victory.
TEST(Battle, CameraShowsBossKilledAfterDefeat)
{
    BattleGame game;
    game.SetBattleRow(5, BossWave);
    game.Fight(1051);
    game.KillUntil(BattleGame::IsBossCalled);
    game.RunUntil(
        [] { return BattleGame::ActivatedEnemies().size() == 1 && BattleGame::ActivatedEnemies()[0]->IsActive(); });
    Enemy* boss = BattleGame::ActivatedEnemies()[0];
    BattleGame::Battle().BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD);
    boss->EnemyDie();
    game.Run(0.2f);
    EXPECT_EQ(The<engine::World>().First<LookatPoint>()->FollowTarget(), &boss->Object());
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::ROLE_ALL_DEAD);
}

TEST(Battle, CameraReturnsToLeaderAfterBossDies)
{
    BattleGame game;
    game.SetBattleRow(5, BossWave);
    game.Fight(1051);
    game.KillUntil(BattleGame::IsBossCalled);
    game.RunUntil(
        [] { return BattleGame::ActivatedEnemies().size() == 1 && BattleGame::ActivatedEnemies()[0]->IsActive(); });
    game.Run(2); // until the camera shows the heroes and the boss
    // Taken before the kill, because afterwards the boss may no longer be in the list of activated
    // enemies.
    const engine::SceneObject& boss = BattleGame::ActivatedEnemies()[0]->Object();
    BattleGame::Kill();
    game.Run(2);
    const auto& eye = *The<engine::World>().First<LookatPoint>();
    EXPECT_LT(Distance(eye.Object().Position(), boss.Position()), 0.1f); // the player sees the boss die
    // Five seconds after the death, the camera must be back within 1 unit of the leader.
    game.Run(3);
    EXPECT_LT(Distance(eye.Object().Position(), The<BattleManager>().GetMainRole()->Object().Position()), 1);
}

// Enemies that cannot be created must not be waited for; otherwise the battle would never end.
// Each failure still has to leave an error message.
TEST(Battle, FailedSpawnsDoNotBlockVictory)
{
    BattleGame game;
    // The waves contain an unknown monster and a monster of an unknown class. For the last wave, no monsters are
    // listed.
    Edit(GetDRMonsterBase(1102).ClassName) = "NoSuchZombie";
    // Four waves of 3, 2, 2 and 2 monsters, but only three monster lists. The first wave is sound,
    // the second names the unknown 9999, the third has 1102 with its broken class, and the fourth
    // has no list.
    game.SetBattleRow(
        1, "[3,0,0,0,0,0,0][2,0,1,0,1,0,0][2,0,1,0,1,0,0][2,0,1,0,0,0,0]\t[1101,100]*[9999,100]*[1102,100]\t"
           "[3101,100]*[3101,100]*[3101,100]*[3101,100]\t0\t\t");
    game.Fight(1011);
    game.KillAll(60);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
    // Only the three monsters of the first wave ever existed, so the six failed ones must not be
    // counted as kills.
    EXPECT_EQ(BattleGame::Battle().BattleEnemyManager().KillNumber(), 3);
    for (const char* what : {"9999", "1102", "NoSuchZombie", "has no library"})
        EXPECT_TRUE(game.TakeError(what)) << what;
    game.ToLobby();
}

// Walks through a stage with dialogue on both sides of the fight. While a dialogue is open, clock
// and battle sounds must stop, and both must return when it closes.
TEST(Battle, DialoguesBeforeAndAfterFight)
{
    BattleGame game;
    game.SetBattleRow(2, OneWave);
    const auto isTalking = [] { return The<engine::Forms>().Find(UIFormId::PlotForm) != nullptr; };
    // Set by hand because the test uses Enter here and taps through the dialogue itself.
    The<game::Test::TestComponent>().RoleStopFire = The<game::Test::TestComponent>().IsRoleInvincible = true;
    game.Enter(1021);
    game.RunUntil(isTalking);
    game.Run(0.5f);
    EXPECT_TRUE(The<engine::Clock>().IsPaused());
    EXPECT_TRUE(IsMuted("Sound") && !IsMuted("UISound")); // otherwise loops such as Daisy's gun would go on
    const std::string first = game.At("PlotForm.left.speech.content.content").Text();
    game.Press("PlotForm.bg"); // completes the line or is ignored: one tap never skips two lines
    game.Run(1);
    int taps = 0;
    // Taps until the dialogue closes. The limit of 20 keeps a dialogue that never closes from
    // hanging the test.
    for (; isTalking() && taps < 20; ++taps) {
        game.Press("PlotForm.bg");
        game.Run(1);
    }
    EXPECT_TRUE(taps == 2 || taps == 3) << taps; // the dialogue has three lines
    EXPECT_FALSE(first.empty());
    EXPECT_FALSE(The<engine::Clock>().IsPaused() || IsMuted("Sound"));
    game.KillAll(30);
    game.RunUntil(isTalking);
    EXPECT_EQ(game.Results.size(), 1u); // the result is reported before the dialogue
    game.Run(1);
    for (taps = 0; isTalking() && taps < 20; ++taps) {
        game.Press("PlotForm.bg");
        game.Run(1);
    }
    game.RunUntil([&] { return !game.Results.empty(); });
    game.ToLobby();
    EXPECT_FALSE(The<engine::Clock>().IsPaused());
}

// Stands in for a real form and fails while it is being initialized, so that tests can see how the
// battle copes with a form that cannot open.
struct BrokenForm : engine::Form {
    void OnInit() override { throw std::runtime_error("a form in pieces"); }
};

// A dialogue without lines has nothing to tap, so opening it would leave the battle paused for
// good. The battle must start as if no dialogue were set.
TEST(Battle, EmptyDialogueDoesNotStopBattle)
{
    BattleGame game;
    int& group = Edit(GetDRChapterStage(1021)).StartPlotGroupID;
    const int usual = std::exchange(group, 999); // 999: a dialogue group without lines
    game.Fight(1021);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::PlotForm));
    EXPECT_FALSE(The<engine::Clock>().IsPaused());
    // Puts the shared table row back for the tests that follow.
    group = usual;
}

TEST(Battle, BrokenFormsDoNotBlockBattle)
{
    BattleGame game;
    game.SetBattleRow(2, OneWave);
    // Registers the broken form under the names of the dialogue and the finish page before the
    // battle starts, so both the beginning and the end of the battle meet the failure.
    for (const char* form : {"PlotForm", "FinishForm"}) The<engine::Forms>().Add<BrokenForm>(form);
    game.Fight(1021);
    EXPECT_FALSE(The<engine::Clock>().IsPaused());
    game.KillAll();
    game.ToLobby();
    // The result is reported once even though the page that should show it could not open.
    EXPECT_EQ(game.Results.size(), 1u);
    EXPECT_TRUE(game.TakeError("a form in pieces"));
}

// Enters a stage whose scene lacks some of the named starting points. The game must return to the
// lobby, tell the player which names are missing and report no result.
TEST(Battle, LobbyReportsBrokenScene)
{
    BattleGame game;
    game.Fight(1011);
    Fire(BackToMenu{});
    game.LeaveBattle();
    game.ToLobby();
    auto& scene = The<SceneConfigComponent>().GetChapterModeSceneConfig(101).baseInfo.commonInfo;
    // "PlayerBorn" can be found, so the message below names only the other two, in the order of
    // this list.
    scene.playerBornPosNameList = {"Nowhere", "PlayerBorn", "Neither"};
    game.Enter(1011);
    game.ToLobby();
    game.Run(0.3f);
    EXPECT_EQ(game.At("TipsForm.inexactEnunciation.content").Text(), "当前场景中找不到Nowhere, Neither!");
    EXPECT_TRUE(game.TakeError("Nowhere, Neither"));
    EXPECT_TRUE(game.Results.empty());
}

// The only hero of the team cannot be created, so the battle would start with nobody. The game
// must go back to the lobby with a message and without a result.
TEST(Battle, LobbyReportsMissingHeroes)
{
    BattleGame game;
    engine::Scope handlers;
    GetCurrentTeamRoleInfoList.SetHandler(
        handlers, [](int) { return std::vector{std::make_shared<VONewRoleInfo>(1001, 1, 1, 1, 1, 1)}; });
    IsRoleUnLock.SetHandler(handlers, [](int) { return true; }); // all heroes are owned, so that none is lent
    // Replaces the way in which hero 1001 is created by a function that throws.
    The<engine::EntityClasses>().Add({"Role1001", &Kinds::Role, []() -> std::unique_ptr<engine::Entity> {
                                          throw std::runtime_error("no hero today");
                                      }});
    game.Enter(1011);
    game.ToLobby();
    game.Run(0.3f);
    EXPECT_EQ(game.At("TipsForm.inexactEnunciation.content").Text(), engine::Text("text_battle_noheroes"));
    EXPECT_TRUE(game.Results.empty());
    EXPECT_TRUE(game.TakeError("no hero today"));
    handlers.End();
}

// Checks the searches that healing and succession rely on, with a team of one hero 1001 and three
// heroes 1007. `line` keeps the original order, so that later checks can name heroes by their
// first place.
TEST(Battle, TeamFindsHurtHeroesAndNextLeader)
{
    BattleGame game;
    engine::Scope handlers;
    GetCurrentTeamRoleInfoList.SetHandler(handlers, [](int) {
        std::vector<std::shared_ptr<VONewRoleInfo>> team;
        for (const int id : {1001, 1007, 1007, 1007})
            team.push_back(std::make_shared<VONewRoleInfo>(id, 1, 1, 1, 1, 1));
        return team;
    });
    game.Fight(1011);
    auto& team = BattleGame::Battle().BattleRoleGroup();
    const Roles line = team.GetAllAliveRoles();
    ASSERT_EQ(line.size(), 4u);
    EXPECT_EQ(team.GetMainRole(), line[0]);

    // Share of health that each hero loses, to test the search for hurt heroes.
    const float lost[] = {0.5f, 0.8f, 0.5f, 0};
    // The loss is rounded down to whole points: half of 101 would be 50.
    for (size_t i = 0; i < line.size(); ++i)
        line[i]->GetRoleData().ConsumeHP(std::floor(float(line[i]->MaxHp()) * lost[i]));
    // The result holds the most hurt hero first, who lost 80 percent, and then the healthiest, who
    // lost nothing.
    EXPECT_EQ(team.GetRolesByMaxMinHp(), (Roles{line[1], line[3]}));
    EXPECT_EQ(team.GetRolesByMinHp(2).front(), line[1]);
    // Asking for more heroes than there are returns the four that exist.
    EXPECT_EQ(team.GetRolesByMinHp(10).size(), 4u);
    const Vec3 healthy = line[3]->Object().Position();
    // The radius of 0.1 covers just the hero at that position. The unhurt one needs no cure, so
    // the answer is null; the same search around the most hurt hero finds him.
    EXPECT_EQ(team.GetCanCureRole(healthy, 0.1f), nullptr);
    EXPECT_EQ(team.GetCanCureRole(line[1]->Object().Position(), 0.1f), line[1]);

    // After the leader's death, the second of the three remaining heroes becomes the leader, not the first.
    line[0]->GetRoleData().EmtyHP();
    game.Run(0.2f);
    EXPECT_EQ(team.GetMainRole(), line[2]);
    // The list turns so that the new leader comes first and the order is kept: from 1, 2, 3 it
    // becomes 2, 3, 1.
    EXPECT_EQ(team.GetAllAliveRoles(), (Roles{line[2], line[3], line[1]}));
    EXPECT_EQ(team.GetDeadRoleCount(), 1);
    EXPECT_EQ(team.GetCanReviveRoleId(), 1001);
    handlers.End();
}

// Battles end in victory, defeat or giving up, or are left while they load. After each battle, the number of objects
// must be the same as after the previous battle.
TEST(Battle, FiftyBattlesLeaveNothingBehind)
{
    BattleGame game;
    game.SetBattleRow(1, OneWave);
    std::vector<int> previous;
    for (int round = 0; round < 50; ++round) {
        // Leaves while the battle is loading, each time a little later: after 0.2 seconds in round
        // 4 and 2.45 seconds in round 49. Different stages of loading are thus interrupted.
        if (round % 5 == 4) {
            game.Enter(1011);
            game.Run(float(round) / 20);
            Fire(BackToMenu{});
        } else {
            game.Fight(1011);
            if (round % 5 == 1) {
                The<BattleManager>().BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD);
            } else if (round % 5 == 2) {
                game.Press("BattleForm.btnPause");
                game.Press("PauseForm.window.botton_pause_GiveUp");
            } else if (round % 5 == 3) {
                // Restarts the battle and waits for both procedures in turn before leaving, so
                // that a restarted battle is cleaned up as well.
                Fire(Rechallenge{});
                game.RunTo<ProcedureChangeSceneMenuToBattle>();
                game.RunTo<ProcedureBattle>();
                Fire(BackToMenu{});
            } else {
                game.KillAll();
            }
        }
        game.LeaveBattle();
        ASSERT_TRUE(game.ToLobby());
        game.Run(1);
        // This form can still be open in the lobby after a battle. It would add to the counts
        // below, so the test waits until it has closed.
        game.RunUntil([] { return !The<engine::Forms>().Find(UIFormId::TaskCompleteTipForm); }, 30);
        const std::vector<int> now{engine::Events::HandlerCount(), The<engine::Timers>().Count(),
                                   The<engine::Routines>().Count(), The<engine::Entities>().Count()};
        // The first six rounds are not compared, as objects that are created once and then kept
        // may still be added there. By then each of the five endings has occurred; round 6 is the
        // first to be compared, with round 5.
        if (round > 5) { EXPECT_EQ(now, previous) << "after battle " << round; }
        previous = now;
    }
}

}
