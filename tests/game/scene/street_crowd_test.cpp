#include "engine/base/random.h"
#include "engine/base/registry.h"
#include "engine/world/navigation.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/core/components.h"
#include "tests/engine/base/beat.h"

using namespace engine;

struct StreetCrowd : BaseTest {};

// Three hundred come from all sides of the real street: all arrive, nobody stands in another or in a wall, and they
// stand around the hero evenly.
TEST_F(StreetCrowd, ThreeHundredCloseInOnOneHero)
{
    The<Assets>().Mount("build/assets");
    game::RegisterComponents(The<Registry<Component>>());
    auto& world = The<World>();
    world.BeginScene("Street_01");
    world.MakeScene(*The<Assets>().LoadNow<Template>("Assets/GameMain/Scenes/Street_01.scene").Get());
    auto& hero = world.Make("hero").Add<NavAgent>();
    hero.Move({0, 0, 0.01f});
    const Vec3 middle = hero.Object().Position();

    Random dice;
    std::vector<NavAgent*> crowd;
    const SceneObject* groups = world.Find("BornPosRoot");
    ASSERT_TRUE(groups);
    for (int i = 0; i < 300; ++i) {
        const SceneObject& group = *groups->Children()[size_t(i) % groups->Children().size()];
        const Vec2 off = dice.InCircle() * 4;
        SceneObject& zombie = world.Make("zombie");
        zombie.SetPosition(group.Children()[0]->Position() + Vec3{off.X, 0, off.Y});
        crowd.push_back(&zombie.Add<NavAgent>());
        crowd.back()->SetSpeed(3);
        crowd.back()->SetStoppingDistance(1);
    }
    const auto overlaps = [&] {
        int pairs = 0;
        for (size_t i = 0; i < crowd.size(); ++i) {
            for (size_t j = 0; j < i; ++j)
                pairs += Distance(crowd[i]->Object().Position(), crowd[j]->Object().Position()) < 0.57f;
        }
        return pairs; // two radii are 0.6
    };
    int most = 0;
    for (int step = 0; step < 2400; ++step) {
        for (size_t i = size_t(step) % 10; i < crowd.size(); i += 10) crowd[i]->SetDestination(middle);
        Frame();
        world.Physics(Clock::Step);
        if (step >= 1800 && step % 20 == 0) most = std::max(most, overlaps());
    }
    EXPECT_EQ(most, 0) << "pairs of figures in one place";
    int sides[8]{};
    for (const NavAgent* one : crowd) {
        const Vec3 place = one->Object().Position(), off = place - middle;
        EXPECT_LT(Length(off), 8);
        const auto ground = The<Navigation>().Nearest(place, 0.5f);
        ASSERT_TRUE(ground);
        EXPECT_LT(Distance(ground->Level(), place.Level()), 0.01f) << "in a wall";
        if (Length(off) < 4) ++sides[int((Yaw(off) + 360) / 45) % 8];
    }
    for (const int side : sides) EXPECT_NEAR(side, 17, 5); // as many as fit into an eighth of four metres
}
