#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "engine/draw/camera.h"
#include "engine/draw/material.h"
#include "engine/motion/timeline.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/control/battle_skill_stop_time_manager.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/population/role_events.h"
#include "game/core/enums/battles.h"
#include "game/core/input_manager.h"
#include "game/data/rows/fighters.h"
#include "game/scene/clips.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/data/put_rows.h"

using namespace battles;
using engine::Clock;

namespace {
engine::SceneObject* FindCutscene() { return The<engine::World>().Find("TimeLine/BossEnter"); }
bool SeesHeroes() { return engine::Camera::Main()->Layers() & engine::Layers("Player"); }
}

// The fight waits for the cutscene and then continues at the game speed that the player chose, however the cutscene
// ends.
TEST(BossFilm, FightStartsAfterCutscene)
{
    enum class How { ByItself, Stopped, Left };
    for (const How how : {How::ByItself, How::Stopped, How::Left}) {
        BattleGame game;
        game.SetBattleRow(5, BossWave);
        game.Fight(1051);
        The<Clock>().SetSpeed(2);
        game.KillUntil([] { return FindCutscene() != nullptr; });
        EXPECT_FALSE(The<InputManager>().IsEnableInput());
        game.Run(0.1f);
        EXPECT_FALSE(SeesHeroes());                             // heroes are hidden in the cutscene
        EXPECT_EQ(BattleGame::Kill(), 0);                       // the boss cannot be hurt yet
        game.RunUntil([] { return The<Clock>().Speed() < 2; }); // slow motion begins: the speed was 2 before
        if (how == How::Left) {
            Fire(BackToMenu{});
            game.RunTo<ProcedureMenu>();
            EXPECT_EQ(The<Clock>().Speed(), 1); // the cutscene's speed is reset
            continue;
        }
        if (how == How::Stopped) FindCutscene()->Get<TimeLineClipPlay>()->Stop();
        game.RunUntil([] { return FindCutscene() == nullptr; });
        game.Run(0.1f);
        EXPECT_TRUE(SeesHeroes());
        EXPECT_EQ(The<Clock>().Speed(), 2);
        EXPECT_TRUE(The<InputManager>().IsEnableInput());
        game.KillAll();
        EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
    }
}

// The cutscene chooses the boss's figure by the name of its model, not by the boss's id.
TEST(BossFilm, ShowsModelOfBoss)
{
    BattleGame game;
    game.SetBattleRow(5, BossWave);
    game.Fight(1051);
    game.KillUntil([] { return FindCutscene() != nullptr; });
    auto* skins = FindCutscene()->FindInChildren<ArtsTimelineBossSkinController>(engine::Inactive::Include);
    ASSERT_TRUE(skins);
    Edit(*engine::Rows<DRMonsterBase>().Find(4116)).AssetName = "Captain";
    skins->SetBossEnemyId(4116);
    EXPECT_TRUE(skins->Object().Find("Captain")->IsActive());
    EXPECT_FALSE(skins->Object().Find("Bride")->IsActive());
}

TEST(BossFilm, IsNotGreyAfterTimeStop)
{
    BattleGame game;
    game.SetBattleRow(5, BossWave);
    game.Fight(1051);
    game.RunUntil([] {
        return BattleGame::ActivatedEnemies().size() == 2 && BattleGame::ActivatedEnemies().back()->IsActive();
    });
    constexpr int StopTime = 10603;
    ASSERT_TRUE(BattleGame::Battle().TimeStop().StopEnemyTime(The<BattleManager>().GetMainRole(), 20, StopTime));
    game.Run(0.5f);
    EXPECT_GT(The<engine::Shaders>().Get("_Gray").Float(), 0);
    game.KillUntil([] { return FindCutscene() != nullptr; });
    EXPECT_EQ(The<engine::Shaders>().Get("_Gray").Float(), 0);
}

// The Saw Man sets himself on fire in a second cutscene. Mr. V would stop the time shortly before it and in it.
TEST(BossFilm, SecondFormIsNotStopped)
{
    BattleGame game;
    game.SetBattleRow(10, "[2,0,0,0,0,0,0]\t[1101,100]\t[3101,100]\t41010\t\t");
    game.Fight(1101);
    game.KillUntil([] { return FindCutscene() != nullptr; });
    game.RunUntil([] { return FindCutscene() == nullptr; });
    game.Run(1);
    constexpr int StopTime = 10603;
    const auto stop = [] {
        return BattleGame::Battle().TimeStop().StopEnemyTime(The<BattleManager>().GetMainRole(), 20, StopTime);
    };
    ASSERT_TRUE(stop());
    game.Run(0.5f);
    Fire(BattleBossShowRequestEventArgs{BossExhibitEnum::CHANGESTATE, {}});
    const auto findCutscene = [] { return The<engine::World>().Find("TimeLine/ChangeState"); };
    ASSERT_TRUE(game.RunUntil([&] { return findCutscene() != nullptr; }, 3));
    EXPECT_EQ(The<engine::Shaders>().Get("_Gray").Float(), 0);
    EXPECT_FALSE(stop());
    game.RunUntil([&] { return findCutscene() == nullptr; });
    game.Run(0.1f);
    EXPECT_TRUE(stop());
}

// The last hero dies together with the last enemy, while another one returns: the arena closes only after he has
// landed.
TEST(BossFilm, WaitsForRevivedHero)
{
    BattleGame game;
    game.SetBattleRow(5, BossWave);
    game.Fight(1051);
    const Roles team = game.Battle().BattleRoleGroup().GetAllAliveRoles();
    ASSERT_EQ(team.size(), 2u);
    game.RunUntil([] {
        return BattleGame::ActivatedEnemies().size() == 2 && BattleGame::ActivatedEnemies().back()->IsActive();
    });
    team[1]->GetRoleData().EmtyHP();
    game.Run(0.5f);
    Fire(BattleRoleReviveRequestEventArgs{.RevivePosition = team[0]->Object().Position()});
    game.Run(0.5f);
    team[0]->GetRoleData().EmtyHP();
    BattleGame::Kill();
    game.RunUntil([] { return FindCutscene() != nullptr; });
    EXPECT_EQ(game.Battle().BattleRoleGroup().GetAllAliveRoles().size(), 1u);
    game.RunUntil([] { return FindCutscene() == nullptr; });
    game.Run(0.2f);
    std::vector<Vec3> path;
    const Vec3 boss = BattleGame::ActivatedEnemies().at(0)->Object().Position();
    EXPECT_EQ(The<engine::Navigation>().FindPath(The<BattleManager>().TeamPosition(), boss, path),
              engine::PathKind::Complete);
}

// Heroes can die of fire or poison before and during the cutscene. The defeat then follows, and the player's input
// stays off.
TEST(BossFilm, EndsWhenAllHeroesDie)
{
    for (const float after : {0.f, 2.f}) { // 0: the heroes die before the cutscene; 2: 2 seconds after its start
        SCOPED_TRACE(after);
        BattleGame game;
        game.SetBattleRow(5, BossWave);
        game.Fight(1051);
        if (after == 0)
            game.KillUntil(BattleGame::IsBossCalled);
        else
            game.KillUntil([] { return FindCutscene() != nullptr; });
        game.Run(after);
        for (RoleBase* hero : game.Battle().BattleRoleGroup().GetAllAliveRoles()) hero->GetRoleData().EmtyHP();
        game.RunUntil([&] { return game.Battle().IsBattleFinish(); }, 3);
        bool hasCutscene = false;
        game.Run(0.1f);
        ASSERT_TRUE(game.RunUntil(
            [&] {
                hasCutscene |= FindCutscene() != nullptr;
                return game.FinishForms == 1;
            },
            20));
        EXPECT_FALSE(hasCutscene);
        game.Run(8);
        EXPECT_FALSE(The<InputManager>().IsEnableInput());
        EXPECT_EQ(game.Result(), BattleFinishResultEnum::ROLE_ALL_DEAD);
    }
}

// Ships and nets must leave no path out of the arena.
TEST(BossFilm, ArenaBetweenShipsIsClosed)
{
    BattleGame game;
    game.Fight(3051);
    auto& world = The<engine::World>();
    const auto isOpen = [&] {
        std::vector<engine::Vec3> path;
        return The<engine::Navigation>().FindPath(world.Find("IntoTheLane")->Position(),
                                                  world.Find("PlayerBornStern")->Position(),
                                                  path) == engine::PathKind::Complete;
    };
    EXPECT_TRUE(isOpen());
    game.Battle().Scene().CloseIntersection();
    game.Run(0.1f);
    EXPECT_FALSE(isOpen());
}
