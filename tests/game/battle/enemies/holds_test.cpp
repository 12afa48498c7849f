/*
 * Stops enemies with ice, stuns and stopped time and checks that they, their timers and their
 * projectiles stand still and then carry on where they were. Buffs start the holds, which end by
 * themselves or with RemoveBuff. The tests compare positions, clips and clip progress exactly,
 * because a held enemy may not move even a little. The last two tests let an enemy cast a chosen
 * skill and then stop or kill it, to see what becomes of the things it has sent out.
 */
#include "game/battle/combat/buffs.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/enemies/skill_field.h"

using namespace enemy_arena;

namespace {

// Buff ids. The first three end by themselves, while EndlessStop lasts until the test removes it.
constexpr int Ice = 10401, Cramp = 10807, StoppedTime = 11905, EndlessStop = 10603;

// Tests what ice, stuns and stopped time interrupt, and what continues afterwards.
struct HoldsTest : BaseTest, SkillField {
    static engine::SceneObject& Mark(const char* name, Vec3 position, engine::SceneObject* parent = nullptr)
    {
        engine::SceneObject& mark = The<engine::World>().Make(name, parent);
        mark.SetPosition(position);
        return mark;
    }
};

TEST_F(HoldsTest, WalkersContinueAfterEachHold)
{
    engine::SceneObject& round = Mark("Round", {});
    Mark("Left", {-15, 0, 0}, &round);
    Mark("Right", {15, 0, 0}, &round);
    engine::SceneObject& bait = Mark("Bait", {0, 0, 30});
    // The hero stands in the corner of the field, which ends at 40, so that no zombie leaves its
    // path to attack.
    Hero({39, 0, -39}); // the zombies do not see this hero
    for (const bool isPatrol : {true, false}) {
        for (const int buff : {Ice, Cramp, StoppedTime}) {
            SCOPED_TRACE(engine::Format("{0} by {1}", isPatrol ? "patrol" : "taunted", buff));
            const auto data = std::make_shared<EnemyData>(1101);
            if (isPatrol) data->PatrolPoint = "Round";
            Enemy& zombie = Show(data);
            Wait(6);
            if (!isPatrol) zombie.CharmEnemy(&bait);
            Wait(1);
            zombie.AddBuff(nullptr, buff);
            // The hold gets two steps to take effect before the position is noted.
            Step(2);
            const Vec3 held = zombie.Object().Position();
            Wait(1);
            EXPECT_EQ(zombie.Object().Position(), held);
            while (zombie.Has(StatusEffect::MovementStopped)) Step();
            const std::string clips = Clips(zombie, 2);
            // Walking must be the only clip after the hold. An idle or a run in between would mean
            // that the zombie had lost its path or its lure.
            EXPECT_EQ(clips, "Walk");
            EXPECT_GT(Distance(zombie.Object().Position(), held), 1);
            zombie.HideSelf(true);
            Step(3);
        }
    }
}

TEST_F(HoldsTest, StunDuringTimeStopDoesNotAnimate)
{
    Hero({0, 0, -20});
    Enemy& zombie = Show(1101, {0, 0, 10});
    Wait(5);
    zombie.AddBuff(nullptr, StoppedTime);
    const std::string clip = zombie.Body().CurrentClip();
    const float share = zombie.Body().Progress();
    // The stun comes while time is stopped. It has to be remembered without touching the clip or
    // its progress, and may show only when time goes on.
    zombie.AddBuff(nullptr, Cramp, 30);
    Wait(1);
    EXPECT_TRUE(zombie.Body().IsPaused());
    EXPECT_EQ(zombie.Body().CurrentClip(), clip);
    EXPECT_EQ(zombie.Body().Progress(), share);
    zombie.RemoveBuff(StoppedTime);
    Step(2);
    EXPECT_NE(zombie.Body().CurrentClip(), clip); // the zombie now shows the stun
    EXPECT_FALSE(zombie.Body().IsPaused());
}

TEST_F(HoldsTest, BombTimerPausesDuringTimeStop)
{
    Hero({});
    // Shows a new enemy and returns the seconds until it is gone, including the stop of the given
    // length. The first 8 s pass before the stop, so the timer is already running.
    const auto burstsAfter = [&](float stopped) {
        Enemy& shell = Show(2109, {0, 0, 9});
        const engine::Ref<Enemy> alive(&shell);
        SetHealth(shell);
        Wait(8);
        if (stopped > 0) {
            shell.AddBuff(nullptr, EndlessStop);
            Wait(stopped);
            shell.RemoveBuff(EndlessStop);
        }
        float seconds = 8 + stopped;
        // The reference becomes empty when the enemy disappears. The limit of 60 s ends the loop
        // if it does not.
        for (; alive && seconds < 60; seconds += engine::Clock::StepSeconds) Step();
        return seconds;
    };
    const float usual = burstsAfter(0);
    // Stopped time must not count for the timer, so a stop of 15 s delays the burst by the same 15
    // s.
    EXPECT_NEAR(burstsAfter(15), usual + 15, 1);
}

// Projectiles and areas of an enemy hurt no hero while their sender is stopped, and continue with the sender.
TEST_F(HoldsTest, ProjectilesStopWithTheirSender)
{
    const struct {
        int Id, Skill;
        float After; // seconds from the beginning of the cast until its projectile or area exists
    } casts[] = {{4107, 5004, 3}, {4108, 4004, 3.5f}, {4103, 8004, 3}, {4103, 8001, 2}, {3107, 30071, 1.5f}};
    for (const auto& [id, skill, after] : casts) {
        SCOPED_TRACE(skill);
        // Only the first pass creates a hero. The later ones use it again, so there is just one
        // target on the field.
        DummyHero& hero = *static_cast<DummyHero*>(Heroes.empty() ? &Hero({}) : Heroes[0]);
        Enemy& sender = Caster(id, skill);
        ASSERT_TRUE(WaitUntilCast(sender, skill));
        sender.Skills().GetSkillDataByID(skill)->Number = -1000; // so that the enemy casts only once
        Wait(after);
        EXPECT_FALSE(The<engine::Entities>().InGroup("Skill").empty());
        engine::Scope stop;
        // The game's query for stopped time now depends on this sender. The handler ends with the
        // pass, before the next sender appears.
        IsTimeStopActive.SetHandler(stop, [&sender] { return sender.IsBeStopTime(); });
        sender.AddBuff(&hero, EndlessStop);
        Step();
        // Hits from before the stop do not count, so the list is cleared only after the hold has
        // begun.
        hero.Hits.clear();
        const auto red = RedGround().size();
        Wait(8);
        EXPECT_TRUE(hero.Hits.empty());
        EXPECT_EQ(RedGround().size(), red);
        EXPECT_FALSE(The<engine::Entities>().InGroup("Skill").empty());
        sender.RemoveBuff(EndlessStop);
        // Gives the released projectiles and areas up to 20 s to finish. Attacks are prevented
        // after each second, so that nothing new enters the group.
        for (int i = 0; i < 20 && !The<engine::Entities>().InGroup("Skill").empty(); ++i) {
            Wait(1);
            PreventAttacks(sender);
        }
        EXPECT_TRUE(The<engine::Entities>().InGroup("Skill").empty());
        sender.HideSelf(true);
        Wait(1);
    }
}

TEST_F(HoldsTest, BeamsWindsAndGunsEndWithTheirSender)
{
    DummyHero& hero = Hero({});
    for (const auto& [id, skill] : {std::pair{4107, 5004}, {4108, 4004}, {4103, 8004}}) {
        Enemy& sender = Caster(id, skill);
        ASSERT_TRUE(WaitUntilCast(sender, skill));
        Wait(2);
        sender.EnemyDie();
        Wait(1.6f); // falling bombs still land after their sender's death
        // Hits up to this point are allowed. From here on, nothing that the dead sender left
        // behind may hurt the hero.
        hero.Hits.clear();
        Wait(6);
        EXPECT_TRUE(hero.Hits.empty()) << skill;
    }
}

}
