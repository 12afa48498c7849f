#include "game/battle/combat/effects.h"
#include "game/battle/enemies/boss_ele_saw_man.h"
#include "game/battle/enemies/death_queue.h"
#include "game/core/test_component.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/enemies/enemy_field.h"

#include <set>

using namespace enemy_arena;
using engine::Ref;
using engine::Vec3;

namespace {

constexpr int Much = 9999999;

using KillMethod = void (*)(Enemy&);
constexpr KillMethod KillMethods[] = {
    [](Enemy& e) { e.ApplyDamage(EnemyField::NewHit(Much)); },
    [](Enemy& e) { e.ApplyDamage(EnemyField::NewHit(Much, DamageType::BOOM)); },
    [](Enemy& e) { e.ApplyDamage(EnemyField::NewHit(Much, DamageType::PUSH)); },
    [](Enemy& e) { e.ApplyDamage(EnemyField::NewHit(Much, DamageType::MACHINEGUN)); },
    [](Enemy& e) { e.ApplyDamage(EnemyField::NewHit(Much, DamageType::MACHINEGUNBIG)); },
    [](Enemy& e) { e.ApplyDamage(EnemyField::NewHit(Much, DamageType::REAL)); },
    [](Enemy& e) { // the enemy is thrown up and killed in the air
        const Hit hit = EnemyField::NewHit(Much, DamageType::FLOATING);
        hit->DelayedDamage = 0.3f;
        e.ApplyDamage(hit);
    },
    [](Enemy& e) { // the enemy is killed while frozen: it bursts when the ice ends
        e.AddBuff(nullptr, 2);
        e.ApplyDamage(EnemyField::NewHit(Much));
        e.ApplyDamage(EnemyField::NewHit(Much));
    },
    [](Enemy& e) { // the enemy is killed while its time is stopped
        e.AddBuff(nullptr, 11905);
        e.ApplyDamage(EnemyField::NewHit(Much));
    },
    [](Enemy& e) { // the enemy is poisoned
        e.ConsumeHP(e.CurHp() - 1);
        e.AddBuff(nullptr, 6);
    },
    [](Enemy& e) { e.EnemyDie(); },
    [](Enemy& e) { e.HideSelf(); }, // the enemy is removed alive
    [](Enemy& e) {                  // the enemy is killed twice in one step
        e.ApplyDamage(EnemyField::NewHit(Much));
        e.ApplyDamage(EnemyField::NewHit(Much, DamageType::BOOM));
    },
};

// A scene with ground below a ledge, and five navigation links from the ledge down to the ground.
struct DeathsTest : BaseTest, EnemyField {
    int Children = 0;

    DeathsTest()
    {
        Events.On<BattleEnemyCreateRequestEventArgs>([this](const BattleEnemyCreateRequestEventArgs& e) {
            ++Children;
            Events.After(e.Delay + 0.01f,
                         [child = e.EnemyData] { The<engine::Entities>().Show(child->ClassName, child); });
        });
    }
    static void BeginGround()
    {
        engine::NavMeshSource source;
        const auto plate = [&](float near, float far, float height) {
            const Vec3 a{-20, height, near}, b{20, height, near}, c{20, height, far}, d{-20, height, far};
            source.Ground.insert(source.Ground.end(), {a, b, c, a, c, d});
        };
        plate(-20, 10, 0);
        plate(10, 30, 3);
        for (int i = -2; i <= 2; ++i) {
            const float x = float(i) * 6;
            source.Links.push_back({{x, 3, 11}, {x, 0, 8}, false});
        }
        The<engine::Navigation>().SetMesh(engine::NavMesh::Read("ledge", engine::BakeNavMesh(source)));
    }
    static std::vector<int> AllKinds()
    {
        std::vector<int> all;
        for (const DRMonsterBase* kind : engine::Rows<DRMonsterBase>().All()) all.push_back(kind->Id);
        return all;
    }
    Enemy& Spawn(int kind, Vec3 position)
    {
        Enemy& enemy = Show(kind, position, kind % 2 ? EnemyBronType::CLIMBOUT : EnemyBronType::STANDOUT);
        auto* boss = dynamic_cast<SkillEnemy*>(&enemy);
        if (!boss || enemy.EnemyKind() != EnemyType::BOSS) return enemy;
        boss->IsShow = true; // as if the boss's entrance had been shown
        boss->ShowRenderer(true);
        if (auto* sawMan = dynamic_cast<Boss_EleSawMan*>(boss)) sawMan->IsChangeState = true;
        return enemy;
    }
    void KillChildren()
    {
        for (engine::Entity* entity : The<engine::Entities>().InGroup("Enemy")) {
            auto& enemy = dynamic_cast<Enemy&>(*entity);
            if (!enemy.IsBorn && enemy.GetEnemyData().BronType == EnemyBronType::SPLITOUT) enemy.EnemyToBeBorn();
            if (enemy.IsActive()) enemy.ApplyDamage(NewHit(Much, DamageType::REAL));
        }
    }

    // Shows and kills a thousand enemies of all kinds. Returns a text that describes the result.
    std::string KillThousand()
    {
        BeginGround(); // each battle also does this at its start
        The<engine::Random>().Seed(7);
        Deaths.clear();
        Children = 0;
        const std::vector<int> kinds = AllKinds();
        int shown = 0;
        for (int round = 0; shown < 1000; ++round) { // bodies from earlier rounds still lie on the ground
            std::vector<Ref<Enemy>> all;
            for (size_t i = 0; i < kinds.size(); ++i)
                all.push_back(&Spawn(kinds[i], {float(i % 8) * 4 - 14, 3, float(i / 8) * 2 + 12}));
            shown += int(all.size());
            Wait(0.7f + 0.4f * float(round % 5)); // varied, so that some enemies die while coming down the ledge
            for (size_t i = 0; i < all.size(); ++i) {
                if (all[i]) KillMethods[(i + size_t(round)) % std::size(KillMethods)](*all[i]);
            }
        }
        for (int i = 0; i < 6; ++i) {
            Wait(2);
            KillChildren();
        }
        Wait(12);
        std::set<int> reported;
        std::string end;
        for (const auto& death : Deaths) {
            EXPECT_TRUE(reported.insert(death.EntityId).second) << death.MonsterId << " is reported twice";
            end += engine::Format("{0}:{1} ", death.MonsterId, int(death.Position.X * 10));
        }
        EXPECT_EQ(int(reported.size()), shown + Children);
        for (engine::Entity* remaining : The<engine::Entities>().InGroup("Enemy"))
            ADD_FAILURE() << remaining->Object().Name();
        return end;
    }
};

// Enemies die in all ways, also on their way down from a ledge, in ice and in the air. Each death is reported once,
// no enemy is left, and the same seed gives the same result.
TEST_F(DeathsTest, ThreeThousandDeathsAreReportedOnce)
{
    Hero({0, 0, 0});
    const std::string first = KillThousand();
    EXPECT_GT(first.size(), 5000u);
    EXPECT_EQ(KillThousand(), first);
    EXPECT_EQ(KillThousand(), first);
}

TEST_F(DeathsTest, DeathQueueDelaysSpiders)
{
    BeginGround();
    auto& test = The<game::Test::TestComponent>();
    test.IsTestData = test.IsOptimizesDead = true;
    Enemy& spider = Spawn(20200, {0, 0, 0});
    Wait(2);
    spider.ApplyDamage(NewHit(Much));
    Wait(0.2f);
    EXPECT_TRUE(spider.IsDead());
    EXPECT_FALSE(spider.IsDeaded());
    EXPECT_TRUE(Deaths.empty());
    EXPECT_EQ(Children, 0);
    The<BoomDeathEffectManager>().Update();
    Wait(2);
    EXPECT_GE(Deaths.size(), 1u);
    EXPECT_EQ(Children, 2);
}

// The last enemy of a wave must not stay at a corpse for ever, out of sight of the heroes.
TEST_F(DeathsTest, CorpseReleasesEnemyAfterMeal)
{
    Hero({0, 0, -9});
    BeginGround();
    Enemy& enemy = Spawn(1101, {0, 0, 5});
    Wait(2);
    The<engine::World>().Make("Corpse").Add<game::Corpse>();
    Wait(2);
    EXPECT_TRUE(enemy.IsCharm);
    Wait(game::Corpse::AttractionSeconds);
    EXPECT_FALSE(enemy.IsCharm);
}

TEST_F(DeathsTest, CorpseAttractsEachEnemyOnce)
{
    Hero({0, 0, -9});
    BeginGround();
    Spawn(1101, {0, 0, 5});
    Spawn(1101, {2, 0, 5});
    Wait(2);
    auto& corpse = The<engine::World>().Make("Corpse").Add<game::Corpse>();
    Wait(3 * game::Corpse::AttractionSeconds);
    EXPECT_EQ(corpse.charm_max_number, 2);
}

TEST_F(DeathsTest, EnemiesKilledInAirVanish)
{
    BeginGround();
    for (const int kind : {1101, 1104, 2101}) { // a zombie, a skeleton, a special enemy
        for (int i = 0; i < 6; ++i) {           // six times, because some enemies are randomly thrown back
            SCOPED_TRACE(kind);
            const Ref<Enemy> enemy(&Spawn(kind, {0, 0, 0}));
            Wait(4);
            SetHealth(*enemy, 1000);
            const Hit up = NewHit(1, DamageType::FLOATING), blast = NewHit(Much, DamageType::BOOM);
            up->UpDis = 4;
            enemy->ApplyDamage(up);
            const StatusHold held = enemy->Hold(StatusEffect::InAir);
            Wait(0.5f);
            ASSERT_GT(enemy->Object().Position().Y, 1);
            blast->AttackPoint = {0, 0, -8};
            blast->BoomRaduis = 9;
            blast->BoomNearFarRatio = 0.5f;
            enemy->ApplyDamage(blast);
            Wait(0.5f);
            EXPECT_FALSE(enemy);
            if (enemy) enemy->HideSelf(true);
            Step(2);
        }
    }
}

// A spider that dies while frozen only shatters: the effects of bursting, splitting and venom must not appear.
TEST_F(DeathsTest, FrozenSpiderOnlyShatters)
{
    BeginGround();
    constexpr int Ice = 2, Shatters = 40002;
    const Ref<Enemy> spider(&Spawn(20200, {0, 0, 0}));
    Wait(2);
    spider->AddBuff(nullptr, Ice);
    spider->ApplyDamage(NewHit(Much));
    std::set<int> seen;
    for (int i = 0; i < 240; ++i) {
        Step();
        for (engine::Entity* entity : The<engine::Entities>().InGroup("Effect"))
            seen.insert(dynamic_cast<GameEffect&>(*entity).EffectData().TypeId);
    }
    EXPECT_FALSE(spider);
    EXPECT_TRUE(seen.contains(Shatters) || seen.contains(40012));
    for (const int burst : {300140, 300142, 300133}) EXPECT_FALSE(seen.contains(burst)) << burst;
}

// Bodies are reused. The new monster's row may name another behaviour tree than the old one's.
TEST_F(DeathsTest, ReusedBodyGetsNewTree)
{
    Hero({0, 0, -9});
    BeginGround();
    engine::SceneObject& barricade = The<engine::World>().Make("barricade");
    barricade.SetTag(Constant::Obstructions);
    barricade.SetPosition({15, 0, -6});
    const auto hits = [this](int kind) { // true: enemies of this kind attack heroes; false: they attack the barricade
        DummyHero& hero = *static_cast<DummyHero*>(Heroes[0]);
        hero.Hits.clear();
        Enemy& enemy = Spawn(kind, {0, 0, -6});
        Wait(8);
        enemy.HideSelf(true);
        Step(3);
        return !hero.Hits.empty();
    };
    EXPECT_TRUE(hits(1101));
    EXPECT_FALSE(hits(1121));
    EXPECT_TRUE(hits(1101));
}

// Removing an enemy reports no death, and the next enemy that reuses the removed object has full health.
TEST_F(DeathsTest, RemovedEnemiesReportNoDeath)
{
    Hero({0, 0, 0});
    for (const int kind : AllKinds()) {
        SCOPED_TRACE(kind);
        for (const bool isKilled : {true, false}) {
            Enemy& enemy = Spawn(kind, {0, 0, 6});
            EXPECT_FALSE(enemy.IsDeaded());
            EXPECT_EQ(enemy.CurHp(), enemy.MaxHp());
            Wait(2.2f);                     // the enemy has risen
            if (isKilled) enemy.EnemyDie(); // the enemy dies whatever it is doing
            Step(2);
            for (engine::Entity* remaining : The<engine::Entities>().InGroup("Enemy"))
                dynamic_cast<Enemy&>(*remaining).HideSelf(true);
            Step(2);
        }
        EXPECT_EQ(Deaths.size(), 1u);
        Deaths.clear();
    }
}

}
