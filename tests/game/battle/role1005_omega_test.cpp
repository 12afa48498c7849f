/*
 * Checks how hero 1005 lifts enemies with his attack, carries and drops them with skill 10054, and
 * pushes them away with his big skill. The tests set up rows of targets and count those that are
 * in the air, invincible, hurt or dead. Several of them also take the hero away or clear the
 * battle in the middle of a hold, because enemies must come down again however it ends.
 */
#include "game/battle/actors/role1005_omega.h"

#include "game/battle/control/battle_events.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/skills/hero/gravity.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {
struct Omega : BaseTest, HeroField {};
}

TEST_F(Omega, HoldsThreeEnemiesInTheAir)
{
    RoleBase& hero = Hero(1005, {});
    std::vector<Enemy*> enemies;
    // The five targets stand at x = -2, -1, 0, 1 and 2, two more than he may hold.
    for (int i = 0; i < 5; ++i) enemies.push_back(&Target({float(i) - 2, 0, 4}));
    const auto count = [&enemies](auto is) { return std::count_if(enemies.begin(), enemies.end(), is); };
    Wait(4);
    // The flag alone is not enough: the enemy must also have left the ground. An exact count
    // catches a fourth lifted enemy as well as a missing one.
    EXPECT_EQ(count([](const Enemy* enemy) { return enemy->IsInAir() && enemy->Object().Position().Y > 0.5f; }), 3);
    EXPECT_EQ(count([](const Enemy* enemy) { return enemy->CurHp() < enemy->MaxHp(); }), 3);
    // Nobody is left to end the hold in the usual way, so hiding the hero has to release the
    // enemies.
    The<engine::Entities>().Hide(hero);
    Wait(3);
    EXPECT_EQ(count([](const Enemy* enemy) { return enemy->IsInAir() || enemy->Object().Position().Y > 0.1f; }), 0);
}

TEST_F(Omega, PushesEnemiesAwayAndDropsSome)
{
    RoleBase& hero = Hero(1005, {}, 30);
    for (int i = 0; i < 3; ++i) Target({float(i) - 1, 0, 3}); // enemies that Omega lifts into the air
    const Enemy& enemy = Target({0, 0, 5});
    hero.Skills().ClearBigSkillCD();
    Step(2);
    EXPECT_TRUE(hero.IsUsingSkill());
    Wait(2.5f);
    EXPECT_FALSE(hero.IsUsingSkill());
    // With an attack value of 100, the enemy must have lost more than 500 HP.
    EXPECT_LT(enemy.CurHp(), enemy.MaxHp() - 5 * hero.GetRoleData().Attack());

    The<engine::Entities>().Hide(hero);
    // The second part takes place 20 units further back, so the targets left from the first part,
    // at z = 3 and 5, are at least 23 away from the new hero.
    RoleBase& again = Hero(1005, {0, 0, -20}, 30);
    // Enemies may have died in the first part, so only the increase from here on counts.
    const size_t deaths = Deaths.size();
    for (int i = 0; i < 3; ++i) Target({float(i) - 1, 0, -17});
    for (int i = 0; i < 3; ++i) Target({float(i) - 1, 0, -15});
    const Enemy& below = Target({0, 0, -14});
    Wait(2);
    again.Skills().SetNextValidDisposeSkill(10054);
    for (int i = 0; i < 60 * 3 && !again.IsUsingSkill(); ++i) Step();
    EXPECT_TRUE(again.IsUsingSkill());
    Wait(4.5f);
    EXPECT_FALSE(again.IsUsingSkill());
    EXPECT_GE(Deaths.size(), deaths + 1);
    EXPECT_LT(below.CurHp(), below.MaxHp());
}

TEST_F(Omega, HoldsEachEliteOnce)
{
    Hero(1005, {}, 30);
    Enemy& elite = Show(3101, {0, 0, 5});
    SetHealth(elite);
    elite.EnableBTree(false);
    // The cast to a reference throws std::bad_cast if enemy 3101 is no SkillEnemy, so a wrong type
    // cannot go unnoticed.
    dynamic_cast<SkillEnemy&>(elite).IsShow = true;
    The<BattleManager>().BattleEnemyManager().ActivationEnemyAll();
    const auto holds = [] {
        const auto all = The<engine::Entities>().InGroup("Bullet");
        return std::count_if(all.begin(), all.end(),
                             [](engine::Entity* entity) { return dynamic_cast<AirAtkEntity*>(entity) != nullptr; });
    };
    for (int i = 0; i < 3; ++i) {
        Wait(2);
        // In the second and third round this count follows a spell of inactivity: a lost hold
        // would give 0, a doubled one 2.
        EXPECT_EQ(holds(), 1);
        // The named object lives through the wait below and is destroyed at the end of the round,
        // before the next count.
        const StatusHold asleep = elite.Hold(StatusEffect::Inactive); // Omega keeps holding an inactive enemy
        Wait(1.3f);
    }
}

TEST_F(Omega, DroppedEnemiesDieDespiteArmour)
{
    RoleBase& hero = Hero(1005, {}, 30);
    std::vector<engine::Ref<Enemy>> enemies; // Omega holds three with his attack and carries three with his skill
    for (int i = 0; i < 6; ++i) {
        // x runs from -3 to 2 while z alternates between 3 and 4, which gives two staggered rows.
        enemies.emplace_back(&Target({float(i) - 3, 0, 3.f + float(i % 2)}));
        enemies.back()->SetDefenseDurability(1000);
    }
    const auto carried = [&] {
        // Carried enemies are recognised by being invincible. The Ref is tested first because it
        // can be empty once an enemy is gone.
        return std::count_if(enemies.begin(), enemies.end(),
                             [](const auto& item) { return item && item->IsInvincible(); });
    };
    Wait(2);
    hero.Skills().SetNextValidDisposeSkill(10054);
    for (int i = 0; i < 60 * 4 && carried() < 3; ++i) Step();
    // Without this check the next loop would end at once if nobody had been carried.
    ASSERT_EQ(carried(), 3);
    for (int i = 0; i < 60 * 6 && carried() > 0; ++i) Step();
    Step(2);
    // An empty Ref counts as a dead enemy. Exactly three must die, so the three who were not
    // carried have to survive.
    EXPECT_EQ(
        std::count_if(enemies.begin(), enemies.end(), [](const auto& item) { return !item || item->IsDeaded(); }), 3);
}

TEST_F(Omega, SecondRingHitsEnemiesThrownByFirst)
{
    RoleBase& hero = Hero(1005, {}, 30);
    std::vector<const Enemy*> enemies;
    // The distances reach from right behind him to 5.9, so the first ring meets the enemies at
    // different moments and throws them to different places. Each must still lose more than five
    // times his attack value.
    for (const float away : {1.f, 2.f, 3.f, 4.f, 5.f, 5.5f, 5.9f}) enemies.push_back(&Target({0, 0, -away}));
    hero.Skills().ClearBigSkillCD();
    Wait(1.5f);
    for (const Enemy* enemy : enemies)
        EXPECT_LT(enemy->CurHp(), enemy->MaxHp() - 5 * hero.GetRoleData().Attack())
            << "now at " << enemy->Object().Position().Z;
}

TEST_F(Omega, ClearingBattleReleasesCarriedEnemies)
{
    RoleBase& hero = Hero(1005, {}, 30);
    std::vector<Enemy*> enemies;
    for (int i = 0; i < 6; ++i) enemies.push_back(&Target({float(i) - 3, 0, 3.f + float(i % 2)}));
    const auto high = [&enemies] {
        return std::count_if(enemies.begin(), enemies.end(), [](const Enemy* enemy) {
            // Height is tested too, so that an enemy who is invincible but still low does not
            // count as carried.
            return enemy->IsInvincible() && enemy->Object().Position().Y > 2;
        });
    };
    Wait(2);
    hero.Skills().SetNextValidDisposeSkill(10054);
    for (int i = 0; i < 60 * 4 && high() < 3; ++i) Step();
    EXPECT_EQ(high(), 3);
    // The hero stays in the battle here, so the event alone must end his skill and let the enemies
    // go.
    engine::Fire(ClearBattleEvent{});
    // Two steps leave no time for a slow descent: the enemies must be released almost at once.
    Step(2);
    EXPECT_FALSE(hero.IsUsingSkill());
    for (const Enemy* enemy : enemies) EXPECT_FALSE(enemy->IsInvincible() || enemy->Object().Position().Y > 2);
}
