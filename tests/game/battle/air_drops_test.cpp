#include "engine/base/clock.h"
#include "game/battle/population/air_drops.h"
#include "game/data/rows/drops.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;

namespace {

struct AirDropGame : BattleGame {
    explicit AirDropGame(bool hasPicture = false) : BattleGame(1, hasPicture)
    {
        if (!hasPicture) Stage(1, Two);
        Fight(1011);
    }
    // One crate with this in it, right now.
    static void Drop(int what, AirDropBoxType boxType)
    {
        const_cast<DRAirDropStrategy&>(GetDRAirDropStrategy(1)).AirDropRefreshLib = {{{what, 100}}};
        const_cast<DRAirDropStrategy&>(GetDRAirDropStrategy(1)).IntervalTime = {0};
        const_cast<DRAirDropStrategy&>(GetDRAirDropStrategy(1)).BoxType = int(boxType);
        Battle().AirDrops().StartCreateAirDrop(1);
    }
    static GuidePoints Arrows() { return Battle().AirDrops().GetCurrentAirDropPositionDict(); }
    static std::vector<RoleBase*> Heroes() { return Battle().BattleRoleGroup().GetAllAliveRoles(); }
    static int Strength()
    {
        int strength = 0;
        for (const RoleBase* hero : Heroes()) strength += hero->GetRoleData().RoleAttrStrengthLevel;
        return strength;
    }
    static void Go(Vec3 there) { Battle().BattleRoleGroup().AllRoleChangePosition(there); }
};

}

TEST(AirDrops, StrengthWaitsUntilSomebodyComesNear)
{
    AirDropGame game;
    AirDropGame::Drop(10101, AirDropBoxType::AirDropAutoBox);
    ASSERT_TRUE(game.RunUntil([] { return !AirDropGame::Arrows().empty(); }));
    const Vec3 there = AirDropGame::Arrows().front().Place;
    EXPECT_GT(Distance(there, The<BattleManager>().GetMainRole()->Object().Position()), 8);
    game.Run(4);
    EXPECT_EQ(AirDropGame::Strength(), 0);
    AirDropGame::Go(there + Vec3{0, 0, 3});
    EXPECT_TRUE(game.RunUntil([] { return AirDropGame::Strength() == 1 && AirDropGame::Arrows().empty(); }, 5));
}

TEST(AirDrops, AHelicopterBringsBackWhoFell)
{
    AirDropGame game;
    const auto open = [&] {
        AirDropGame::Drop(10401, AirDropBoxType::AirDropTriggerBox);
        if (!game.RunUntil([] { return !AirDropGame::Arrows().empty(); })) return;
        game.Run(2);
        EXPECT_FALSE(AirDropGame::Arrows().empty()) << "nobody has touched it";
        AirDropGame::Go(AirDropGame::Arrows().front().Place);
        EXPECT_TRUE(game.RunUntil([] { return AirDropGame::Arrows().empty(); }, 3));
    };
    open(); // all stand: there is nothing in it
    game.Run(4);
    EXPECT_TRUE(The<engine::Entities>().InGroup("Drop").empty());
    The<game::Test::TestComponent>().IsRoleInvincible = false;
    AirDropGame::Heroes().at(1)->GetRoleData().EmtyHP();
    game.RunUntil([] { return AirDropGame::Heroes().size() == 1; });
    open();
    EXPECT_TRUE(game.RunUntil([] { return AirDropGame::Heroes().size() == 2; }, 15));
    The<game::Test::TestComponent>().IsRoleInvincible = true;
}

// What a player sees of them, as build/pictures/drop_….png.
TEST(AirDrops, ArePictures)
{
    AirDropGame game(true);
    game.Run(6);
    const auto drop = [&game](int what, AirDropBoxType boxType) {
        AirDropGame::Drop(what, boxType);
        game.RunUntil([] { return !AirDropGame::Arrows().empty(); });
        return AirDropGame::Arrows().front().Place;
    };
    Vec3 there = drop(20101, AirDropBoxType::AirDropTriggerBox);
    AirDropGame::Go(there + Vec3{0, 0, -4});
    game.Run(2);
    game.Picture("drop_waits");
    AirDropGame::Go(there);
    EXPECT_TRUE(game.RunUntil([] { return AirDropGame::Arrows().empty(); }, 5));
    for (const auto& [what, name] :
         {std::pair{20101, "frost"}, {20201, "time"}, {20301, "bomb"}, {20401, "team"}, {10101, "strength"}}) {
        there = drop(what, AirDropBoxType::AirDropAutoBox);
        AirDropGame::Go(there + Vec3{0, 0, -3});
        game.Run(0.7f);
        game.Picture(Format("drop_{0}_lies", name));
        AirDropGame::Go(there);
        game.Run(1.1f);
        game.Picture(Format("drop_{0}_works", name));
        EXPECT_TRUE(game.RunUntil([] { return AirDropGame::Arrows().empty(); }, 6)) << name;
        game.Run(3);
    }

    AirDropGame::Heroes().at(1)->GetRoleData().EmtyHP();
    game.RunUntil([] { return AirDropGame::Heroes().size() == 1; });
    there = drop(10401, AirDropBoxType::AirDropAutoBox);
    AirDropGame::Go(there + Vec3{0, 0, -3});
    for (const float seconds : {1.f, 2.f, 1.5f, 1.2f, 0.8f, 0.7f}) {
        game.Run(seconds);
        game.Picture(Format("drop_revival_{0}", int(The<engine::Clock>().Game() * 10)));
    }
}
