#include "game/battle/skills/enemy/enemy_skill.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/enemies/enemy_field.h"

using namespace enemy_arena;
using engine::Vec3;

namespace {

struct SetTrial : EnemySkillBaseAction {
    void OnStart() override
    {
        SkillId = 1001;
        EnemySkillBaseAction::OnStart();
        SetSkillTime(1);
    }
};

// A skill that disables its caster for one second and records when its steps run.
struct Trial : EnemySkill<SetTrial> {
    static inline std::string Log;
    static inline int Steps = 0;
    static inline std::vector<int> Beats;

    void Plan() override
    {
        Steps = 0;
        Beats.clear();
        Log.clear();
        Hold(StatusEffect::Inactive);
        At(0, [] { Log += "a"; });
        At(0.5f, [] { Log += "b"; });
        At(0.5f, Strike{.ForwardOffset = 1});
        Every(0.2f, 0.1f, 0.6f, [] { Beats.push_back(Steps); });
        During(0.2f, 0.4f, Lunge{.Speed = 5, .TurnSpeed = 5});
        During(0, 2, [] { ++Steps; });
    }
};

struct SkillPlanTest : BaseTest, EnemyField {
    Enemy& Cast() // shows a samurai that casts Trial once
    {
        The<engine::Tasks>().Add<SetTrial, Trial>();
        Enemy& samurai = Show(4102, {0, 0, 3});
        samurai.ShowRenderer(true);
        samurai.EnableBTree(false);
        samurai.BTree().Install(engine::ReadTree(R"({"variables": {"LockTarget": null}, "tree": [
            {"SetTrial": {"LockTarget": "$LockTarget"}, "as": "set"}, {"Trial": "@set"}, {"wait": 99}]})"));
        samurai.BTree().Set("LockTarget", Target(&Heroes[0]->Object()));
        samurai.BTree().Start();
        return samurai;
    }
};

TEST_F(SkillPlanTest, StepsRunAtTheirTimes)
{
    DummyHero& hero = Hero({0, 0, 0});
    Enemy& samurai = Cast();
    samurai.Object().SetForward({1, 0, 0}); // turned aside: the skill must turn him to the hero again
    Step(2);
    EXPECT_EQ(Trial::Log, "a");
    EXPECT_FALSE(samurai.IsActive());
    Wait(1.1f);
    EXPECT_TRUE(samurai.IsActive());
    EXPECT_EQ(Trial::Log, "ab");
    EXPECT_EQ(Trial::Beats, (std::vector{6, 18, 30})); // the steps run at 0.1, 0.3 and 0.5 s
    EXPECT_EQ(hero.Hits.size(), 1u);
    EXPECT_NEAR(float(Trial::Steps), 60, 2);
    // The skill moved the samurai for 0.2 seconds at 5 metres per second.
    EXPECT_NEAR(Distance(samurai.Object().Position(), {0, 0, 3}), 1, 0.1f);
}

TEST_F(SkillPlanTest, EndedSkillReleasesCaster)
{
    Hero({0, 0, 0});
    for (int tenths = 0; tenths < 12; ++tenths) {
        Enemy& samurai = Cast();
        Wait(float(tenths) / 10);
        samurai.BTree().Stop();
        EXPECT_TRUE(samurai.IsActive()) << tenths;
        samurai.HideSelf(true);
        Step(2);
    }
}

}
