/*
 * Plays battles to check supply crates, the helicopter that brings back dead heroes, and the items
 * and coins on the ground. AirDropGame starts a battle and forces a chosen crate by editing the
 * strategy row just before the drop begins; ItemGame adds the battle items. The tests then move
 * the team or kill heroes, let the game run until a condition holds or a time has passed, and look
 * at the living heroes, the guide points and the entities in the group "Drop". Crates, their
 * contents and found items share that group, so its size counts them all.
 */
#include "engine/motion/animator.h"
#include "engine/world/world.h"
#include "game/battle/population/air_drops.h"
#include "game/battle/population/battle_item.h"
#include "game/battle/population/battle_special_reward.h"
#include "game/battle/population/role_events.h"
#include "game/battle/queries.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/drops.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/data/put_rows.h"

using namespace battles;

namespace {

struct AirDropGame : BattleGame {
    AirDropGame()
    {
        SetBattleRow(1, TwoWaves);
        Fight(1011);
    }
    // Drops one crate with this content at once.
    static void Drop(int contentId, AirDropBoxType boxType)
    {
        // Edits the row that StartCreateAirDrop(1) uses. A single entry leaves no choice of
        // content, and the interval 0 leaves no wait. A later Drop overwrites these values.
        DRAirDropStrategy& strategy = Edit(GetDRAirDropStrategy(1));
        strategy.AirDropRefreshLib = {{{contentId, 100}}};
        strategy.IntervalTime = {0};
        strategy.BoxType = int(boxType);
        Battle().AirDrops().StartCreateAirDrop(1);
    }
    // These are the points to which the team is guided, not the crates themselves: a landed crate
    // that is useless at the moment has no point.
    static GuidePoints CratePoints() { return Battle().AirDrops().GetCurrentAirDropPositionDict(); }
    static Roles Heroes() { return Battle().BattleRoleGroup().GetAllAliveRoles(); }
    // Adds up the living heroes only, so the level of a dead hero is missing from the sum until he
    // is revived.
    static int Strength()
    {
        int strength = 0;
        for (const RoleBase* hero : Heroes()) strength += hero->GetRoleData().RoleAttrStrengthLevel;
        return strength;
    }
    static void MoveTeam(Vec3 position) { Battle().BattleRoleGroup().AllRoleChangePosition(position); }
};

}

TEST(AirDrops, StrengthCrateWaitsUntilHeroIsNear)
{
    AirDropGame game;
    AirDropGame::Drop(10101, AirDropBoxType::AirDropAutoBox);
    ASSERT_TRUE(game.RunUntil([] { return !AirDropGame::CratePoints().empty(); }));
    const Vec3 position = AirDropGame::CratePoints().front().Position;
    // The crate must land away from the team. Otherwise the following wait could not show that it
    // needs a hero nearby.
    EXPECT_GT(Distance(position, The<BattleManager>().GetMainRole()->Object().Position()), 8);
    game.Run(4);
    EXPECT_EQ(AirDropGame::Strength(), 0);
    AirDropGame::MoveTeam(position + Vec3{0, 0, 3});
    EXPECT_TRUE(game.RunUntil([] { return AirDropGame::Strength() == 1 && AirDropGame::CratePoints().empty(); }, 5));
}

// A strength bonus belongs to the hero to whom it flies, even if he dies before it reaches him.
TEST(AirDrops, StrengthReachesChosenHeroAfterRevival)
{
    AirDropGame game;
    // The index counts living heroes, so it is looked up again at each use. After the death of
    // hero 1, index 0 still means the survivor.
    const auto level = [](int hero) -> int& {
        return AirDropGame::Heroes().at(size_t(hero))->GetRoleData().RoleAttrStrengthLevel;
    };
    level(0) = GameConfig().BATTLE_ATTR_STRENGTH_MAX_LEVEL; // full strength: the bonus must fly to the other hero
    AirDropGame::Drop(10101, AirDropBoxType::AirDropAutoBox);
    ASSERT_TRUE(game.RunUntil([] { return !AirDropGame::CratePoints().empty(); }));
    const Vec3 box = AirDropGame::CratePoints().front().Position.Horizontal();
    AirDropGame::MoveTeam(box + Vec3{0, 0, 5});
    const auto props = [] { return BattleGame::FindEntities<AirDropProp_StrengthAttrs>("Drop"); };
    const auto isFlying = [&] {
        // Heights are ignored, because rising or falling above the crate is not yet a flight to a
        // hero.
        return !props().empty() && Distance(props()[0]->Object().Position().Horizontal(), box) > 0.3f;
    };
    ASSERT_TRUE(game.RunUntil(isFlying, 10));
    RoleBase* chosen = AirDropGame::Heroes().at(1);
    // Kept because the dead hero leaves the list of living heroes; after the revival he is found
    // again by this id.
    const int id = chosen->GetRoleData().TypeId;
    chosen->GetRoleData().EmtyHP();
    game.RunUntil([] { return AirDropGame::Heroes().size() == 1; });
    // The survivor could use the bonus from now on. That his level stays 0 shows that the bonus
    // does not change its target.
    level(0) = 0;
    game.Run(7); // until the dead hero's body is removed
    EXPECT_EQ(level(0), 0);
    // The bonus still exists and waits for its hero.
    EXPECT_EQ(props().size(), 1u);
    // Revives him where the bonus waits, so that it can reach him.
    Fire(BattleRoleReviveRequestEventArgs{.RevivePosition = props()[0]->Object().Position().Horizontal()});
    EXPECT_TRUE(game.RunUntil([] { return AirDropGame::Strength() == 1; }, 10));
    EXPECT_EQ(The<BattleManager>().GetRoleById(id)->GetRoleData().RoleAttrStrengthLevel, 1);
}

TEST(AirDrops, HelicopterRevivesDeadHero)
{
    AirDropGame game;
    // Lands a crate that is of use only if a hero is dead, and returns its position. With everyone
    // alive it must lie there without a guide point.
    const auto land = [&] {
        AirDropGame::Drop(10401, AirDropBoxType::AirDropTriggerBox);
        game.RunUntil([] { return !BattleGame::FindEntities<AirDropBox>("Drop").empty(); });
        game.Run(2);
        EXPECT_TRUE(AirDropGame::CratePoints().empty()) << "no hero is dead: useless";
        return BattleGame::FindEntities<AirDropBox>("Drop").at(0)->Object().Position();
    };
    AirDropGame::MoveTeam(land());
    game.Run(4);
    // Touched while nobody is dead, the crate disappears and leaves nothing behind.
    EXPECT_TRUE(The<engine::Entities>().InGroup("Drop").empty());
    const Vec3 box = land();
    The<game::Test::TestComponent>().IsRoleInvincible = false;
    AirDropGame::Heroes().at(1)->GetRoleData().EmtyHP();
    // The crate landed before the hero died. His death alone must make it useful and give it a
    // guide point.
    ASSERT_TRUE(game.RunUntil([] { return !AirDropGame::CratePoints().empty(); }, 3));
    AirDropGame::MoveTeam(box);
    EXPECT_TRUE(game.RunUntil([] { return AirDropGame::CratePoints().empty(); }, 3));
    const auto ring = [] {
        const auto props = BattleGame::FindEntities<AirDropProp_ReviveRole>("Drop");
        // Gives an empty name while there is no ring, so the conditions below can be asked before
        // it appears.
        return props.empty() ? engine::Name() : props[0]->Object().FindInChildren<engine::Animator>()->State();
    };
    EXPECT_TRUE(game.RunUntil([&] { return ring() == "Open"; }, 5));
    EXPECT_TRUE(game.RunUntil([&] { return ring() == "Close"; }, 5)) << "the helicopter has arrived";
    EXPECT_TRUE(game.RunUntil([] { return AirDropGame::Heroes().size() == 2; }, 15));
    The<game::Test::TestComponent>().IsRoleInvincible = true;
}

// The last hero dies while a helicopter is called for another one. If it cannot be loaded, the defeat still comes.
TEST(AirDrops, DefeatWaitsForHelicopter)
{
    for (const bool doesArrive : {true, false}) {
        SCOPED_TRACE(doesArrive);
        AirDropGame game;
        AirDropGame::Heroes().at(1)->GetRoleData().EmtyHP();
        ASSERT_TRUE(game.RunUntil([] { return AirDropGame::Heroes().size() == 1; }));
        // The team is not sent to this crate; its ring must appear without that.
        AirDropGame::Drop(10401, AirDropBoxType::AirDropAutoBox);
        ASSERT_TRUE(
            game.RunUntil([] { return !BattleGame::FindEntities<AirDropProp_ReviveRole>("Drop").empty(); }, 10));
        // From now on no hero is alive. The helicopter on its way is all that holds back the
        // defeat.
        AirDropGame::Heroes().at(0)->GetRoleData().EmtyHP();
        const auto helicopter = [] { return BattleGame::FindEntities<AirDropHelicopter>("Drop"); };
        ASSERT_TRUE(game.RunUntil([&] { return !helicopter().empty(); }, 3));
        // Hiding the helicopter takes the place of one that fails to load, so nobody can be
        // revived.
        if (!doesArrive) The<engine::Entities>().Hide(*helicopter()[0]);
        game.Run(8);
        // Either one hero is back and the battle goes on, or nobody is and the battle has ended.
        EXPECT_EQ(AirDropGame::Heroes().size(), doesArrive ? 1u : 0u);
        EXPECT_EQ(The<BattleManager>().IsBattleFinish(), !doesArrive);
    }
}

// The battle is won while a hero descends on his rope: he does not join the winners any more. If he has just landed,
// he has his own position in the last picture.
TEST(AirDrops, NobodyJoinsAfterVictory)
{
    for (const bool hasLanded : {false, true}) {
        SCOPED_TRACE(hasLanded);
        AirDropGame game;
        AirDropGame::Heroes().at(1)->GetRoleData().EmtyHP();
        game.Run(0.5f);
        Fire(BattleRoleReviveRequestEventArgs{.RevivePosition = AirDropGame::Heroes()[0]->Object().Position()});
        game.Run(1);
        // Without this wait the hero is still on his rope when the victory comes.
        if (hasLanded) game.RunUntil([] { return AirDropGame::Heroes().size() == 2; });
        game.Battle().BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
        // Requests that arrive after the victory must neither bring a hero nor make one stronger.
        Fire(BattleRoleReviveRequestEventArgs{});
        Fire(BattleRoleComposeRequestEventArgs{.RoleId = 1001, .ComposeLevelAfter = 1});
        game.Run(6);
        const Roles heroes = AirDropGame::Heroes();
        EXPECT_EQ(AirDropGame::Strength(), 0);
        // A hero who was still descending must not remain as an extra entity beside the living
        // ones.
        EXPECT_EQ(BattleGame::FindEntities<RoleBase>("Player").size(), heroes.size());
        ASSERT_EQ(heroes.size(), hasLanded ? 2u : 1u);
        if (!hasLanded) continue;
        // The landed hero must not stand in the same place as the other one.
        EXPECT_GT(Distance(heroes[0]->Object().Position(), heroes[1]->Object().Position()), 1);
        EXPECT_FALSE(heroes[1]->IsActive());
    }
}

TEST(AirDrops, TwoCratesCallOneHelicopterForOneDeadHero)
{
    AirDropGame game;
    AirDropGame::Heroes().at(1)->GetRoleData().EmtyHP();
    ASSERT_TRUE(game.RunUntil([] { return AirDropGame::Heroes().size() == 1; }));
    // Both crates fall while the same hero is dead, so both have a reason to call a helicopter.
    for (int i = 0; i < 2; ++i) AirDropGame::Drop(10401, AirDropBoxType::AirDropTriggerBox);
    ASSERT_TRUE(game.RunUntil([] { return AirDropGame::CratePoints().size() == 2; }, 10));
    const GuidePoints crates = AirDropGame::CratePoints();
    AirDropGame::MoveTeam(crates[0].Position);
    ASSERT_TRUE(game.RunUntil([] { return !BattleGame::FindEntities<AirDropProp_ReviveRole>("Drop").empty(); }, 3));
    // The second crate is touched while the help called by the first is still on its way.
    AirDropGame::MoveTeam(crates[1].Position);
    size_t helicopters = 0;
    EXPECT_TRUE(game.RunUntil(
        [&] {
            // Keeps the highest number seen at any check, because a second helicopter could be
            // gone again by the time the hero is back.
            helicopters = std::max(helicopters, BattleGame::FindEntities<AirDropHelicopter>("Drop").size());
            return AirDropGame::Heroes().size() == 2;
        },
        15));
    EXPECT_EQ(helicopters, 1u);
}

// When the boss is called, closed crates are removed. The content of open crates stays and still works.
TEST(AirDrops, OpenedCratesWorkAfterBossIsCalled)
{
    // The open crate holds a revival in the first round and a strength bonus in the second.
    for (const bool isFriend : {true, false}) {
        SCOPED_TRACE(isFriend);
        BattleGame game;
        game.SetBattleRow(5, BossWave);
        game.Fight(1051);
        game.Run(2);
        // The size of the team is read from the battle, so the test does not depend on how many
        // heroes this one starts with.
        const int heroes = int(AirDropGame::Heroes().size());
        if (isFriend) {
            AirDropGame::Heroes().back()->GetRoleData().EmtyHP();
            game.RunUntil([&] { return int(AirDropGame::Heroes().size()) == heroes - 1; });
        }
        AirDropGame::Drop(10101, AirDropBoxType::AirDropTriggerBox); // this crate stays closed
        // Dropped second, so its guide point is expected at the end of the list, and the team
        // moves there.
        AirDropGame::Drop(isFriend ? 10401 : 10101, AirDropBoxType::AirDropTriggerBox);
        ASSERT_TRUE(game.RunUntil([] { return AirDropGame::CratePoints().size() == 2; }));
        AirDropGame::MoveTeam(AirDropGame::CratePoints().back().Position);
        const auto hasOpened = [] { return !BattleGame::FindEntities<AirDropPropBase>("Drop").empty(); };
        ASSERT_TRUE(game.RunUntil(hasOpened, 3));
        // The boss is called after the content has come out but before it has done its work.
        game.KillUntil(BattleGame::IsBossCalled);
        EXPECT_TRUE(BattleGame::FindEntities<AirDropBox>("Drop").empty());
        // In the second round a strength of exactly 1 also shows that the closed crate gave
        // nothing.
        EXPECT_TRUE(game.RunUntil(
            [&] { return isFriend ? int(AirDropGame::Heroes().size()) == heroes : AirDropGame::Strength() == 1; },
            12));
    }
}

// A crate falls while a boss closes his arena: it must not land outside, where no hero can fetch it. Later crates
// fall into the arena.
TEST(AirDrops, CratesOfBossFightCanBeReached)
{
    BattleGame game;
    game.Fight(3051);
    // Kills one enemy each time it is asked, but looks at the count first, so that the last enemy
    // survives.
    const auto isOneLeft = [] {
        if (BattleGame::Battle().Verdict().RemainingEnemies() <= 1) return true;
        BattleGame::Kill(1);
        return false;
    };
    game.RunUntil(isOneLeft, 300);
    // Dropped while one enemy is left: killing him calls the boss while this crate is still
    // falling.
    AirDropGame::Drop(10101, AirDropBoxType::AirDropTriggerBox);
    game.Run(0.5f);
    game.KillUntil(BattleGame::IsBossCalled, 60);
    game.Run(14);
    // After the boss has come, the earlier crate must not be left lying out of reach.
    EXPECT_TRUE(AirDropGame::CratePoints().empty());
    int landed = 0;
    // Registered after the first crate has been dealt with, so it counts the second one alone.
    game.Events.On<BattleAirDropCreateResponseEventArgs>([&](const auto& crate) {
        ++landed;
        EXPECT_TRUE(CanHeroesReach(crate.Position));
    });
    AirDropGame::Drop(20101, AirDropBoxType::AirDropTriggerBox);
    game.Run(4);
    EXPECT_EQ(landed, 1);
}

// The team walks on while the revived hero descends on his rope. He must land near the team, because the passage
// behind the team may be closed.
TEST(AirDrops, RevivedHeroLandsBesideMovedTeam)
{
    AirDropGame game;
    AirDropGame::Heroes().at(1)->GetRoleData().EmtyHP();
    game.RunUntil([] { return AirDropGame::Heroes().size() == 1; });
    game.Run(0.5f);
    // Asks for a landing at the origin. The team then moves 18 units away, so a distance below 3
    // proves that the landing place follows the team.
    Fire(BattleRoleReviveRequestEventArgs{.RevivePosition = {}});
    game.Run(2);
    AirDropGame::MoveTeam({0, 0, 18});
    ASSERT_TRUE(game.RunUntil([] { return AirDropGame::Heroes().size() == 2; }, 5));
    EXPECT_LT(Distance(AirDropGame::Heroes()[0]->Object().Position(), AirDropGame::Heroes()[1]->Object().Position()),
              3);
}

// In the machine gun mode no hero leads or walks, so crates fall beside the gun.
TEST(AirDrops, CratesFallBesideMiniGun)
{
    BattleGame game;
    game.Fight(300001);
    // Makes sure that this battle really has no leading hero beside whom a crate could fall.
    ASSERT_FALSE(The<BattleManager>().GetMainRole());
    AirDropGame::Drop(20401, AirDropBoxType::AirDropAutoBox);
    ASSERT_TRUE(game.RunUntil([] { return !AirDropGame::CratePoints().empty(); }, 10));
    EXPECT_LT(Distance(AirDropGame::CratePoints().front().Position, SceneMiniGun()->Object().Position()), 8);
}

// ---- Battle items

namespace {
struct ItemGame : AirDropGame {
    static BattleBattleItemManager& Items() { return Battle().BattleItems(); }
    static size_t CountDrops() { return The<engine::Entities>().InGroup("Drop").size(); }
    // Lets the item lie for 0.6 seconds before the team jumps to it, then gives the pickup 0.3
    // seconds.
    void Touch(Vec3 position)
    {
        Run(0.6f);
        MoveTeam(position);
        Run(0.3f);
    }
};
}

TEST(FoundItems, DropsStopAtTheirMaximum)
{
    ItemGame game;
    // The pairs hold an item and its maximum. Both name item 1, so the 20 requests may leave 2
    // items or 5, and the first pair must win.
    ItemGame::Items().Init({{1, 2}, {1, 5}}, 100);
    for (int i = 0; i < 20; ++i) ItemGame::Items().OnDropBattleItemRequest(1101, {float(20 + i), 0, 20});
    ItemGame::Items().OnDropBattleItemRequest(4101, {20, 0, 20}); // this boss leaves no items
    game.Run(0.1f);
    EXPECT_EQ(ItemGame::CountDrops(), 2u) << "the maximum of the first entry applies";
    // With 0 as the second argument further requests drop nothing, so the two items from before
    // remain.
    ItemGame::Items().Init({{1, 2}}, 0);
    for (int i = 0; i < 20; ++i) ItemGame::Items().OnDropBattleItemRequest(1101, {20, 0, 20});
    game.Run(0.1f);
    EXPECT_EQ(ItemGame::CountDrops(), 2u);
}

TEST(FoundItems, ItemsAtFixedPointsAreNotCounted)
{
    ItemGame game;
    auto& world = The<engine::World>();
    engine::SceneObject& node = world.Make("Shore");
    // Five points at x = 0, 3, 6, 9 and 12, but three kinds of item: they fill the points in order
    // and the last two points stay empty.
    for (int i = 0; i < 5; ++i) world.Make(Format("{0}", i), &node).SetPosition({float(i * 3), 0, 12});
    ItemGame::Items().Init({{6, 1}, {3, 1}, {1, 1}}, 100);
    ItemGame::Items().CreateFixedPointDrop(node);
    game.Run(0.7f);
    std::map<std::string, float> lying; // x position of each item on the ground, by name
    for (engine::Entity* entity : The<engine::Entities>().InGroup("Drop"))
        lying[entity->Object().Name()] = entity->Object().Position().X;
    EXPECT_EQ(lying, (std::map<std::string, float>{{"BattleItem_6", 0}, {"BattleItem_3", 3}, {"BattleItem_1", 6}}));
    // Every kind has the maximum 1 and already lies at a point. A fourth item can appear only if
    // those are left out of the count.
    ItemGame::Items().OnDropBattleItemRequest(1101, {-6, 0, 12});
    game.Run(0.1f);
    EXPECT_EQ(ItemGame::CountDrops(), 4u) << "items at the points are not counted";
}

TEST(FoundItems, HealAndStrengthenOrWaitUntilUseful)
{
    ItemGame game;
    RoleBase& hero = *ItemGame::Heroes().at(0);
    const int max = hero.MaxHp();
    // Half of the health is removed so that a healing of 30 percent fits in completely and is not
    // cut off at the maximum. The tolerance of 2 allows for rounding.
    hero.GetRoleData().ConsumeHP(float(max) * 0.5f);
    const int before = hero.CurHp();
    BattleItemBase::Show(1, {8, 0, 4});
    game.Touch({8, 0, 4});
    EXPECT_NEAR(hero.CurHp() - before, max * 0.3f, 2);
    EXPECT_EQ(ItemGame::CountDrops(), 0u);

    const float attack = hero.GetAttributes().GetAttack();
    BattleItemBase::Show(7, {8, 0, -4});
    game.Touch({8, 0, -4});
    EXPECT_GT(hero.GetAttributes().GetAttack(), attack * 1.3f);

    for (RoleBase* teammate : ItemGame::Heroes()) {
        // Three bonuses bring each hero to the highest strength, so the next item has no use.
        for (int i = 0; i < 3; ++i) teammate->RoleStrength();
    }
    BattleItemBase::Show(2, {-8, 0, 4});
    game.Touch({-8, 0, 4});
    // An item that helps nobody is not used up; it stays on the ground for later.
    EXPECT_EQ(ItemGame::CountDrops(), 1u) << "no hero can become stronger";

    constexpr int Hourglass = 5;
    BattleItemBase::Show(Hourglass, {8, 0, 4});
    game.Touch({8, 0, 4});
    EXPECT_TRUE(IsTimeStopActive());
    BattleItemBase::Show(Hourglass, {8, 0, -4});
    game.Touch({8, 0, -4});
    // The strength item from before and the second hourglass are both still lying there.
    EXPECT_EQ(ItemGame::CountDrops(), 2u) << "time is already stopped";
}

TEST(FoundItems, ChestThrowsFiveRingsOfCoins)
{
    ItemGame game;
    BattleSpecailRewardEntity::Show({6, 0, 6});
    game.Run(0.1f);
    // The 66 coins exist almost from the start together with the chest. They are still there after
    // 1.9 seconds and gone after 4.4.
    EXPECT_EQ(ItemGame::CountDrops(), 1u + 66u);
    game.Run(1.8f);
    EXPECT_EQ(ItemGame::CountDrops(), 1u + 66u);
    game.Run(2.5f);
    EXPECT_EQ(ItemGame::CountDrops(), 1u) << "the chest stays";
}
