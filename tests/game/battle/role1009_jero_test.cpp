/*
 * Checks when hero 1009 uses his sword or his gun, when he is invisible, and how his thrown sword
 * flies and returns. The fixture adds two helpers: one tells whether his body and both weapons are
 * shown, the other steps the battle until a condition holds or time runs out. Most tests wait for
 * the start of a skill with them, then interrupt it or let it end, and check that he is left
 * visible and armed.
 */
#include "game/battle/actors/role1009_jero.h"

#include "engine/draw/renderer.h"
#include "game/battle/combat/weapon.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {

struct Jero : BaseTest, HeroField {
    // All three parts must be shown, so a hero who is visible but lacks a weapon counts as unseen.
    static bool IsSeen(const RoleBase& hero)
    {
        return hero.GetRoleAngleGameObj().Get<engine::SkinnedRenderer>()->IsEnabled() &&
               hero.MainWeapon()->Object().IsActive() && hero.SecondaryWeapon()->Object().IsActive();
    }
    // Makes at most seconds * 60 steps, so 2 seconds are 120, and stops early once the condition
    // holds. The condition is asked again at the end, so a change in the very last step still
    // counts, and it must have no side effects.
    bool WaitFor(float seconds, const std::function<bool()>& isThere)
    {
        for (int i = 0; i < int(seconds * 60) && !isThere(); ++i) Step();
        return isThere();
    }
};

}

TEST_F(Jero, UsesSwordForNearbyEnemies)
{
    RoleBase& hero = Hero(1009, {});
    Enemy &near = Target({0, 0, 3}), &behindHim = Target({0.5f, 0, 3.8f});
    int shots = 0;
    for (int i = 0; i < 60 * 2; ++i) {
        Step();
        // A shot in flight would be added again in each step, which does no harm because the sum
        // must stay 0.
        shots += int(Shots().size());
    }
    EXPECT_EQ(shots, 0);
    EXPECT_LT(near.CurHp(), near.MaxHp());
    EXPECT_LT(behindHim.CurHp(), behindHim.MaxHp());
    dynamic_cast<Role1009&>(hero).ShowOrHideWeapon(1, false); // Jero shoots while he has no sword
    EXPECT_TRUE(WaitFor(2, [] { return !Shots().empty(); }));
}

TEST_F(Jero, IsHiddenOnlyWhileBladesFall)
{
    for (const bool isCutShort : {false, true}) {
        RoleBase& hero = Hero(1009, {}, 10);
        Enemy& enemy = Target({0, 0, 6});
        hero.Skills().ClearBigSkillCD();
        ASSERT_TRUE(WaitFor(3, [&] { return !IsSeen(hero); }));
        EXPECT_TRUE(hero.IsInvincible());
        Wait(0.5f);
        EXPECT_LT(enemy.CurHp(), enemy.MaxHp());
        if (isCutShort) {
            The<engine::Entities>().Hide(hero);
            // The new Jero is checked without a step in between, so nothing of the hidden state
            // may be left over, not even for one frame.
            EXPECT_TRUE(IsSeen(Hero(1009, {})));
        } else {
            EXPECT_TRUE(WaitFor(5, [&] { return IsSeen(hero) && !hero.IsUsingSkill() && !hero.IsInvincible(); }));
        }
        Restart();
    }
}

TEST_F(Jero, IsVisibleAtOnceAfterVictory)
{
    // Deriving from the battle mode gives the test access to m_Verdict, so it can declare victory
    // at the moment when Jero is hidden.
    struct Mode : BattleModeBase {
        void Win() { m_Verdict.Finish(BattleFinishResultEnum::MISSION_SUCESS); }
    };
    The<BattleManager>().InitBattle(std::make_unique<Mode>());
    RoleBase& hero = Hero(1009, {}, 10);
    Target({0, 0, 6});
    hero.Skills().ClearBigSkillCD();
    ASSERT_TRUE(WaitFor(3, [&] { return !IsSeen(hero); }));
    dynamic_cast<Mode&>(The<BattleManager>().Battle()).Win();
    // After a victory he gets only two steps to reappear, not the seconds that the blades would
    // normally take.
    Step(2);
    EXPECT_TRUE(IsSeen(hero));
}

TEST_F(Jero, ThrownSwordReturns)
{
    RoleBase& hero = Hero(1009, {}, 30);
    // Once this skill is removed, it cannot be the reason why the sword disappears below.
    hero.Skills().RemoveSkill(10092);
    Enemy& enemy = Target({0, 0, 5});
    ASSERT_TRUE(WaitFor(20, [&] { return !hero.SecondaryWeapon()->Object().IsActive(); }));
    EXPECT_TRUE(hero.IsUsingSkill());
    const int hp = enemy.CurHp();
    EXPECT_TRUE(WaitFor(6, [&] { return hero.SecondaryWeapon()->Object().IsActive(); }));
    EXPECT_LT(enemy.CurHp(), hp);
    EXPECT_FALSE(hero.IsUsingSkill());
    EXPECT_FALSE(hero.Skills().IsCanUsedSkill(10094));
}

TEST_F(Jero, ThrowsSwordAtAnotherEnemyIfTheTargetDies)
{
    RoleBase& hero = Hero(1009, {}, 30);
    // The wait below only sees that some skill is running, so the two others must go or one of
    // them could end it.
    for (const int other : {10092, 10093}) hero.Skills().RemoveSkill(other);
    Enemy &target = Target({0, 0, 2}), &other = Target({0, 0, -5.5f});
    ASSERT_TRUE(WaitFor(20, [&] { return hero.IsUsingSkill(); }));
    const int hp = other.CurHp();
    // The target dies after the skill has started, so the sword has to find its new enemy while
    // the throw is under way.
    target.EnemyDie();
    Wait(1.3f);
    EXPECT_LT(other.CurHp(), hp);
}

TEST_F(Jero, WaveIgnoresDistantCrowds)
{
    RoleBase& hero = Hero(1009, {});
    Enemy& near = Target({0, 0, 3});
    std::vector<Enemy*> crowd;
    for (const float x : {-1.f, -0.3f, 0.4f, 1.f}) crowd.push_back(&Target({x, 0, -9}));
    float away = 0; // degrees by which Jero turns away from the near enemy
    for (int i = 0; i < 60 * 6; ++i) {
        // The enemy is put back in each step. Otherwise a push could move him, and Jero would have
        // a good reason to turn.
        near.Object().SetPosition({0, 0, 3});
        Step();
        // Keeps the largest angle, so even a short turn towards the crowd is noticed.
        away = std::max(away, engine::Angle(hero.GetRoleAngleGameObj().Forward(), engine::Forward));
    }
    EXPECT_LT(away, 10);
    for (const Enemy* far : crowd) EXPECT_EQ(far->HpRatio(), 1);
}
