#include "game/battle/combat/buffs.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/role_events.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"
#include "tests/game/data/put_rows.h"

using namespace hero_field;

// Tests how many HP heroes lose by hits, also by hits that they take for other heroes, and how many remain.
namespace {

struct Wounds : BaseTest, HeroField {
    int RelicHp = 0; // health bonus of the relic, per mille
    Wounds()
    {
        GetRelicPropertyAddition.SetHandler(Events, [this](int) {
            return std::vector<std::pair<int, int>>{{3, RelicHp}};
        });
    }
    static int LostHp(const RoleBase& hero) { return hero.MaxHp() - hero.CurHp(); }
    static DRNewRoleSkill& Row(int skill) { return Edit(*GetDRRoleSkillNew(skill, 1)); }
};

}

// Relics, crates, merges, talents of the tower and buffs raise a hero's maximum health. These bonuses must not change
// how much health the hero has lost.
TEST_F(Wounds, RaisedMaximumKeepsLostHealth)
{
    constexpr int Bigger = 10802; // this buff raises all attributes
    struct MaxHpBonus {
        const char* Name;
        void (*Begin)(RoleBase&);
        void (*End)(RoleBase&) = nullptr;
    };
    const MaxHpBonus bonuses[] = {{"a crate", [](RoleBase& hero) { hero.RoleStrength(); }},
                                  {"a merge", [](RoleBase& hero) { hero.SetComposeLevel(2); }},
                                  {"a talent", [](RoleBase& hero) { hero.Bonuses().AddMaxHpPercent(0.1f); }},
                                  {"a buff", [](RoleBase& hero) { hero.AddBuff(&hero, Bigger); },
                                   [](RoleBase& hero) { hero.RemoveBuff(Bigger); }}};
    for (const int relic : {0, 110}) {
        for (const int lost : {0, 300}) {
            for (const MaxHpBonus& bonus : bonuses) {
                SCOPED_TRACE(Format("{0}, a relic of {1}, {2} lost", bonus.Name, relic, lost));
                RelicHp = relic;
                RoleBase& hero = Hero(1008, {});
                EXPECT_EQ(LostHp(hero), 0);
                hero.ReduceHP(NewHit(std::max(lost, 1), DamageType::REAL));
                const int max = hero.MaxHp(), before = LostHp(hero);
                bonus.Begin(hero);
                Step(2);
                EXPECT_GT(hero.MaxHp(), max);
                EXPECT_EQ(LostHp(hero), before);
                if (bonus.End) {
                    bonus.End(hero);
                    Step(2);
                    EXPECT_EQ(hero.MaxHp(), max);
                    EXPECT_EQ(LostHp(hero), before);
                    bonus.Begin(hero);
                    Step(2);
                    hero.ReduceHP(NewHit(hero.CurHp() - 5, DamageType::REAL));
                    bonus.End(hero);
                    Step(2);
                    EXPECT_EQ(hero.CurHp(), 1); // the end of a bonus never kills
                }
                The<engine::Entities>().Hide(hero);
                Step(2);
            }
        }
    }
}

// Each further talent of the tower for more health heals by the shares of all of them.
TEST_F(Wounds, EachHealthTalentHealsMore)
{
    RoleBase& hero = Hero(1001, {});
    const int base = int(hero.GetAttributes().BaseAttr.Get(AttributeTypeEnum::MAX_HP));
    hero.ReduceHP(NewHit(hero.CurHp() - 10, DamageType::REAL));
    Step(2);
    std::vector<int> shown;
    Events.On<FlyTextEventArgs>([&](const FlyTextEventArgs& event) { shown.push_back(event.Number); });
    for (const float share : {0.1f, 0.2f}) hero.Bonuses().AddMaxHpPercent(share);
    Step(2);
    EXPECT_EQ(shown, (std::vector{base / 10, base * 3 / 10}));
    EXPECT_EQ(hero.CurHp(), 10 + shown[0] + shown[1]);
}

TEST_F(Wounds, LostHealthStaysTheSameBetweenParts)
{
    RelicHp = 110;
    const auto info = std::make_shared<VONewRoleInfo>(1001, 1, 1, 1, 0, 1);
    BattleRoleGroupBase& team = The<BattleManager>().BattleRoleGroup();
    // The hero loses this share of his HP. With 0.9, he loses more HP than his maximum without bonuses.
    for (const float share : {0.f, 0.2f, 0.9f}) {
        int lost = 0;
        std::vector<BattleRoleMemento> mementos;
        for (int part = 0; part < 4; ++part) {
            team.Init({info});
            if (part == 0)
                team.CreateRole(1001, {}, RoleCreateType::Normal);
            else
                team.CreateRole(mementos.at(0), {}, RoleCreateType::Normal);
            Step(3);
            RoleBase* hero = team.GetMainRole();
            ASSERT_TRUE(hero && !hero->IsDead()) << share << ", part " << part;
            if (part == 0) {
                for (int i = 0; i < 3; ++i) hero->RoleStrength();
                lost = int(share * float(hero->MaxHp()));
                if (lost > 0) hero->ReduceHP(NewHit(lost, DamageType::REAL));
            }
            EXPECT_EQ(LostHp(*hero), lost) << "part " << part;
            mementos = team.GetMementos();
            The<engine::Entities>().Hide(*hero);
            Step(2);
        }
    }
    team.Init({info}); // restores a loss of 8,900 HP, saved when the hero had a higher maximum: he must survive
    team.CreateRole({.RoleId = 1001, .CurHp = 100, .MaxHp = 9000}, {}, RoleCreateType::Normal);
    Step(3);
    ASSERT_TRUE(team.GetMainRole() && !team.GetMainRole()->IsDead());
    // The tower has saved a loss of 1990 HP. The hero's maximum HP are lower now, because he took off his relic.
    RoleBase& hero = Hero(1001, {});
    hero.RecoverRememberHp(10, 2000);
    EXPECT_EQ(hero.CurHp(), 1);
}

TEST_F(Wounds, OnlyOneOrissaTakesShareOfHit)
{
    for (const float share : {60.f, 100.f, 120.f}) {
        for (const int orissas : {1, 2}) {
            SCOPED_TRACE(Format("{0} % to {1}", share, orissas));
            std::vector<RoleBase*> team{&Hero(1001, {}, 30)};
            for (int i = 0; i < orissas; ++i) team.push_back(&Hero(1018, {float(i) + 1, 0, 0}, 30));
            for (int level = 1; level <= 10; ++level)
                Edit(*GetDRRoleSkillNew(10183, level)).OtherParams.at(3) = Format("{0}", share);
            for (RoleBase* hero : team) hero->GetAttributes().BaseAttr.Set(AttributeTypeEnum::DEFENSE, 0);
            const Hit hit = NewHit(100, DamageType::REAL);
            hit->BuffList.push_back({1, {}, 0}); // a cold buff
            team[0]->ApplyDamage(hit);
            const int hers = int(std::min(share, 100.f));
            EXPECT_EQ(LostHp(*team[0]), std::max(100 - hers, 1));
            EXPECT_EQ(LostHp(*team[1]), hers);
            EXPECT_EQ(LostHp(*team.back()), orissas > 1 ? 0 : hers);
            EXPECT_TRUE(team[0]->IsHaveBuff(BuffType::FROZEN_SLOW)); // Orissa takes the damage, but not the buff
            The<engine::Entities>().HideAll();
            The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>());
            Step(2);
        }
    }
}

TEST_F(Wounds, SandwichCanSaveTalonFromDeath)
{
    for (const bool isTooHard : {false, true}) {
        RoleBase& hero = Hero(1011, {}, 15);
        hero.GetRoleData().ConsumeHP(float(hero.CurHp()) - 50);
        const int sandwich = int(0.15f * float(hero.MaxHp()));
        hero.ApplyDamage(NewHit(50 + (isTooHard ? sandwich + 10 : sandwich - 10), DamageType::REAL));
        hero.ApplyDamage(NewHit(1, DamageType::REAL)); // same step: a sandwich must not revive a dead hero
        Step(3);
        EXPECT_EQ(hero.IsDeaded(), isTooHard);
        The<engine::Entities>().Hide(hero);
        Step(2);
    }
}

// Ordinary zombies attack in hundreds, so their hits show no damage numbers. Hits by skeletons and stronger enemies
// show them; this test compares a zombie with a skeleton.
TEST_F(Wounds, OnlySkeletonHitsShowNumbers)
{
    RoleBase& hero = Hero(1001, {});
    std::vector<int> reported;
    Events.On<FlyTextEventArgs>([&](const FlyTextEventArgs& event) { reported.push_back(event.Number); });
    constexpr int Shambler = 1101, Skeleton = 1104;
    for (const int kind : {Shambler, Skeleton})
        hero.ApplyDamage(NewHit(20, DamageType::REAL, &Show(kind, {0, 0, 30})));
    Step(2);
    EXPECT_EQ(reported, std::vector{-20});
}
