#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/shown_events.h"
#include "tests/game/battle/enemies/enemy_arena.h"

using namespace enemy_arena;
using engine::Ref;
using engine::Vec3;

namespace {

using EnemiesTest = EnemyArena;

TEST_F(EnemiesTest, AZombieRisesRunsAndStrikes)
{
    Straw& hero = Hero({0, 0, 0});
    Enemy& zombie = Show(1101, {0, 0, 12});
    Step(2);
    EXPECT_EQ(zombie.Body().Current(), "ZB001_Show_3");
    EXPECT_FALSE(zombie.IsActive());
    zombie.ApplyDamage(Blow(1000)); // asleep, so nothing happens
    Wait(1.2f);
    EXPECT_TRUE(zombie.IsActive());
    EXPECT_TRUE(zombie.Body().Current().starts_with("ZB001_Run_")) << zombie.Body().Current();
    Wait(1);
    EXPECT_NEAR(Length(zombie.Agent().Velocity()), 3, 0.3f);
    Wait(3);
    EXPECT_TRUE(zombie.Body().Current().starts_with("ZB001_Atk_")) << zombie.Body().Current();
    hero.Hits.clear();
    Wait(16);
    EXPECT_NEAR(float(hero.Hits.size()), 10, 1); // one each 1.6 s
    for (const int damage : hero.Hits) EXPECT_EQ(damage, 60);
    hero.Object().SetPosition({10, 0, 0}); // away: it follows
    Wait(2);
    EXPECT_LT(Distance(zombie.Object().Position(), hero.Object().Position()), 9);
}

// Every death is told once and leaves no body, whatever brought it.
TEST_F(EnemiesTest, ManyWaysToDie)
{
    Hero({0, 0, 0});
    using Way = void (*)(Enemy&);
    const Way ways[] = {
        [](Enemy& e) { e.ApplyDamage(Blow(999)); },
        [](Enemy& e) { e.ApplyDamage(Blow(999, DamageType::BOOM)); },
        [](Enemy& e) { e.ApplyDamage(Blow(999, DamageType::PUSH)); },
        [](Enemy& e) { e.ApplyDamage(Blow(999, DamageType::MACHINEGUN)); },
        [](Enemy& e) { e.ApplyDamage(Blow(999, DamageType::MACHINEGUNBIG)); },
        [](Enemy& e) { e.ApplyDamage(Blow(999, DamageType::REAL)); },
        [](Enemy& e) { // thrown up, killed when it lands on the table
            const Hit hit = Blow(999, DamageType::FLOATING);
            hit->DelayedDamage = 0.3f;
            e.ApplyDamage(hit);
        },
        [](Enemy& e) { // in the ice: it bursts when that ends
            e.AddBuff(nullptr, 2);
            e.ApplyDamage(Blow(999));
            e.ApplyDamage(Blow(999));
        },
        [](Enemy& e) { // poisoned
            e.ConsumeHP(e.CurHp() - 1);
            e.AddBuff(nullptr, 6);
        },
        [](Enemy& e) { e.EnemyDie(); },
        [](Enemy& e) { e.HideSelf(); }, // taken away alive
        [](Enemy& e) {                  // killed twice in a step
            e.ApplyDamage(Blow(999));
            e.ApplyDamage(Blow(999, DamageType::BOOM));
        },
    };
    const int each = 8, count = int(std::size(ways)) * each;
    std::vector<Ref<Enemy>> all;
    for (int i = 0; i < count; ++i)
        all.push_back(&Show(1101, {float(i % 10) * 2 - 9, 0, float(i / 10) * 2 + 5},
                            i % 2 ? EnemyBronType::CLIMBOUT : EnemyBronType::STANDOUT));
    Wait(2);
    for (int i = 0; i < count; ++i) {
        ASSERT_TRUE(all[size_t(i)]);
        ways[size_t(i) % std::size(ways)](*all[size_t(i)]);
    }
    Wait(9);
    EXPECT_EQ(int(Deaths.size()), count);
    EXPECT_TRUE(The<engine::Entities>().InGroup("Enemy").empty());

    // Clearing tells nobody, and what comes again begins anew.
    Enemy& again = Show(1101, {0, 0, 20});
    EXPECT_FALSE(again.IsDeaded());
    EXPECT_EQ(again.CurHp(), 200);
    Wait(1);
    again.HideSelf(true);
    Wait(0.1f);
    EXPECT_EQ(int(Deaths.size()), count);
}

TEST_F(EnemiesTest, IceAndStunsHoldAsLongAsTheLastOfThem)
{
    Hero({0, 0, 0});
    Enemy& zombie = Show(1101, {0, 0, 30});
    Wait(2);
    const auto walked = [&] {
        const Vec3 before = zombie.Object().Position();
        Wait(0.5f);
        return Distance(before, zombie.Object().Position());
    };
    EXPECT_GT(walked(), 1);
    zombie.AddBuff(nullptr, 2); // 2 s of ice
    engine::Ref<TargetableObject> target = &zombie;
    HeldState stop = zombie.Hold(Held::TimeStopped);
    EXPECT_LT(walked(), 0.01f);
    EXPECT_TRUE(zombie.Body().IsPaused());
    Wait(2);
    EXPECT_LT(walked(), 0.01f); // the ice has gone, time still stands
    stop.End();
    Wait(0.3f);
    EXPECT_GT(walked(), 1);
    EXPECT_FALSE(zombie.Body().IsPaused());
}

TEST_F(EnemiesTest, PipsTakeTenHitsOrOneBlast)
{
    Hero({0, 0, 0});
    Enemy& zombie = Show(1101, {0, 0, 30});
    Wait(2);
    zombie.SetDefenseDurability(2);
    const int hp = zombie.CurHp();
    for (int i = 0; i < 10; ++i) zombie.ApplyDamage(Blow(20));
    EXPECT_EQ(zombie.DefenseDurability, 1);
    zombie.ApplyDamage(Blow(20, DamageType::BOOM));
    EXPECT_EQ(zombie.DefenseDurability, 0);
    EXPECT_EQ(zombie.CurHp(), hp);
    zombie.ApplyDamage(Blow(20, DamageType::REAL));
    EXPECT_EQ(zombie.CurHp(), hp - 20);
}

// The Ram appears with its banner, runs, strikes and blasts the ground around it one second after its warning.
TEST_F(EnemiesTest, TheEliteWarnsThenBlasts)
{
    std::vector<UIShowBossWarningFormEventArgs> banners;
    std::vector<FlyTextEventArgs> numbers;
    Listening.On<UIShowBossWarningFormEventArgs>([&](const auto& e) { banners.push_back(e); });
    Listening.On<FlyTextEventArgs>([&](const auto& e) { numbers.push_back(e); });
    Straw& hero = Hero({0, 0, 0});
    Enemy& ram = Show(3101, {0, 0, 9});
    Wait(2.4f);
    EXPECT_TRUE(ram.IsActive());
    ASSERT_EQ(banners.size(), 1u);
    EXPECT_EQ(banners[0].MonsterId, 3101);
    ram.AddBuff(nullptr, 2);
    EXPECT_FALSE(ram.IsHaveBuff(BuffType::FROZEN));

    float waited = 0;
    for (; ram.Body().Current() != "Skill_1" && waited < 9; waited += 0.1f) Wait(0.1f);
    EXPECT_EQ(ram.Body().Current(), "Skill_1");
    EXPECT_FALSE(The<engine::Entities>().InGroup("Skill").empty()); // the warning
    hero.Hits.clear();
    Wait(0.8f);
    EXPECT_TRUE(hero.Hits.empty());
    Wait(0.3f);
    ASSERT_EQ(hero.Hits.size(), 1u);
    EXPECT_EQ(hero.Hits[0], 165); // 150 % of 110
    EXPECT_TRUE(The<engine::Entities>().InGroup("Skill").empty());
    Wait(4);
    EXPECT_GE(hero.Hits.size(), 2u); // ordinary blows until the skill is ready again
    EXPECT_EQ(hero.Hits[1], 110);

    ram.ApplyDamage(Blow(100, DamageType::NORMAL, &hero));
    Step(2);
    ASSERT_EQ(numbers.size(), 1u);
    EXPECT_NEAR(numbers[0].Number, -88, 3); // defence 14
    ram.ApplyDamage(Blow(99999, DamageType::BOOM));
    Wait(6);
    EXPECT_EQ(Deaths.size(), 1u);
    EXPECT_TRUE(The<engine::Entities>().InGroup("Enemy").empty());
}

TEST_F(EnemiesTest, TheBossWaitsForItsShowAndChopsTwice)
{
    Ref<SkillEnemy> asked;
    Listening.On<BattleBossShowRequestEventArgs>([&](const auto& e) { asked = e.boss; });
    Straw& hero = Hero({0, 0, 0});
    Enemy& doctor = Show(4101, {0, 0, 3});
    Wait(2);
    ASSERT_TRUE(asked);
    EXPECT_FALSE(doctor.IsActive());
    doctor.ShowRenderer(true);
    doctor.EnemyToBeBorn(); // a second time: nothing restarts
    engine::Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::ENTER});
    for (float waited = 0; doctor.Body().Current() != "Skill_1" && waited < 9; waited += 0.1f) Wait(0.1f);
    EXPECT_EQ(doctor.Body().Current(), "Skill_1");
    hero.Hits.clear();
    Wait(2);
    ASSERT_GE(hero.Hits.size(), 2u);
    EXPECT_EQ(hero.Hits[0], 72); // 80 % of 90, twice
    EXPECT_EQ(hero.Hits[1], 72);
}

}
