/*
 * Plays short battles with hero 1004 and checks her shots, her ice skill, the shield for her team
 * and her trap. Each test places heroes and enemies through HeroField, makes a skill ready or
 * waits for it, advances the battle step by step, and then reads health, status effects and the
 * projectiles in flight. The entities live in a shared registry, so a test that plays two rounds
 * has to clear it in between.
 */
#include "game/battle/actors/role1004_daisy.h"

#include "game/battle/combat/bombs.h"
#include "game/battle/combat/frost_gun.h"
#include "game/battle/combat/shields.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/test_component.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {

struct Daisy : BaseTest, HeroField {
    template <class T> // ids of projectiles of exactly this class
    static std::vector<int> Flying()
    {
        std::vector<int> ids;
        for (engine::Entity* entity : The<engine::Entities>().InGroup("Bullet")) {
            // typeid of the dereferenced pointer gives the dynamic type, so unlike dynamic_cast it
            // rejects classes derived from T. That keeps cones and flakes in separate sets.
            if (typeid(*entity) == typeid(T)) ids.push_back(entity->Id());
        }
        return ids;
    }
};

}

TEST_F(Daisy, ShootsThreeConesThenFansAndFog)
{
    Enemy &ahead = Target({0, 0, 6.5f}), &aside = Target({1.2f, 0, 6});
    RoleBase& daisy = Hero(1004, {});
    const auto* gun = dynamic_cast<const Weapon10040*>(daisy.MainWeapon());
    ASSERT_TRUE(gun);
    // A projectile stays in flight for many steps, so ids are collected in sets: it counts once,
    // and a new shot shows as growth of the set.
    std::set<int> cones, flakes;
    bool wasFrozen = false, hadFog = false;
    int fans = 0; // number of Daisy's fan-shaped shots
    for (int i = 0; i < 60 * 6; ++i) {
        const size_t before = flakes.size();
        Step();
        for (const int id : Flying<BulletEntity>()) cones.insert(id);
        for (const int id : Flying<BulletFollow>()) flakes.insert(id);
        if (flakes.size() > before) {
            EXPECT_EQ(flakes.size() - before, 5u);
            // The cones of this step are already in the set, so the first fan must find exactly
            // three.
            if (fans++ == 0) { EXPECT_EQ(cones.size(), 3u); }
        }
        wasFrozen |= ahead.Has(StatusEffect::Frozen) || aside.Has(StatusEffect::Frozen);
        hadFog |= gun->HasFog();
    }
    EXPECT_TRUE(wasFrozen && hadFog);
    EXPECT_GT(fans, 3);
    EXPECT_GT(cones.size(), 3u); // after shots in the shape of a fan, Daisy shoots cones again
    EXPECT_LT(aside.CurHp(), aside.MaxHp());
}

TEST_F(Daisy, IceHurtsCrowdAndEndsCleanly)
{
    // The first round lets the skill run to its end, the second kills Daisy in the middle of it.
    for (const bool isKilled : {false, true}) {
        RoleBase& daisy = Hero(1004, {}, 10);
        Enemy &enemy = Target({0, 0, 4}), &other = Target({2, 0, 4});
        daisy.Skills().ClearBigSkillCD();
        for (int i = 0; i < 120 && !daisy.IsUsingSkill(); ++i) Step();
        ASSERT_TRUE(daisy.IsUsingSkill());
        // Ordinary shots may have hit while the loop waited for the skill. Filling up the health
        // here makes sure that the losses checked below began after the skill did.
        enemy.AddHP(enemy.MaxHp());
        other.AddHP(other.MaxHp());
        Wait(1.5f);
        EXPECT_LT(enemy.CurHp(), enemy.MaxHp());
        EXPECT_LT(other.CurHp(), other.MaxHp());
        if (isKilled) {
            daisy.GetRoleData().EmtyHP();
            Step(3);
        } else {
            Wait(4);
        }
        EXPECT_FALSE(daisy.IsUsingSkill());
        The<engine::Entities>().HideAll();
        The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>());
        Step();
    }
}

TEST_F(Daisy, ShieldsTeamOnceAtLowHealth)
{
    RoleBase &daisy = Hero(1004, {}, 40), &daric = Hero(1001, {3, 0, 0});
    daisy.Skills().SetNextValidDisposeSkill(10044);
    Step(2);
    EXPECT_FALSE(daric.Shields().GetShield(ShieldTypeEnum::FROST)); // no shield yet: Daisy is not hurt
    daisy.ReduceHP([&] {
        const Hit hit = MakeHit();
        hit->DamageType = DamageType::REAL;
        // A hit worth 60 percent of her full health: 1000 HP give 6000 / 10 = 600.
        hit->Damage = daisy.MaxHp() * 6 / 10;
        return hit;
    }());
    Step(2);
    const ShieldData* shield = daric.Shields().GetShield(ShieldTypeEnum::FROST);
    ASSERT_TRUE(shield);
    // The shield is measured by Daric's own health, not Daisy's: 1000 HP give 200, with 2 points
    // of tolerance for rounding.
    EXPECT_NEAR(float(shield->number), 0.2f * float(daric.MaxHp()), 2);
    EXPECT_FALSE(daisy.Skills().IsCanUsedSkill(10044));
}

TEST_F(Daisy, TrapFreezesEnemies)
{
    The<game::Test::TestComponent>().RoleStopFire = true;
    RoleBase& daisy = Hero(1004, {}, 40);
    daisy.Skills().SetNextValidDisposeSkill(10045);
    Step(3);
    ASSERT_EQ(Flying<Bomb>().size(), 1u);
    // The trap is already lying at this point, so moving Daisy does not decide where it is placed.
    daisy.Object().SetPosition({0, 0, -5}); // so that the zombie must cross the trap
    Enemy& zombie = Zombie({0, 0, 3});
    SetHealth(zombie);
    bool wasFrozen = false;
    for (int i = 0; i < 60 * 8 && !wasFrozen; ++i) {
        Step();
        wasFrozen = zombie.Has(StatusEffect::Frozen);
    }
    EXPECT_TRUE(wasFrozen);
    EXPECT_LT(zombie.CurHp(), zombie.MaxHp());
}
