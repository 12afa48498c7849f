#include "game/battle/enemies/special_kinds.h"
#include "game/battle/hud_events.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/enemies/enemy_field.h"

using namespace enemy_arena;
using engine::Ref;
using engine::Vec3;

namespace {

struct SpecialEnemiesTest : BaseTest, EnemyField {};

// Each special enemy hurts the hero, dies once from each kind of damage, and leaves no enemy behind.
TEST_F(SpecialEnemiesTest, SpecialEnemiesFightAndDieOnce)
{
    DummyHero& hero = Hero({0, 0, 0});
    int reported = 0;
    for (const DRMonsterBase* kind : engine::Rows<DRMonsterBase>().All()) {
        if (kind->MonsterType != EnemyType::SPECIAL) continue;
        SCOPED_TRACE(kind->ClassName);
        hero.Hits.clear();
        const Ref<Enemy> enemy = &Show(kind->Id, {0, 0, 7});
        for (int i = 0; i < 300 && hero.Hits.empty(); ++i) Wait(0.1f);
        EXPECT_FALSE(hero.Hits.empty());
        if (enemy) enemy->HideSelf(); // null: the enemy has blown itself up
        ++reported;
        for (const auto type : {DamageType::REAL, DamageType::BOOM, DamageType::PUSH}) {
            Enemy& next = Show(kind->Id, {3, 0, 3});
            Wait(1.3f);
            next.ApplyDamage(NewHit(99999, type));
            next.ApplyDamage(NewHit(99999, type));
            ++reported;
        }
        Wait(7);
        EXPECT_EQ(int(Deaths.size()), reported);
        EXPECT_TRUE(The<engine::Entities>().InGroup("Enemy").empty());
    }
    EXPECT_GT(reported, 4);
}

TEST_F(SpecialEnemiesTest, HoundsAreFastAndWeak)
{
    DummyHero& hero = Hero({0, 0, 0});
    std::vector<Ref<Enemy>> pack;
    for (int i = 0; i < 6; ++i) pack.push_back(&Show(2101, {float(i) - 3, 0, 25}));
    Wait(2.5f);
    EXPECT_GT(Length(pack[0]->Agent().Velocity()), 5);
    Wait(4);
    EXPECT_GE(hero.Hits.size(), 6u);
    for (const Ref<Enemy>& hound : pack) hound->ApplyDamage(NewHit(60, DamageType::NORMAL, &hero));
    Step(2);
    EXPECT_EQ(Deaths.size(), 6u);
}

// Shots fly horizontally at chest height. They must also reach the lowest enemies.
TEST_F(SpecialEnemiesTest, ShotsReachLowEnemies)
{
    Hero({0, 0, 0});
    for (const DRMonsterBase* kind : engine::Rows<DRMonsterBase>().All()) {
        if (kind->MonsterType != EnemyType::NORMAL && kind->MonsterType != EnemyType::SPECIAL) continue;
        Enemy& enemy = Show(kind->Id, {0, 0, 30});
        Wait(1.2f);
        const Vec3 position = enemy.Object().Position(), from = position + Vec3{0, 1.3f, -4};
        EXPECT_TRUE(The<engine::Physics>().RayCast(from, engine::Forward, 5, Constant::Layer::EnemyLayerMask))
            << kind->AssetName;
        enemy.HideSelf(true);
        Step();
    }
}

// One spider splits into two, and these into four: seven deaths. Only the last death may reduce the number of enemies
// left to 0.
TEST_F(SpecialEnemiesTest, SplittingSpiderCountsSevenDeaths)
{
    DummyHero& hero = Hero({0, 0, 0});
    int remaining = 1, reported = 0;
    Events.On<BattleEnemyTargetNumUpdateRequestEventArgs>([&](const auto& e) { remaining += e.ChangeNumber; });
    Events.On<BattleEnemyDeadResponseEventArgs>(
        [&](const auto&) { EXPECT_EQ(--remaining == 0, ++reported == 7) << reported; });
    Events.On<BattleEnemyCreateRequestEventArgs>([&](const BattleEnemyCreateRequestEventArgs& e) {
        Events.After(e.Delay + 0.01f,
                     [child = e.EnemyData] { The<engine::Entities>().Show(child->ClassName, child); });
    });
    Show(32010, {0, 0, 6});
    for (int i = 0; i < 60 && remaining > 0; ++i) {
        Wait(0.5f);
        for (engine::Entity* entity : The<engine::Entities>().InGroup("Enemy")) {
            auto& spider = dynamic_cast<Enemy&>(*entity);
            if (!spider.IsBorn) spider.EnemyToBeBorn();
            if (spider.IsActive()) spider.ApplyDamage(NewHit(99999, DamageType::NORMAL, &hero));
        }
    }
    EXPECT_EQ(reported, 7);
    Wait(8);
    EXPECT_TRUE(The<engine::Entities>().InGroup("Enemy").empty());
    EXPECT_TRUE(The<engine::Entities>().InGroup("Skill").empty()); // the venom on the ground has vanished
}

// One strong shot hurts a skeleton more than three weak shots with the same total damage.
TEST_F(SpecialEnemiesTest, StrongShotsHurtSkeletonsMore)
{
    DummyHero& hero = Hero({0, 0, 0});
    const auto lostTo = [&](std::initializer_list<int> shots) {
        Enemy& skeleton = Show(1104, {0, 0, 30});
        SetHealth(skeleton);
        Wait(1.3f);
        const int before = skeleton.CurHp();
        for (const int damage : shots) skeleton.ApplyDamage(NewHit(damage, DamageType::NORMAL, &hero));
        return before - skeleton.CurHp();
    };
    EXPECT_GT(lostTo({150}), 2 * lostTo({50, 50, 50}));
}

TEST_F(SpecialEnemiesTest, ArmourReducesDamage)
{
    DummyHero& hero = Hero({0, 0, 0});
    const auto lost = [&](Enemy& enemy, DamageType type, int damage = 1000) {
        const int before = enemy.CurHp();
        enemy.ApplyDamage(NewHit(damage, type, &hero));
        return before - enemy.CurHp();
    };
    Enemy& juggernaut = Show(2108, {0, 0, 30});
    SetHealth(juggernaut);
    Wait(1.3f);
    EXPECT_EQ(lost(juggernaut, DamageType::REAL), 1000);
    EXPECT_NEAR(lost(juggernaut, DamageType::NORMAL), 594, 5); // it loses 60 % of what its defence lets through
    EXPECT_NEAR(lost(juggernaut, DamageType::BOOM), 99, 3);

    Enemy& bearer = Show(2103, {5, 0, 30});
    const int shield = 2 * bearer.MaxHp();
    SetHealth(bearer);
    Wait(1.3f);
    EXPECT_NEAR(lost(bearer, DamageType::BOOM), 986, 5); // the shield stops bombs only after a shot has hit the enemy
    int shots = 0;
    while (lost(bearer, DamageType::NORMAL, 100) < 10 && ++shots < 100) {}
    EXPECT_NEAR(float(shots), float(shield) / (86 * 0.95f), 1.5f);
    EXPECT_NEAR(lost(bearer, DamageType::BOOM), 986, 5); // a destroyed shield gives no protection from bombs
}

}
