/*
 * Checks how hero 1008 taunts enemies, takes heavy hits for teammates, and grows for a while after
 * his bombs. Taunts are tested both through the hero and directly with Taunt objects, whose
 * lifetime decides whom an enemy follows. The other tests follow his form through growing,
 * shrinking, hiding and merging, because size, skill data and the place of the gun must agree
 * after each change.
 */
#include "game/battle/actors/role1008_carl.h"

#include "engine/motion/animator.h"
#include "engine/world/world.h"
#include "game/battle/combat/taunt.h"
#include "game/battle/control/battle_common_cd_manager.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {
struct Carl : BaseTest, HeroField {};
}

TEST_F(Carl, TauntsNearbyEnemies)
{
    RoleBase& hero = Hero(1008, {});
    // Enemies at distances 5 and 6 must be taunted whichever side they stand on, the one at 12
    // must not.
    const Enemy &ahead = Target({0, 0, 5}), &behind = Target({0, 0, -6}), &far = Target({0, 0, -12});
    const auto isTaunted = [&hero](const Enemy& enemy) { return enemy.CharmObject.Get() == &hero.Object(); };
    for (int i = 0; i < 60 * 8 && !isTaunted(ahead); ++i) Step();
    EXPECT_TRUE(isTaunted(ahead));
    EXPECT_TRUE(isTaunted(behind));
    EXPECT_TRUE(behind.IsHaveBuff(BuffType::TAUNT));
    EXPECT_FALSE(isTaunted(far));
    The<engine::Entities>().Hide(hero);
    // One step has to be enough: the taunt ends with Carl and does not run out later.
    Step();
    EXPECT_FALSE(behind.IsCharm);
    EXPECT_FALSE(behind.IsHaveBuff(BuffType::TAUNT));
}

// Carl taunts an enemy. Then Julia's mirage attracts it and disappears before Carl's taunt ends.
TEST_F(Carl, TauntContinuesAfterLaterTaunt)
{
    auto& world = The<engine::World>();
    engine::SceneObject &carl = world.Make("Carl"), &mirage = world.Make("Mirage");
    Enemy& enemy = Target({0, 0, 5});
    // The optional lets the test end this taunt at a chosen moment with reset(), while the second
    // one ends with its block. std::in_place builds the object inside the optional, without a
    // move.
    std::optional<Taunt> first(std::in_place, carl, std::span<const int>());
    first->Add(enemy);
    {
        Taunt second(mirage, {});
        second.Add(enemy);
        Wait(0.2f);
        EXPECT_EQ(enemy.CharmObject, &mirage);
    }
    // The mirage's taunt was destroyed at the end of the block, so the enemy must turn back to
    // Carl instead of becoming free.
    Wait(0.2f);
    EXPECT_TRUE(enemy.IsCharm);
    EXPECT_EQ(enemy.CharmObject, &carl);
    first.reset();
    Wait(0.2f);
    EXPECT_FALSE(enemy.IsCharm);
}

TEST_F(Carl, TakesHeavyHitsForOthers)
{
    RoleBase &daric = Hero(1001, {-3, 0, 0}, 50), &hero = Hero(1008, {}, 50);
    hero.Object().Get<Parry>()->Immune = 0; // no random parries
    const int heavy = daric.MaxHp() / 5;
    // With 1000 HP this is a hit of 20, which Daric takes himself. The heavy one below is 200 and
    // goes to Carl.
    daric.ApplyDamage(NewHit(daric.MaxHp() / 50, DamageType::REAL));
    EXPECT_EQ(hero.CurHp(), hero.MaxHp());
    // Read after the light hit, so that the heavy one can be shown to cost Daric nothing at all.
    int hp = daric.CurHp();
    daric.ApplyDamage(NewHit(heavy, DamageType::REAL));
    EXPECT_EQ(daric.CurHp(), hp);
    EXPECT_LT(hero.CurHp(), hero.MaxHp());
    daric.ApplyDamage(NewHit(heavy, DamageType::REAL)); // Carl can take only one such hit for Daric
    EXPECT_LT(daric.CurHp(), hp);

    hp = hero.CurHp(); // the next hit is on Carl himself: he loses less HP than its damage
    hero.ApplyDamage(NewHit(1000, DamageType::REAL));
    // Of 1000 points of damage, between 501 and 900 must reach Carl.
    EXPECT_LE(hp - hero.CurHp(), 900);
    EXPECT_GT(hp - hero.CurHp(), 500);
}

TEST_F(Carl, GrowsAfterBombsAndShrinksAgain)
{
    auto& hero = dynamic_cast<Role1008&>(Hero(1008, {}, 10));
    Enemy& enemy = Target({0, 0, 6});
    hero.Skills().ClearBigSkillCD();
    Step(2);
    EXPECT_TRUE(hero.IsUsingSkill());
    // Read once the skill is running, so that earlier shots do not count towards the damage of the
    // bombs.
    int hp = enemy.CurHp();
    Wait(2.6f);
    EXPECT_LT(enemy.CurHp(), hp - hero.GetRoleData().Attack());
    EXPECT_TRUE(enemy.Has(StatusEffect::Paralysed));
    for (int i = 0; i < 60 * 5 && hero.IsUsingSkill(); ++i) Step();
    EXPECT_TRUE(hero.IsCrazy());
    EXPECT_FALSE(hero.IsUsingSkill()); // Carl can shoot while he is large
    EXPECT_NEAR(hero.Object().LocalScale().Y, 1.2f, 0.01f);
    hp = enemy.CurHp();
    Wait(2);
    EXPECT_LT(enemy.CurHp(), hp);
    // Together with the two seconds above, this is 12 seconds after the skill ended, when he must
    // be small again.
    Wait(10);
    EXPECT_FALSE(hero.IsCrazy());
    EXPECT_NEAR(hero.Object().LocalScale().Y, 1, 0.01f);

    The<BattleManager>().CommonCD().Update(2);
    hero.Skills().ClearBigSkillCD();
    int throwSteps = 0; // steps in which Carl is seen throwing
    for (int i = 0; i < 60 * 8 && !hero.IsCrazy(); ++i) {
        Step();
        // The comparison adds 1 or 0. At 60 steps per second, more than 120 steps mean over two
        // seconds of throwing.
        throwSteps += hero.AnimController().Animator()->State() == Name("Skill");
    }
    EXPECT_TRUE(hero.IsCrazy());
    EXPECT_GT(throwSteps, 120); // two throws of more than a second: none is cut short
    // Carl is hidden while he is still large, so the next hero would show it if the size were
    // carried over.
    The<engine::Entities>().Hide(hero);
    const auto& again = dynamic_cast<Role1008&>(Hero(1008, {5, 0, 0}, 10));
    EXPECT_FALSE(again.IsCrazy() || again.IsUsingSkill());
    EXPECT_NEAR(again.Object().LocalScale().Y, 1, 0.01f);
}

// Carl's gun stays in his hand however often his body grows, also when his object is reused.
TEST_F(Carl, KeepsGunInHandWhenGrowing)
{
    for (int life = 0; life < 3; ++life) {
        RoleBase& hero = Hero(1008, {}, 10);
        // Hand and figure are looked up anew in each life, because the hero may be a different
        // object.
        const engine::SceneObject& hand = *hero.GetRoleAngleGameObj().Find("WeaponR");
        engine::Animator& figure = *hero.AnimController().Animator();
        Wait(1);
        // Measured once, before the first change of model. A small shift at each change would add
        // up and show in the second pass.
        const float height = hand.Position().Y;
        for (int time = 0; time < 2; ++time) {
            // The test changes the model directly, so neither the skill nor its timing plays a
            // part.
            figure.SetModel("Role1008_2");
            Wait(1);
            // The large body may hold the gun slightly higher or lower. Back in the normal model
            // the tolerance is much smaller.
            EXPECT_NEAR(hand.Position().Y, height, 0.3f) << "life " << life << ", grown " << time;
            figure.SetModel("Role1008");
            Wait(1);
            EXPECT_NEAR(hand.Position().Y, height, 0.05f) << "life " << life << ", grown " << time;
        }
        The<engine::Entities>().Hide(hero);
        Step(2);
    }
}

TEST_F(Carl, MergedCarlKeepsOtherForm)
{
    RoleBase& old = Hero(1008, {}, 10);
    old.Skills().GetSkillDataByID(10085)->Number = -5; // negative: Carl is in his other form
    const auto carried = std::make_shared<RoleComposeSkillData>(
        RoleComposeSkillData{SkillManager(old.Skills()), old.Bonuses().ChipManager()});
    // The callback fills in the merge data while the hero is being created. The checks that follow
    // make no step first, so his form and size must come from this data at once.
    auto& merged = dynamic_cast<Role1008&>(Hero(1008, {2, 0, 0}, 10, [&carried](RoleData& data) {
        data.CreateType = RoleCreateType::Compose;
        data.ComposeLevel = 2;
        data.ComposeSkillData = carried;
    }));
    EXPECT_TRUE(merged.IsCrazy());
    EXPECT_NEAR(merged.Object().LocalScale().Y, 1.2f, 0.01f);
    // With an enemy nearby he has a reason to fight, which makes the missing second cast
    // meaningful.
    Target({2, 0, 6});
    Wait(1);
    EXPECT_FALSE(merged.IsUsingSkill()); // Carl is still in his other form and does not cast the skill again
    EXPECT_LT(merged.Skills().GetSkillDataByID(10085)->Number, 0);
    Wait(12);
    EXPECT_FALSE(merged.IsCrazy());
    EXPECT_NEAR(merged.Object().LocalScale().Y, 1, 0.01f);
}
