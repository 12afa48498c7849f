#include "engine/draw/renderer.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/elites.h"
#include "game/battle/skills/enemy/skill_ray.h"
#include "game/battle/skills/enemy/skill_single.h"
#include "game/battle/tree_tasks.h"
#include "game/data/tables.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/battle/enemies/enemy_field.h"

using namespace enemy_arena;
using engine::Ref;
using engine::Vec3;

namespace {

constexpr int Priestess = 3108; // excluded: she needs a whole battle, in which she finds enemies to help

struct ElitesTest : BaseTest, EnemyField {
    static std::vector<int> All()
    {
        std::vector<int> ids;
        for (const DRMonsterBase* kind : engine::Rows<DRMonsterBase>().All()) {
            if (kind->MonsterType == EnemyType::ELITE && kind->Id != Priestess) ids.push_back(kind->Id);
        }
        return ids;
    }
};

TEST_F(ElitesTest, ClipsShowEffectsByOperation)
{
    Enemy& hunter = Show(3103, {0, 0, 9});
    hunter.EnableBTree(false); // so that the Hunter itself shows no effects
    hunter.Object().SetForward({1, 0, 0});
    for (const char* operation : {"Skill_1_1_Event", "Skill_1_3_Event", "Skill_2_Event"})
        EXPECT_TRUE(hunter.Object().Call(operation, {}));
    Step(2);
    std::vector<Vec3> positions;
    for (const engine::Entity* effect : The<engine::Entities>().InGroup("Effect"))
        positions.push_back(effect->Object().Position());
    ASSERT_EQ(positions.size(), 4u); // the last operation shows two effects
    EXPECT_LT(Distance(positions[0], {0, 0, 9}), 0.1f);
    EXPECT_LT(Distance(positions[1], {1, 0, 9}), 0.1f);
}

// Each elite uses all its skills against a hero who stands still most of the time.
TEST_F(ElitesTest, ElitesUseAllSkills)
{
    DummyHero& hero = Hero({0, 0, 0});
    for (const int id : All()) {
        SCOPED_TRACE(id);
        hero.Hits.clear();
        Enemy& elite = Show(id, {0, 0, 9});
        SetHealth(elite);
        std::set<int> cast;
        for (int i = 0; i < 60 * 60; ++i) {
            Step();
            if (elite.CurrentSkillId() > 0) cast.insert(elite.CurrentSkillId());
            // Some skills need a distant hero.
            if (i == 20 * 60) hero.Object().SetPosition(elite.Object().Position() + Vec3{7, 0, 0});
            if (i == 30 * 60 && id == 3110) elite.ConsumeHP(elite.MaxHp() * 3 / 5); // it fires rockets only at low HP
            if (i == 40 * 60) hero.Object().SetPosition(elite.Object().Position() + Vec3{0, 0, 8});
        }
        for (const auto& [skill, row] : elite.GetEnemyData().SkillDatas())
            EXPECT_TRUE(row->SkillPriority == 100 || cast.contains(skill)) << skill;
        EXPECT_GT(hero.Hits.size(), 5u);
        elite.HideSelf(true);
        hero.Object().SetPosition({0, 0, 0});
        Wait(8);
        EXPECT_TRUE(The<engine::Entities>().InGroup("Skill").empty());
    }
}

// An elite that dies during a skill leaves nothing behind, and its death is reported once.
TEST_F(ElitesTest, DeathEndsAllSkills)
{
    DummyHero& hero = Hero({0, 0, 0});
    SetHealth(hero);
    int reported = 0;
    for (const int id : All()) {
        if (id == 32010) continue; // this elite splits into others and has its own test
        for (int i = 0; i < 8; ++i) {
            Enemy& elite = Show(id, {0, 0, i % 2 ? 3.f : 7.f});
            Wait(3.3f + 0.3f * float(i));
            elite.ApplyDamage(NewHit(99999, i % 3 ? DamageType::REAL : DamageType::BOOM, &hero));
            elite.ApplyDamage(NewHit(99999, DamageType::REAL, &hero));
            ++reported;
        }
    }
    Wait(12);
    EXPECT_EQ(int(Deaths.size()), reported);
    EXPECT_TRUE(The<engine::Entities>().InGroup("Enemy").empty());
    EXPECT_TRUE(The<engine::Entities>().InGroup("Skill").empty());
    EXPECT_TRUE(hero.IsCanUltimateSkill());
}

TEST_F(ElitesTest, BigManLosesDoorAtHalfHealth)
{
    DummyHero& hero = Hero({0, 0, 0});
    auto& man = dynamic_cast<Elite_BigMan&>(Show(3102, {0, 0, 20}));
    Wait(3);
    const engine::SceneObject &whole = *man.Object().Find("Elite_Bigman_CarDoor_01"),
                              &half = *man.Object().Find("Elite_Bigman_CarDoor_02");
    // Hits the elite. `share`: part of his maximum health (0–1) that he then loses, although he ignores 40 % of all
    // damage.
    const auto strike = [&](float share) {
        man.ApplyDamage(NewHit(int(float(man.MaxHp()) * share / 0.6f), DamageType::REAL, &hero));
    };
    EXPECT_TRUE(whole.IsActive());
    strike(0.35f);
    EXPECT_NEAR(man.HpRatio(), 0.65f, 0.01f);
    strike(0.2f); // below 70 % of the elite's HP, his door looks half broken
    EXPECT_TRUE(half.IsActive() && !whole.IsActive());
    strike(0.01f);
    EXPECT_FALSE(man.IsBeShield);
    EXPECT_FALSE(half.IsActive());
    Wait(1);
    EXPECT_GT(Length(man.Agent().Velocity()), 1.5f * man.GetEnemyData().RunSpeed());
}

TEST_F(ElitesTest, CurseEndsWithWitcher)
{
    DummyHero& one = Hero({0, 0, 0});
    DummyHero &two = Hero({1, 0, 0}), &three = Hero({2, 0, 0});
    const auto cursed = [&] {
        return !one.IsCanUltimateSkill() + !two.IsCanUltimateSkill() + !three.IsCanUltimateSkill();
    };
    Enemy& witcher = Show(3109, {0, 0, 20});
    const auto threads = [&witcher] {
        const auto all = witcher.Object().FindAllInChildren<engine::Line>();
        return std::count_if(all.begin(), all.end(), [](const auto* line) { return !line->Points().empty(); });
    };
    Wait(3);
    EXPECT_EQ(cursed(), 2);
    EXPECT_EQ(threads(), 2);
    for (DummyHero* hero : {&one, &two, &three}) { // a skill frees the first cursed hero
        if (hero->IsCanUltimateSkill()) continue;
        hero->Buffs().RemoveBuff(BuffCategory::DEBUFF);
        break;
    }
    Step(2);
    EXPECT_EQ(cursed(), 1);
    EXPECT_EQ(threads(), 1);
    witcher.ApplyDamage(NewHit(99999, DamageType::REAL, &one));
    Step(2);
    EXPECT_EQ(cursed(), 0);
}

// A dead Boomer swells before it bursts. Its warning waits while time is stopped, so its burst must wait, too.
TEST_F(ElitesTest, BoomerBurstsAfterStoppedTime)
{
    bool isStopped = true;
    IsTimeStopActive.SetHandler(Events, [&isStopped] { return isStopped; });
    const DummyHero& hero = Hero({0, 0, 0});
    Enemy& boomer = Show(3105, {0, 0, 2});
    while (!boomer.IsActive()) Step();
    boomer.ApplyDamage(NewHit(99999, DamageType::REAL));
    Wait(8);
    EXPECT_TRUE(hero.Hits.empty());
    isStopped = false;
    Wait(3);
    EXPECT_EQ(hero.Hits.size(), 1u);
}

TEST_F(ElitesTest, CurseLastsWhileOneWitcherLives)
{
    DummyHero &one = Hero({0, 0, 0}), &two = Hero({1, 0, 0});
    Enemy &first = Show(3109, {0, 0, 20}), &second = Show(3109, {4, 0, 20});
    Wait(3);
    for (Enemy* witcher : {&first, &second}) {
        EXPECT_FALSE(one.IsCanUltimateSkill() || two.IsCanUltimateSkill());
        witcher->ApplyDamage(NewHit(99999, DamageType::REAL, &one));
        Step(2);
    }
    EXPECT_TRUE(one.IsCanUltimateSkill() && two.IsCanUltimateSkill());
}

// The Hunter leaps beside his target. When he has to flee, he leaps back to where his last leap began, and then stays
// there.
TEST_F(ElitesTest, FleeingLeapEndsWhereLastLeapBegan)
{
    Hero({0, 0, 0});
    Enemy& hunter = Show(3103, {0, 0, 8});
    hunter.ShowRenderer(true);
    hunter.EnableBTree(false);
    hunter.BTree().Install(
        engine::ReadTree(R"({"variables": {"LockTarget": null, "From": null, "Flees": false}, "tree": [
        {"SetSkillCommonJumpByEnemy": {"LockTarget": "$LockTarget", "SkillId": 31032, "JumpStartPos": "$From", "IsFlee": "$Flees"},
            "as": "leap"},
        {"SkillCommonJump": "@leap"}, {"wait": 1}]})"));
    hunter.BTree().Set("LockTarget", Target(&Heroes[0]->Object()));
    hunter.BTree().Start();
    const auto lands = [&](Vec3 position) { // expects that the Hunter's next leap ends at `position`
        Wait(1.2f);
        EXPECT_LT(Distance(hunter.Object().Position(), position), 0.3f) << hunter.Object().Position().Z;
    };
    Wait(0.8f);
    EXPECT_LT(Distance(hunter.Object().Position(), {0, 0, 2}), 0.3f);
    hunter.BTree().Set("Flees", true);
    lands({0, 0, 8});
    lands({0, 0, 8});
}

// Enemies throw each kind of object once. The object must hit the hero or only leave something on the ground, and
// then vanish.
TEST_F(ElitesTest, ThrownObjectsHitAndVanish)
{
    DummyHero& hero = Hero({0, 0, 6});
    Enemy& thrower = Show(3101, {0, 0, 0});
    thrower.EnableBTree(false);
    Wait(1);
    for (const char* kind :
         {"SkillAcidMucusEntity", "SkillFireBallEntity", "SkillFireBulletEntity", "SkillArsonistFireBallEntity",
          "SkillThrowBallEntity", "SkillThrowEnergyBallEntity", "SkillBottleEntity", "SkillPoisonBallEntity",
          "Skill_BoomerVenom1Entity", "Skill_BoomerVenom2Entity", "SkillBoneSawEntity", "SkillThunderEntity",
          "SkillStabEntity", "SkillStabRangeShowEntity", "SkillGhostSailBoatEntity",
          "SkillNavalArtilleryBombingEntity"}) {
        SCOPED_TRACE(kind);
        hero.Hits.clear();
        auto thrown = std::make_shared<SkillSingleBaseData>(kind, "Skill/Venom");
        thrown->TargetPos = hero.Object().Position();
        thrown->TargetTrans = &hero.Object();
        thrown->AttackObject = &thrower;
        thrown->TargetLayer = Constant::Layer::PlayerLayerMask;
        thrown->Speed = 6;
        thrown->MaxDistance = 6;
        thrown->DamageRange1 = 1.5f;
        thrown->DamageIntervalTime = 0.3f;
        thrown->damageInfo = NewHit(10);
        thrown->OtherParams = {2, 3, 1, 1};
        ShowSingleSKill(thrown);
        Wait(4);
        const bool doesHit =
            thrown->Kind.HasDirectDamage && thrown->Kind.Name != std::string("Skill_BoomerVenom2Entity");
        EXPECT_EQ(!hero.Hits.empty(), doesHit);
        Wait(8);
        EXPECT_TRUE(The<engine::Entities>().InGroup("Skill").empty());
    }
}

TEST_F(ElitesTest, BeamsHurtAndLeaveBlasts)
{
    DummyHero& hero = Hero({0, 0, 6});
    Enemy& caster = Show(3101, {0, 0, 0});
    caster.EnableBTree(false);
    Wait(1);
    const auto cast = [&](bool isLine) {
        hero.Hits.clear();
        auto ray = std::make_shared<SkillRaySweepingObjData>(200304);
        ray->Position = {0, 0, 2};
        ray->StartObj = &caster.Object();
        ray->AttackObject = &caster;
        ray->TargetObj = &hero.Object();
        ray->Damage = NewHit(10);
        ray->IsLineAttack = isLine;
        ray->BoomEffectID = 30001;
        The<engine::Entities>().Show<SkillRaySweepingEntity>(ray);
        Wait(6);
        EXPECT_TRUE(The<engine::Entities>().InGroup("Skill").empty());
        return hero.Hits.size();
    };
    caster.Object().SetForward({0, 0, 1});
    EXPECT_NEAR(float(cast(true)), 3, 1);  // the hero is hit by the beam and by its blast
    EXPECT_NEAR(float(cast(false)), 7, 2); // the hero is hit as long as the beam follows him
}

}

// The Priestess calls as many enemies as her row says. The battle is won only when these are dead, too.
TEST(PriestessTest, CallsEnemiesAndStrengthensThem)
{
    battles::BattleGame game;
    battles::BattleGame::SetBattleRow(1, "[6,1,0,0,0,0,0]\t[1101,100]\t[3108,100]\t0\t\t");
    game.Fight(1011);
    EXPECT_EQ(game.RemainingText(), "7");
    std::set<int> kinds;
    size_t max = 0;
    bool isArmoured = false, isFast = false;
    game.RunUntil(
        [&] {
            const auto awake = battles::BattleGame::ActivatedEnemies();
            max = std::max(max, awake.size());
            for (const Enemy* enemy : awake) {
                kinds.insert(enemy->GetEnemyData().TypeId);
                isArmoured |= enemy->DefenseDurability > 0;
                isFast |= enemy->IsHaveBuff(BuffType::MONSTER_MOVE_SPEED_UP);
            }
            return kinds.contains(2101) && isArmoured && isFast;
        },
        60);
    EXPECT_GE(max, 11u);
    EXPECT_TRUE(isArmoured && isFast);
    game.KillAll();
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
}

// An enemy called beside a wall must appear where heroes can reach it. Otherwise the battle would never end.
TEST(PriestessTest, CalledEnemiesAreReachable)
{
    battles::BattleGame game;
    battles::BattleGame::SetBattleRow(1, "[1,0,0,0,0,0,0]\t[1101,100]\t[3101,100]\t0\t\t");
    game.Fight(1011);
    auto& navigation = The<engine::Navigation>();
    const engine::Vec3 hero = The<BattleManager>().GetMainRole()->Object().Position();
    engine::Vec3 wall = hero;
    while (navigation.Nearest(wall, 3)) wall.X += 0.5f;
    const auto called = std::make_shared<EnemyData>(2101);
    called->Position = wall;
    called->BeCreateType = EnemyBeCreateType::TRIGGER;
    Fire(BattleEnemyCreateRequestEventArgs{.EnemyData = called});
    const auto distance = [&] {
        const Enemy* hound = The<engine::Entities>().Find<Enemy>(called->Id);
        return hound ? Distance(hound->Object().Position(), hero) : 1000;
    };
    game.RunUntil([&] { return distance() < 3; }, 30);
    EXPECT_LT(distance(), 3);
}
