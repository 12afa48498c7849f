#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/world/world.h"
#include "game/battle/combat/damage_control.h"
#include "game/battle/control/mini_gun_phases.h"
#include "game/battle/population/battle_role_compose_manager.h"
#include "game/battle/population/item_effects.h"
#include "game/battle/population/role_events.h"
#include "game/battle/queries.h"
#include "game/core/enums/buffs.h"
#include "game/core/form_ids.h"
#include "game/core/loading_page.h"
#include "game/meta/heroes/new_role_manager.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;

namespace {

struct MiniGunGame : BattleGame {
    static constexpr int StageId = 300001;
    using EventType = engine::InputEvent::Type;

    void Touch(EventType what, Vec2 position = {360, 120})
    {
        The<engine::Input>().Feed({.Kind = what, .Position = position});
        Run(1 / 60.f);
    }
    void FightAsTwo() // begins a fight with one hero at the gun and one beside it
    {
        auto& heroes = The<NewRoleManager>();
        heroes.RewardRoleUnlock(1007, "");
        for (const int hero : {1001, 1007}) heroes.AddToTeam(hero, 0);
        Fight(StageId);
    }
    static game::MiniGun& Gun() { return dynamic_cast<game::MiniGun&>(*SceneMiniGun()); }
    static int Shots() { return int(The<engine::Entities>().InGroup("Bullet").size()); }
};

TEST(Rampart, GunWarmsUpFiresAndSlowsDown)
{
    MiniGunGame game;
    game.Fight(game.StageId);
    EXPECT_FALSE(The<BattleManager>().GetMainRole()); // the player steers no hero
    game.Touch(MiniGunGame::EventType::TouchDown);
    game.Touch(MiniGunGame::EventType::TouchMove, {700, 120});
    game.Run(0.3f);
    EXPECT_EQ(game.Shots(), 0);
    EXPECT_GT(game.Gun().CurRotateMuzzlePartSpeed, 0);
    game.Run(1);
    EXPECT_GT(game.Shots(), 0);
    const Vec3 ahead = game.Gun().Object().Find("FirePointTrans")->Forward();
    EXPECT_GT(ahead.X, 0.5f); // the gun turns to the right, like the finger
    EXPECT_NEAR(ahead.Y, 0, 0.05f);
    game.Touch(MiniGunGame::EventType::TouchUp, {700, 120});
    game.Run(1.2f);
    EXPECT_EQ(game.Shots(), 0);
    EXPECT_LE(game.Gun().CurRotateMuzzlePartSpeed, 0);
}

TEST(Rampart, GunPointsAtFinger)
{
    MiniGunGame game;
    game.Fight(game.StageId);
    const engine::SceneObject& muzzle = *game.Gun().Object().Find("FirePointTrans");
    game.Touch(MiniGunGame::EventType::TouchDown);
    for (const Vec3 target : {Vec3{-9.6f, 0.8f, 19.6f}, {0, 0.8f, 27}, {4, 0.8f, 8}, {7, 0.8f, 13}, {8, 0.8f, 24}}) {
        const Vec3 seen = engine::Camera::Main()->ToScreen(target);
        game.Touch(MiniGunGame::EventType::TouchMove, {seen.X, seen.Y});
        game.Run(1.5f);
        const float wanted = engine::Yaw(target - game.Gun().Object().Position());
        EXPECT_NEAR(engine::Yaw(muzzle.Forward()), wanted, 4) << target.X << ", " << target.Z;
    }
}

TEST(Rampart, GunFiresIfHeldDuringCountDown)
{
    MiniGunGame game;
    game.Enter(game.StageId);
    game.RunUntil([] {
        CloseInstructions();
        return The<engine::Forms>().Find(UIFormId::BattleReadyForm) != nullptr;
    });
    game.Run(0.5f);
    game.Touch(MiniGunGame::EventType::TouchDown);
    game.Run(1);
    game.WaitForFight();
    EXPECT_EQ(game.Shots(), 0);
    game.Run(1.5f);
    EXPECT_GT(game.Shots(), 0);
}

// The loading page takes the touch. When the page closes, the finger must steer without a new touch.
TEST(Rampart, GunFiresIfHeldSinceLoadingPage)
{
    MiniGunGame game;
    game.Fight(game.StageId); // the second fight begins without the card that explains the gun
    The<BattleManager>().BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD);
    Fire(Rechallenge{});
    game.RunTo<ProcedureChangeSceneMenuToBattle>();
    game.RunTo<ProcedureBattle>();
    ASSERT_TRUE(The<LoadingPageComponent>().IsShown());
    game.Touch(MiniGunGame::EventType::TouchDown);
    game.WaitForFight();
    game.Run(1.5f);
    EXPECT_GT(game.Shots(), 0);
}

// The hero who operates the gun can also join as a recruit. He must stay where he landed, also while the player
// touches the stick.
TEST(Rampart, RecruitStaysWhereHeLanded)
{
    MiniGunGame game;
    game.FightAsTwo();
    const Vec3 position{-3.7f, 0, 1.9f};
    Fire(BattleRoleComposeRequestEventArgs{.RoleId = 1001, .BornPos = position});
    game.Run(1);
    game.Touch(MiniGunGame::EventType::TouchDown);
    game.Touch(MiniGunGame::EventType::TouchMove, {700, 120});
    game.Run(3);
    const auto heroes = game.Battle().BattleRoleGroup().GetAllAliveRoles();
    ASSERT_EQ(heroes.size(), 2u);
    EXPECT_LT(Distance(heroes.back()->Object().Position(), position), 0.3f);
}

// No hero leads beside the gun: each stands at his own position, without the leader's ring, and equal heroes merge.
TEST(Rampart, RecruitsJoinWithoutLeader)
{
    MiniGunGame game;
    game.FightAsTwo();
    const auto& team = game.Battle().BattleRoleGroup();
    const auto land = [&](int hero) { // beside Julia, who touches the recruit
        Fire(BattleRoleComposeEntityCreateRequestEventArgs{
            hero, 0, team.GetRoleById(1007)->Object().Position() + Vec3{-1.3f, 0, -0.5f}});
        game.Run(1);
    };
    for (const int hero : {1001, 1001}) land(hero); // Daric operates the gun, and is not in the team
    const auto heroes = team.GetAllAliveRoles();
    ASSERT_EQ(heroes.size(), 2u);
    EXPECT_EQ(team.GetRoleById(1001)->GetRoleData().RoleAttrStrengthLevel, 1);
    EXPECT_GT(Distance(heroes[0]->Object().Position(), heroes[1]->Object().Position()), 1);
    for (const RoleBase* hero : heroes) {
        EXPECT_FALSE(hero->IsMainRole);
        EXPECT_FALSE(hero->Object().Find("RoleSelection")->IsActive());
    }
}

TEST(Rampart, WinnersStopFighting)
{
    MiniGunGame game;
    game.FightAsTwo();
    game.Battle().BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
    game.Run(2);
    const RoleBase& hero = *game.Battle().BattleRoleGroup().GetRoleById(1007);
    EXPECT_FALSE(hero.IsActive());
    EXPECT_FALSE(hero.IsAttacking());
    EXPECT_EQ(game.Battle().BattleRoleGroup().GetAllAliveRoles().size(), 2u); // the gunner joins him
}

TEST(Rampart, FrostAndBombsWorkBesideGun)
{
    for (const std::string_view item : {"BattleItemFrost", "BattleItemSuperBoom"}) {
        SCOPED_TRACE(item);
        MiniGunGame game;
        game.FightAsTwo();
        game.Run(6);
        const size_t enemies = game.ActivatedEnemies().size();
        ItemEffect::Find(item)->Use(0);
        game.Run(4);
        EXPECT_LT(game.ActivatedEnemies().size(), enemies);
    }
}

// The guide explains the gun to players who do not use it, but not after the gun was destroyed.
TEST(Rampart, GuideEndsWithGun)
{
    MiniGunGame game;
    game.FightAsTwo();
    const auto isShown = [] {
        return The<engine::Forms>().Find(UIFormId::BattleMiniGunForm)->RootWidget()->PageIndex() == 1;
    };
    game.Run(4);
    EXPECT_FALSE(isShown());
    game.Run(2);
    EXPECT_TRUE(isShown());
    game.Touch(MiniGunGame::EventType::TouchDown);
    game.Run(0.1f);
    EXPECT_FALSE(isShown());
    game.Touch(MiniGunGame::EventType::TouchUp);
    The<::game::Test::TestComponent>().IsRoleInvincible = false;
    const Hit end = MakeHit();
    end->Damage = 10000000;
    end->DamageType = DamageType::REAL;
    game.Gun().ApplyDamage(end);
    game.Run(6);
    EXPECT_FALSE(isShown());
}

// The battle must end when the gun and all heroes are lost. Otherwise, enemies that do not attack the barricade could
// keep it going for ever, because nothing could kill them.
TEST(Rampart, IsLostWithoutGunAndHeroes)
{
    MiniGunGame game;
    game.FightAsTwo();
    The<::game::Test::TestComponent>().IsRoleInvincible = false;
    const Hit end = MakeHit();
    end->Damage = 10000000;
    end->DamageType = DamageType::REAL;
    game.Gun().ApplyDamage(end);
    game.Run(0.2f);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::NONE);
    for (RoleBase* hero : game.Battle().BattleRoleGroup().GetAllAliveRoles()) hero->ReduceHP(end);
    game.Run(0.2f);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_FAILURE);
}

// The player must see all zombies that attack the barricade. A taunt must not lead them through it or around it.
TEST(Rampart, ZombiesStayVisibleInFrontOfBarricade)
{
    MiniGunGame game;
    game.FightAsTwo();
    auto& barricade = *The<engine::World>().First<DamageControl>();
    barricade.SetHp(1e6f);
    const float end = barricade.Object().Position().Z;
    game.Run(40);
    const Enemies enemies = game.ActivatedEnemies();
    ASSERT_GT(enemies.size(), 10u);
    for (const Enemy* enemy : enemies) {
        const Vec3 position = enemy->Object().Position();
        if (position.Z > end + 4) continue; // still on the way
        const float x = engine::Camera::Main()->ToScreen(position).X;
        EXPECT_TRUE(x > 40 && x < 680) << position.X << ", " << position.Z;
    }
    for (Enemy* enemy : enemies) enemy->RidiculeEnemy(&game.Battle().BattleRoleGroup().GetRoleById(1007)->Object());
    game.Run(6);
    for (const Enemy* enemy : enemies) {
        const Vec3 position = enemy->Object().Position();
        EXPECT_GT(position.Z, end);
        EXPECT_LT(std::abs(position.X), 12);
    }
}

// The page after the battle pauses the game, so that the signs above taunted zombies would stay for ever.
TEST(Rampart, TauntEndsWithBattle)
{
    MiniGunGame game;
    The<NewRoleManager>().RewardRoleUnlock(1008, "");
    for (const int hero : {1001, 1008}) The<NewRoleManager>().AddToTeam(hero, 0);
    game.Fight(game.StageId, false);
    The<engine::World>().First<DamageControl>()->SetHp(1e6f);
    const auto isTaunting = [&] {
        const Enemies enemies = game.ActivatedEnemies();
        return std::any_of(enemies.begin(), enemies.end(),
                           [](const Enemy* enemy) { return enemy->IsHaveBuff(BuffType::TAUNT); });
    };
    ASSERT_TRUE(game.RunUntil(isTaunting, 60));
    The<engine::World>().First<DamageControl>()->BeInjure(1e7f);
    ASSERT_TRUE(game.RunUntil([&] { return game.FinishForms > 0; }, 20));
    EXPECT_FALSE(isTaunting());
}

TEST(Rampart, IsWonByKillsAndLostWithBarricade)
{
    MiniGunGame game;
    for (const auto expected : {BattleFinishResultEnum::MISSION_FAILURE, BattleFinishResultEnum::MISSION_SUCESS}) {
        game.Fight(game.StageId);
        if (expected == BattleFinishResultEnum::MISSION_SUCESS)
            game.KillAll();
        else
            The<engine::World>().First<DamageControl>()->BeInjure(1000000);
        game.Run(0.1f);
        EXPECT_EQ(game.Result(), expected);
        game.ToLobby();
        ASSERT_FALSE(game.Results.empty());
        EXPECT_EQ(game.Results.back().ResultEnum, expected);
    }
}

}
