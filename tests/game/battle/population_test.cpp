/*
 * Checks the rules for enemy spawns, hero formations and HUD numbers without playing a battle. The
 * wave tests give WaveRunner a set of lambdas that append what it does to a string. They let time
 * pass with Run and then compare that string, so both order and timing are tested. The spawn point
 * tests share one fixed row of points, and the HUD tests feed values straight into the bar, the
 * fly texts and the number formatter. Expected strings depend on the exact sequence of calls, so
 * moving a Run or Refill changes what the later lines must see.
 */
#include "engine/base/random.h"
#include "game/battle/hud/fly_text_controller.h"
#include "game/battle/hud/hp_controller.h"
#include "game/battle/hud/report_panel.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/spawn_points.h"
#include "game/battle/population/wave_runner.h"
#include "tests/engine/base/base_test.h"

using namespace game;
using engine::The;

namespace {

struct PopulationTest : BaseTest {
    // "far" is enabled before "near", yet the tests expect the points from 10 to 50 in ascending
    // order. The group "unused" is added but not enabled, so x = 12 must not turn up in a result.
    // Enabling a name without points must do no harm.
    static SpawnPoints Line() // spawn points in a line, one every 10 m
    {
        SpawnPoints points;
        points.Add("near", {{10, 0, 0}, {20, 0, 0}});
        points.Add("unused", {{12, 0, 0}});
        points.Add("far", {{30, 0, 0}, {40, 0, 0}, {50, 0, 0}});
        points.EnableGroup("far");
        points.EnableGroup("near");
        points.EnableGroup("not in this scene");
        return points;
    }
};

// Cuts the coordinates to whole metres, which loses nothing for the points used here. Each number
// is followed by a space, so the expected strings end with one, and an empty list gives "".
std::string XPositions(const std::vector<Vec3>& points)
{
    std::string text;
    for (const Vec3& point : points) text += std::to_string(int(point.X)) + " ";
    return text;
}

TEST_F(PopulationTest, RushUsesNearestDistantPoints)
{
    const SpawnPoints points = Line();
    EXPECT_EQ(XPositions(points.Usable()), "10 20 30 40 50 ");
    // Distances are measured from the origin. The point at 10 is nearer than 15 m and drops out,
    // and 20 and 30 are the nearest two of the rest.
    EXPECT_EQ(XPositions(points.NearestBeyond({}, 15, 2)), "20 30 ");
    EXPECT_EQ(XPositions(points.NearestBeyond({}, 20, 2)), "30 40 "); // a point at exactly 20 m is too near
    EXPECT_EQ(XPositions(points.NearestBeyond({}, 15, 5)), "");       // empty: fewer than 5 points are beyond 15 m
    EXPECT_EQ(XPositions(points.NearestBeyond({}, 15, 0)), "");
}

TEST_F(PopulationTest, EmptyRingFallsBackToAnyPoint)
{
    const SpawnPoints points = Line();
    int inside = 0;
    for (int i = 0; i < 200; ++i) {
        // If both limits were outside the ring, it would be empty here. The fallback would then
        // sooner or later return 10, 40 or 50 and fail the check.
        const float always = points.RandomInRing({}, 20, 30, 100).X;
        EXPECT_TRUE(always == 20 || always == 30) << always;
        // no point is in the ring, so any point is returned
        const float empty = points.RandomInRing({}, 21, 29, 100).X;
        // Only the fallback can return 10, as it lies well outside the ring from 21 to 29. With
        // five usable points and an even choice, about 40 of the 200 draws give 10, so the limit
        // of 10 below leaves ample room for chance.
        inside += empty == 10;
    }
    EXPECT_GT(inside, 10);
    // Without any point there is nothing to fall back to, and the result is the zero vector.
    EXPECT_EQ(SpawnPoints().RandomInRing({}, 1, 2, 100), Vec3());

    const std::vector<Vec3> three{{1, 0, 0}, {2, 0, 0}, {3, 0, 0}};
    // Asking for as many points as there are must return each of them once. The order is random,
    // so the result is sorted before it is compared.
    std::vector<Vec3> spread = SpawnPoints::RandomPoints(three, 3);
    std::sort(spread.begin(), spread.end(), [](Vec3 a, Vec3 b) { return a.X < b.X; });
    EXPECT_EQ(XPositions(spread), "1 2 3 ");
    // Five points are wanted but only three exist, so some have to be used more than once. The
    // caller still gets the number it asked for.
    EXPECT_EQ(SpawnPoints::RandomPoints(three, 5).size(), 5u);
}

TEST_F(PopulationTest, WavesStartEarlyIfFieldIsEmpty)
{
    EnemyPlan plan;
    // The first entry belongs to the group that StartFirstGroup spawns, so the timed waves begin
    // with the second one. That wave has two normal enemies and one elite within 3 s, followed by
    // a pause of 10 s. Its last value, 2, is the one reported as BornPoints.
    plan.Waves = {{5}, {2, 1, 3, 0, 10, 0, 2}, {1, 0, 1, 0, 10, 0, 0}, {1, 0, 1, 0, 0, 0, 0}};
    plan.NormalLibraries = {{}, {{1101, 100}}, {{1102, 100}}, {}};
    plan.EliteLibraries = {{}, {{3101, 100}}, {}, {}};
    std::string reported;
    bool isFull = false;
    WaveRunner::Policy policy;
    policy.IsFull = [&] { return isFull; };
    policy.IsOver = [] { return false; };
    policy.OnWaveBegin = [&](const Wave& wave) { reported += "(" + std::to_string(wave.BornPoints) + ")"; };
    // The remainder turns both 1101 and 3101 into 101, so two normal enemies and one elite read as
    // "101 101 101".
    policy.Create = [&](int id, const auto&) { reported += std::to_string(id % 1000) + " "; };
    policy.OnMissing = [&](const std::string&) { reported += "- "; };
    policy.FindPoints = [](int) { return std::vector<Vec3>(); };
    WaveRunner waves(plan, policy);
    // Returns the text and empties it, so each check sees only what has happened since the
    // previous one.
    const auto takeReported = [&] { return std::exchange(reported, ""); };

    isFull = true;
    waves.StartCreateEnemyByFightTime();
    // The request is made while the field is full. It must be kept, because the Refill below is
    // expected to start this very wave.
    Run(20);
    EXPECT_EQ(takeReported(), ""); // the maximum number of enemies is reached: the wave starts later
    isFull = false;
    waves.Refill();
    // The first enemy appears within the call itself, before any time has passed. The other two
    // follow at 1 s and 2 s.
    EXPECT_EQ(takeReported(), "(2)101 ");
    Run(1.5f);
    waves.Refill(); // no effect: the wave is still spawning
    EXPECT_EQ(takeReported(), "101 ");
    // The wave is now 3.5 s old. Its 3 s of spawning are over and the pause of 10 s has begun,
    // which is when Refill may start the next wave.
    Run(2);
    EXPECT_EQ(takeReported(), "101 ");
    waves.Refill(); // starts the next wave early, during the pause between two waves
    EXPECT_EQ(takeReported(), "(0)102 ");
    // The second wave takes 1 s to spawn and then pauses for 10 s. After 10.5 s nothing new may
    // have begun, and the next second passes the mark of 11 s.
    Run(10.5f);
    EXPECT_EQ(takeReported(), "");
    Run(1);
    EXPECT_EQ(takeReported(), "(0)- "); // the last wave has no library, so its enemy is reported as missing
    EXPECT_FALSE(waves.HasMoreWaves());
}

// The first wave exists from the start. Starting the next wave late, early or twice must not lose any enemy.
TEST_F(PopulationTest, StartedWavesSpawnCompletely)
{
    EnemyPlan plan;
    plan.Waves = {{5, 0, 0, 0, 0, 0, 3}, {4, 0, 4, 0, 10}, {2, 0, 1}};
    plan.NormalLibraries = {{{1101, 100}}, {{1102, 100}}, {{1103, 100}}};
    std::string reported;
    // Starts at -1, a value that no request for points would leave behind. A final 0 therefore
    // shows that FindPoints was called.
    int spawnPoints = -1;
    WaveRunner waves(plan, {.IsFull = [] { return false; },
                            .IsOver = [] { return false; },
                            .OnWaveBegin = [](const Wave&) {},
                            .Create = [&](int id, const auto&) { reported += std::to_string(id % 10); },
                            .OnMissing = [](const std::string&) {},
                            .FindPoints = [&](int n) { return std::vector<Vec3>(size_t(spawnPoints = n)); }});
    waves.Reset();
    waves.Refill(); // no effect before the first call of StartCreateEnemyByFightTime
    Run(5);
    EXPECT_EQ(reported, "");
    EXPECT_FALSE(waves.HasPendingSpawns());
    waves.StartCreateEnemyByFightTime();
    // Four enemies in 4 s means one per second, at 0, 1, 2 and 3 s. The second start at 1.4 s must
    // not restart the wave, so 2.8 s give exactly "222".
    Run(1.4f);
    waves.StartCreateEnemyByFightTime();
    Run(1.4f);
    EXPECT_EQ(reported, "222");
    Run(2);
    waves.StartCreateEnemyByFightTime(); // ends the pause between two waves early
    // The last wave spawns two enemies within 1 s, so both are there after 2 s. The fourth "2"
    // came before the pause was cut short.
    Run(2);
    EXPECT_EQ(reported, "222233");
    waves.StartFirstGroup(); // spawns the five enemies of the first group, one after another
    Run(1);
    EXPECT_EQ(reported, "22223311111");
    EXPECT_EQ(spawnPoints, 0); // the first group has no spawn points of its own
    EXPECT_FALSE(waves.HasPendingSpawns());
}

TEST_F(PopulationTest, TimedWavesWaitOnlyForRoom)
{
    EnemyPlan plan;
    plan.Waves = {{1}, {1, 0, 1, 0, 5}, {1, 0, 1}};
    plan.NormalLibraries = {{}, {{1101, 100}}, {{1102, 100}}};
    // Switches off the early start that the first wave test relies on. Only the timer and the
    // limit on enemies decide now.
    plan.IsNeedActiveEnemyLessLimitCreateEnemy = false;
    std::string reported;
    bool isFull = true;
    WaveRunner waves(plan, {.IsFull = [&] { return isFull; },
                            .IsOver = [] { return false; },
                            .OnWaveBegin = [](const Wave&) {},
                            .Create = [&](int id, const auto&) { reported += std::to_string(id % 1000) + " "; },
                            .OnMissing = [](const std::string&) {},
                            .FindPoints = [](int) { return std::vector<Vec3>(); }});
    waves.StartCreateEnemyByFightTime();
    Run(3);
    EXPECT_EQ(reported, "");
    isFull = false;
    Run(2);
    waves.Refill(); // no effect: this plan ignores how many enemies are left
    EXPECT_EQ(reported, "101 ");
    // The first wave needs 1 s plus a pause of 5 s. Since there was room, 2 + 5 = 7 s have passed,
    // so the second wave has started by its timer alone.
    Run(5);
    EXPECT_EQ(reported, "101 102 ");
}

TEST_F(PopulationTest, FormationDependsOnTeamSize)
{
    // Places the team around (10, 0, 10) and prints X and Z, rounded to one decimal place.
    const auto points = [](int n) {
        std::string text;
        for (const Vec3& p : BattleRoleGroupBase::GetRoleResetPointList(n, {10, 0, 10}, {0, 0, 1}, {1, 0, 0}))
            text += Format("{0:F1},{1:F1} ", p.X, p.Z);
        return text;
    };
    EXPECT_EQ(points(0), "");
    // The first hero stands on the centre itself, the other two 0.8 m to either side along X.
    EXPECT_EQ(points(3), "10.0,10.0 10.8,10.0 9.2,10.0 ");
    EXPECT_EQ(points(5), "10.0,10.0 10.8,10.8 9.2,10.8 10.8,9.2 9.2,9.2 ");
    // A larger team keeps the square of five and adds one hero 2.4 m in front and one 1.2 m
    // behind. The order matters, as the first five places must stay the same.
    EXPECT_EQ(points(7), points(5) + "10.0,12.4 10.0,8.8 ");
    for (int n = 0; n < 8; ++n) EXPECT_EQ(int(BattleRoleGroupBase::GetInitRoleResetPointOffsetList(n).size()), n);
}

// ---- HUD

TEST_F(PopulationTest, BossBarHasFiveLayers)
{
    struct Case {
        int Hp, Full;
        float Lost;
    };
    // With 1000 health a layer holds 200. At 950 five layers remain, and the top one has lost 50 /
    // 200 = 0.25. At exactly 800 four full layers remain rather than a fifth, empty one. At 1 the
    // last layer has lost 199 / 200 = 0.995. Values below 0 or above the maximum are limited.
    for (const Case& testCase :
         {Case{1000, 5, 0}, {950, 5, 0.25f}, {800, 4, 0}, {1, 1, 0.995f}, {0, 0, 0}, {-5, 0, 0}, {1200, 5, 0}}) {
        const BossLayers layers = BossLayers::Of(testCase.Hp, 1000);
        EXPECT_EQ(layers.Remaining, testCase.Full) << testCase.Hp;
        EXPECT_NEAR(layers.Lost, testCase.Lost, 1e-5f) << testCase.Hp;
    }
    // A maximum of 0 must give no layers instead of a division by zero.
    EXPECT_EQ(BossLayers::Of(0, 0).Remaining, 0);
}

TEST_F(PopulationTest, BarsHideWhenFullAndShowAtOnce)
{
    HPController bar;
    const auto wait = [&](float seconds) {
        // Adding 0.5 rounds to the nearest step, so a product just below a whole number does not
        // lose one.
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) bar.Step(1 / 60.f);
    };
    bar.InitHp(100);
    EXPECT_FALSE(bar.IsWorthShowing());
    bar.UpdateHp(80);
    wait(0.1f);
    EXPECT_TRUE(bar.IsWorthShowing());
    EXPECT_FLOAT_EQ(bar.HpShare(), 0.8f);
    EXPECT_GT(bar.RecentHpShare(), 0.85f); // the bar of lost health follows slowly
    // At full health the bar stays for about 2 s before it hides: it is still there after 1.9 s
    // and gone after 2.1 s.
    bar.UpdateHp(100);
    wait(1.9f);
    EXPECT_TRUE(bar.IsWorthShowing());
    bar.UpdateHp(99); // hurt again just before the bar would hide
    // Full health was reached 2.4 s ago by now. The bar is still visible only because the new hit
    // stopped the countdown.
    wait(0.5f);
    EXPECT_TRUE(bar.IsWorthShowing());
    bar.UpdateHp(100);
    wait(2.1f);
    EXPECT_FALSE(bar.IsWorthShowing());
    // The shield enlarges the scale: 100 health and 25 shield make 125, so health alone fills 100
    // / 125 = 0.8 and both together fill the bar.
    bar.UpdateShield(25);
    wait(0.1f);
    EXPECT_TRUE(bar.IsWorthShowing());
    EXPECT_FLOAT_EQ(bar.HpShare(), 0.8f);
    EXPECT_FLOAT_EQ(bar.HpAndShieldShare(), 1);
    bar.InitHp(0);
    EXPECT_EQ(bar.HpShare(), 0);
}

TEST_F(PopulationTest, SevenHitsShowSixNumbersOneByOne)
{
    FlyTextController texts;
    // All seven arrive before the first Update, so they have to queue. The seventh finds no room
    // and is dropped.
    for (int i = 1; i <= 7; ++i) texts.AddFlyText({FlyTextTypeEnum::REDUCE, "#FFFFFF", i});
    texts.AddFlyText({FlyTextTypeEnum::ADD, "#5fcf79", 50}); // healing is shown at the same time as damage
    std::string shown;
    // 120 steps are 2 s. A seventh number would be due at 0.7 s, so its absence is not caused by
    // stopping too soon.
    for (int step = 0; step < 120; ++step) {
        texts.Update(1 / 60.f, [&](const FlyTextData& text) {
            shown += Format("{0}@{1:F1} ", text.Number, float(step + 1) / 60);
        });
    }
    EXPECT_EQ(shown, "50@0.1 1@0.1 2@0.2 3@0.3 4@0.4 5@0.5 6@0.6 ");
}

TEST_F(PopulationTest, LargeDamageIsShortened)
{
    // 100000 is still written out, while 123456 is shortened. The last value does not fit into 32
    // bits, hence the 64-bit type.
    const std::pair<int64_t, const char*> cases[] = {
        {9999, "9999"}, {100000, "100000"}, {123456, "123K"}, {25000000, "25M"}, {30000000000, "30B"}};
    for (const auto& [damage, text] : cases) EXPECT_EQ(BattleFormBattleReportPanel::ShortForm(damage), text);
}

}
