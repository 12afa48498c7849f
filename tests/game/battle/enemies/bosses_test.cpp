#include "game/battle/combat/residue.h"
#include "game/battle/hud_events.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/enemies/skill_field.h"

using namespace enemy_arena;

namespace {

struct BossesTest : BaseTest, SkillField {
    // Returns the position after one step at walking speed on the shortest path off the red ground.
    static Vec3 Leave(Vec3 position)
    {
        for (float distance = 0.3f; distance < 9; distance += 0.3f) {
            for (float angle = 0; angle < 360; angle += 15) {
                const Vec3 direction = engine::AngleAxis(angle, engine::Up) * engine::Forward;
                if (!IsRed(position + direction * distance)) return position + direction * (4.8f / 60);
            }
        }
        return position;
    }

    struct CastResult {
        int Damage = 0;
        float Warned = -1, Hit = -1; // seconds from the beginning of the cast
    };
    // Casts the skill once at a hero who stands still or leaves the red ground.
    CastResult Cast(int id, int skill, bool isLeaving)
    {
        DummyHero& hero = *static_cast<DummyHero*>(Heroes[0]);
        hero.Object().SetPosition({});
        Enemy& boss = Caster(id, skill);
        CastResult result;
        EXPECT_TRUE(WaitUntilCast(boss, skill));
        hero.Hits.clear();
        boss.Skills().RemoveSkill(skill); // so that the boss casts only once
        float red = 0;                    // seconds on red ground; the hero reacts after 0.25
        Vec3 stride;                      // the hero's step out of the red ground; repeated a few times outside it
        int coasts = 0;
        for (int i = 0; i < 14 * 60; ++i) {
            Step();
            const float now = float(i) / 60;
            const bool isRed = IsRed(hero.Object().Position());
            red = isRed ? red + 1 / 60.f : 0;
            if (result.Warned < 0 && isRed) result.Warned = now;
            if (result.Hit < 0 && !hero.Hits.empty()) result.Hit = now;
            const Vec3 here = hero.Object().Position();
            if (isLeaving && red > 0.25f) {
                stride = Leave(here) - here;
                coasts = 5;
            }
            if (coasts-- > 0) hero.Object().SetPosition(here + stride);
            PreventAttacks(boss);
        }
        for (const int hit : hero.Hits) result.Damage += hit;
        boss.HideSelf(true);
        Wait(1);
        return result;
    }
};

TEST_F(BossesTest, LeavingRedGroundAvoidsDamage)
{
    Hero({});
    for (const auto& [id, skill] : AllSkills(EnemyType::BOSS)) {
        // The skill causes no damage, or only by what it leaves on the ground.
        if (GetDRMonsterSkill(skill).SkillApplyValue <= 0 || GetDRMonsterSkill(skill).SkillRange.at(0) <= 0) continue;
        SCOPED_TRACE(skill);
        CastResult stood, left;
        for (int i = 0; i < 4; ++i) { // four casts, because some skills choose random positions
            const CastResult once = Cast(id, skill, false);
            const bool isWarned = once.Warned >= 0 && once.Hit >= once.Warned + 0.8f;
            EXPECT_TRUE(once.Hit < 0 || isWarned) << once.Hit << " s, warned " << once.Warned;
            stood.Damage += once.Damage;
            left.Damage += Cast(id, skill, true).Damage;
        }
        EXPECT_GT(stood.Damage, 0);
        EXPECT_LE(left.Damage, stood.Damage / 3);
        Log(engine::Level::Info, "skill {0}: {1}, leaving {2}", skill, stood.Damage / 4, left.Damage / 4);
    }
}

constexpr int Mirrors = 6004; // a boss's skill: while her mirrors exist, hits do not hurt her

// Bosses die at every tenth of a second of each skill. Nothing may be left afterwards, and each death is reported
// once.
TEST_F(BossesTest, DeathEndsEachSkill)
{
    Hero({});
    for (const auto& [id, skill] : AllSkills(EnemyType::BOSS)) {
        SCOPED_TRACE(skill);
        Deaths.clear();
        Heroes[0]->Object().SetPosition({}); // moves the hero back, because some skills drag him along
        const int cuts = 60;
        std::vector<engine::Ref<Enemy>> bosses;
        std::vector<int> begun(cuts, -1);
        for (int i = 0; i < cuts; ++i) bosses.push_back(&Caster(id, skill, float(i) * 360 / float(cuts)));
        int killed = 0;
        for (int step = 0; step < 20 * 60 && killed < cuts; ++step) {
            Step();
            for (size_t i = 0; i < bosses.size(); ++i) {
                if (!bosses[i] || bosses[i]->IsDead()) continue;
                if (begun[i] < 0 && bosses[i]->CurrentSkillId() == skill) begun[i] = step;
                if (begun[i] < 0 || step < begun[i] + int(i) * 6) continue;
                if (skill == Mirrors) bosses[i]->EnemyDie(); // hits cannot hurt the hidden boss, but poison can
                bosses[i]->ApplyDamage(NewHit(9999999, DamageType::REAL, Heroes[0]));
                killed += bosses[i]->IsDead(); // a boss that is invulnerable now is hit again in the next step
            }
        }
        EXPECT_EQ(killed, cuts);
        Wait(16);
        EXPECT_EQ(std::count_if(Deaths.begin(), Deaths.end(), [id](const auto& d) { return d.MonsterId == id; }),
                  cuts);
        for (const char* group : {"Enemy", "Skill", "Effect"}) {
            for (engine::Entity* left : The<engine::Entities>().InGroup(group))
                ADD_FAILURE() << group << ": " << left->Object().Name();
        }
        for (engine::Entity* left : The<engine::Entities>().InGroup("Enemy"))
            dynamic_cast<Enemy&>(*left).HideSelf(true);
    }
}

// The Saw Man cannot die before he has set himself on fire. Then his health is full again, and his attacks leave
// fire.
TEST_F(BossesTest, SawManDiesOnlyWhenBurning)
{
    DummyHero& hero = Hero({});
    int said = 0;
    Events.On<BattleFormBossPopupBubbleArgs>([&](const auto&) { ++said; });
    auto& man = dynamic_cast<Boss_EleSawMan&>(Show(41010, {0, 0, 3}));
    man.IsShow = true;
    man.ShowRenderer(true);
    const auto strike = [&](float share) {
        man.ApplyDamage(NewHit(int(float(man.MaxHp()) * share), DamageType::REAL, &hero));
        Step(2);
    };
    strike(2);
    EXPECT_EQ(man.CurHp(), man.MaxHp());
    strike(0.85f);
    strike(0.01f);
    strike(2);
    EXPECT_GT(man.HpRatio(), 0.1f);
    EXPECT_EQ(said, 1);
    man.ConsumeHP(man.CurHp() - 5);
    constexpr int Burn = 5;
    man.AddBuff(&hero, Burn);
    EXPECT_EQ(man.CurHp(), 5);
    for (int i = 0; i < 20 * 60 && !man.IsChangeState; ++i) Step();
    EXPECT_TRUE(man.IsHaveBuff(BuffType::BLAZING_FIRE));
    Step(2);
    EXPECT_EQ(man.CurHp(), man.MaxHp());
    const auto fires = [] {
        const auto all = The<engine::Entities>().InGroup("Skill");
        return std::count_if(all.begin(), all.end(), [](auto* item) { return dynamic_cast<ResidueBase*>(item); });
    };
    EXPECT_EQ(fires(), 0);
    auto most = fires();
    for (int i = 0; i < 30 * 60; ++i) {
        Step();
        most = std::max(most, fires());
        if (i == 15 * 60) hero.Object().SetPosition({0, 0, -8}); // so that the boss runs after him
    }
    EXPECT_GT(most, 5);
    EXPECT_EQ(man.CurHp(), man.MaxHp()); // the burning Saw Man has full HP again, but now a hit can kill him
    strike(2);
    EXPECT_TRUE(man.IsDeaded());
}

// The new boss must be counted before the death of the old one, otherwise the battle would be over.
TEST_F(BossesTest, BossReturnsInRunawayMode)
{
    using enum AttributeTypeEnum;
    DummyHero& hero = Hero({});
    CurrentBattleMode.SetHandler(Events, [] { return BattleModeEnum::RUNAWAY; });
    std::string reported;
    BattleEnemyCreateRequestEventArgs again;
    Events.On<BattleEnemyTargetNumUpdateRequestEventArgs>(
        [&](const auto& e) { reported += std::to_string(e.ChangeNumber) + " more, "; });
    Events.On<BattleEnemyDeadResponseEventArgs>([&](const auto&) { reported += "one less"; });
    Events.On<BattleEnemyCreateRequestEventArgs>([&](const auto& e) { again = e; });
    Enemy& boss = Show(4101, {0, 0, 3});
    boss.ShowRenderer(true);
    const auto attack = float(boss.GetEnemyData().Attack());
    boss.ApplyDamage(NewHit(9999999, DamageType::REAL, &hero));
    Step(2);
    EXPECT_EQ(reported, "1 more, one less");
    ASSERT_TRUE(again.EnemyData);
    EXPECT_FLOAT_EQ(again.Delay, 4.3f);
    EXPECT_FLOAT_EQ(again.EnemyData->Attributes.StrengthAttr.Get(ATTACK), 4 * attack);
    EXPECT_FLOAT_EQ(again.EnemyData->Attributes.StrengthAttr.Get(MAX_HP), float(boss.MaxHp()));
    // The reborn boss enters again: IsShow is only true after its entrance was requested.
    EXPECT_FALSE(dynamic_cast<SkillEnemy&>(Show(again.EnemyData)).IsShow);
}

// The hero steps back at half his speed. Only a step to the side would avoid the charge.
TEST_F(BossesTest, RetreatingHeroIsHitByCharge)
{
    DummyHero& hero = Hero({});
    for (const auto& [id, skill] :
         {std::pair{41010, 2001}, {41010, 2002}, {4102, 1002}, {4101, 3001}, {4101, 3002}}) {
        hero.Object().SetPosition({});
        Enemy& boss = Caster(id, skill, 0, 0.3f);
        EXPECT_TRUE(WaitUntilCast(boss, skill));
        boss.Skills().RemoveSkill(skill); // so that the boss casts only once
        hero.Hits.clear();
        for (int i = 0; i < 5 * 60; ++i) {
            Step();
            const Vec3 away = Normalize((hero.Object().Position() - boss.Object().Position()).Horizontal());
            hero.Object().SetPosition(hero.Object().Position() + away * (2.f / 60));
            PreventAttacks(boss);
        }
        EXPECT_FALSE(hero.Hits.empty()) << skill;
        boss.HideSelf(true);
        Wait(1);
    }
}

TEST_F(BossesTest, SkillsEndBesideHeroes)
{
    DummyHero& hero = Hero({});
    constexpr int Quicksand = 4002; // this skill drags heroes to its middle
    for (const auto& [id, skill] : AllSkills(EnemyType::BOSS)) {
        if (skill == Quicksand) continue;
        hero.Object().SetPosition({});
        Enemy& boss = Caster(id, skill);
        EXPECT_TRUE(WaitUntilCast(boss, skill));
        boss.Skills().RemoveSkill(skill); // so that the boss casts only once
        float nearest = 99;
        for (int i = 0; i < 8 * 60; ++i) {
            Step();
            const std::string& clip = boss.Body().CurrentClip();
            if (clip == "Atk" || clip == "Run")
                nearest = std::min(nearest, Distance(boss.Object().Position(), hero.Object().Position()));
        }
        EXPECT_GT(nearest, 1) << id << " casts " << skill;
        boss.HideSelf(true);
        Wait(8);
    }
}

// Heroes on all sides leave no space into which the enemy could step back after a skill.
TEST_F(BossesTest, SurroundedEnemiesKeepFighting)
{
    std::vector<DummyHero*> ring;
    for (int i = 0; i < 6; ++i) ring.push_back(&Hero({}));
    for (const DRMonsterBase* kind : engine::Rows<DRMonsterBase>().All()) {
        if (!IsEliteOrBoss(kind->MonsterType)) continue;
        for (size_t i = 0; i < ring.size(); ++i)
            ring[i]->Object().SetPosition(engine::AngleAxis(60 * float(i), engine::Up) * Vec3{0, 0, 0.9f});
        Enemy& enemy = Show(kind->Id, {});
        dynamic_cast<SkillEnemy&>(enemy).IsShow = true;
        enemy.ShowRenderer(true);
        SetHealth(enemy);
        Wait(20);
        for (DummyHero* hero : ring) hero->Hits.clear();
        Wait(20);
        EXPECT_TRUE(std::any_of(ring.begin(), ring.end(), [](DummyHero* hero) { return !hero->Hits.empty(); }))
            << kind->ClassName;
        enemy.HideSelf(true);
        Wait(2);
    }
}

TEST_F(BossesTest, FireAndPoisonUpdateBossBar)
{
    DummyHero& hero = Hero({0, 0, -30});
    Enemy& boss = Show(4101, {0, 0, 12});
    boss.ShowRenderer(true);
    boss.EnableBTree(false);
    SetHealth(boss, 1000);
    float bar = 0;
    Events.On<BattleBossHpUptadeEventArgs>([&](const auto& shown) { bar = float(shown.Hp); });
    for (const int buff : {5, 6}) {
        boss.AddBuff(&hero, buff);
        Wait(2.5f);
        EXPECT_LT(boss.CurHp(), 1000);
        EXPECT_EQ(bar, float(boss.CurHp())) << buff;
    }
}

}
