/*
 * Follows recruits from landing to merging with a hero or joining the team. The first test plays a
 * whole stage through menus and touch input; others start a battle and fire the same events that
 * the game uses, then read the requests or the team that result. Events need time to take effect,
 * so Run follows before the outcome is checked. The tests of DropPoints cover where something may
 * land and who holds which position.
 */
#include "engine/input/input.h"
#include "game/battle/population/battle_role_compose_entity.h"
#include "game/battle/population/battle_role_compose_manager.h"
#include "game/battle/population/role_events.h"
#include "game/core/form_ids.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;

namespace {

using EventType = engine::InputEvent::Type;

struct RecruitGame : BattleGame {
    using BattleGame::BattleGame;

    static BattleRoleComposeEntity* Recruit() // returns the recruit that has landed; null: no recruit yet
    {
        for (engine::Entity* entity : The<engine::Entities>().InGroup("Drop")) {
            // The group can hold other entities too, so the type is checked and the first recruit
            // wins.
            if (auto* recruit = dynamic_cast<BattleRoleComposeEntity*>(entity)) return recruit;
        }
        return nullptr;
    }
    static Vec3 Leader()
    {
        const RoleBase* leader = The<BattleManager>().GetMainRole();
        // Returns the zero vector while there is no leader, so the steering loops can go on
        // calling it.
        return leader ? leader->Object().Position() : Vec3();
    }
    // The finger goes down in the middle on the first call only; later calls just move it. Any
    // direction becomes a distance of 100 from the middle, with the world's Z as the screen's Y.
    // For example, {3, 0, 4} puts the finger at (420, 480).
    void Steer(Vec3 direction) // moves the stick with a finger; zero: lifts the finger
    {
        constexpr Vec2 middle{360, 400};
        const Vec3 to = Normalize(direction.Horizontal()) * 100;
        if (!std::exchange(m_IsHeld, true))
            The<engine::Input>().Feed({.Kind = EventType::TouchDown, .Position = middle});
        The<engine::Input>().Feed({.Kind = EventType::TouchMove, .Position = middle + Vec2{to.X, to.Z}});
        if (direction == Vec3()) {
            The<engine::Input>().Feed({.Kind = EventType::TouchUp});
            m_IsHeld = false;
        }
    }
    // Only a visible child of the panel that contains "bigArrow" counts, so hidden arrows do not.
    bool IsArrowShown()
    {
        engine::Widget& panel = At("BattleForm.pointParent");
        for (int i = 0; i < panel.ChildCount(); ++i) {
            if (panel.Child(i).IsVisible() && panel.Child(i).Find("bigArrow")) return true;
        }
        return false;
    }

private:
    bool m_IsHeld = false;
};

}

// The first stage as a new player sees it: a recruit lands, an arrow points to him, and two heroes merge into one.
TEST(Recruits, ArrowLeadsToFirstMerge)
{
    RecruitGame game;
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
    game.RunTo<ProcedureBattle>();
    // The next line uses the recruit without a check, so the test cannot go on if none has landed
    // within 60 s.
    ASSERT_TRUE(game.RunUntil([] { return RecruitGame::Recruit() != nullptr; }, 60));
    // Copied, because the recruit is gone once he has been found and the loops below still need
    // the place.
    const Vec3 position = RecruitGame::Recruit()->Object().Position();
    EXPECT_GT(Distance(position, RecruitGame::Leader()), 3) << "too near: found by chance";

    const auto heroes = [] { return BattleGame::Battle().BattleRoleGroup().GetAllAliveRoles(); };
    const size_t count = heroes().size();
    EXPECT_TRUE(game.RunUntil(
        [&] {
            // Leader minus recruit points away from the recruit. The hero walks off until the
            // arrow appears.
            game.Steer(RecruitGame::Leader() - position);
            return game.IsArrowShown();
        },
        15));
    EXPECT_TRUE(game.RunUntil(
        [&] {
            // The direction is worked out anew each time, because the leader moves. The recruit
            // disappears when he is found, and that ends the loop.
            game.Steer(position - RecruitGame::Leader());
            return RecruitGame::Recruit() == nullptr;
        },
        15));
    game.Steer({});
    game.Run(0.5f);
    // A sum of 1 means that exactly one hero gained exactly one level. The number of heroes stays
    // the same, since the recruit was absorbed and did not join.
    int strong = 0;
    for (const RoleBase* hero : heroes()) strong += hero->GetRoleData().RoleAttrStrengthLevel;
    EXPECT_EQ(strong, 1);
    EXPECT_EQ(heroes().size(), count);
    EXPECT_TRUE(The<BattleManager>().GetMainRole());
    EXPECT_FALSE(game.IsArrowShown());

    // Lets the rest of the stage run with the stick released, for up to 300 s, until the result is
    // shown.
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; }, 300);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
}

// A recruit merges with an equal hero, and the result can merge again. Without an equal hero he joins the team.
TEST(Recruits, FoundRecruitsMergeOrJoin)
{
    BattleGame game;
    BattleGame::SetBattleRow(1, TwoWaves);
    game.Fight(1011); // the team: 1001 and 1007
    std::string reported;
    engine::Scope events;
    // Writes a merge as "role: before>after of heroes involved". The handlers only record the
    // requests, so the battle itself goes on as usual.
    events.On<BattleRoleComposeRequestEventArgs>([&](const auto& merge) {
        reported += engine::Format("{0}: {1}>{2} of {3}", merge.RoleId, merge.ComposeLevelBefore,
                                   merge.ComposeLevelAfter, merge.RemovedRoleComposeInfoList.size());
    });
    events.On<BattleRoleCreateRequestEventArgs>([&](const auto& join) {
        reported += engine::Format("{0} joins at {1}", join.RoleInfo->RoleId, join.ComposeLevel);
    });
    // Clears the record first, so the returned text belongs to this recruit alone. The short run
    // gives the battle time to answer.
    const auto find = [&](int roleId, int level) {
        reported.clear();
        Fire(BattleRoleComposeActivatedResponseEventArgs{0, roleId, level, {}});
        game.Run(0.1f);
        return reported;
    };
    EXPECT_EQ(find(1007, 0), "1007: 0>1 of 2");
    // The only 1007 in the team is at level 1 by now, so a recruit at level 0 has no equal.
    EXPECT_EQ(find(1007, 0), "1007 joins at 0");
    // The two at level 0 make level 1, which meets the existing level 1 and makes level 2. The
    // list has four entries, two for each merge.
    EXPECT_EQ(find(1007, 0), "1007: 0>2 of 4"); // the recruit merges, and the result merges again

    const auto& team = BattleGame::Battle().BattleRoleGroup();
    team.GetRoleById(1001)->GetRoleData().EmtyHP();
    game.Run(0.1f);
    // The hero with the same id is dead and must not serve as a partner.
    EXPECT_EQ(find(1001, 0), "1001 joins at 0");
    team.GetRoleById(1007)->GetRoleData().EmtyHP();
    game.Run(3);
    Fire(BattleRoleReviveRequestEventArgs{1007, {}});
    game.Run(5);
    // She had reached level 2 before she died, yet merges with a recruit at level 0 now.
    EXPECT_EQ(find(1007, 0), "1007: 0>1 of 2") << "a revived hero merges with her copy";

    // After the last merge she is at level 1, like the recruit below. Only this extra strength
    // keeps the two from merging.
    for (int i = 0; i < 3; ++i) team.GetRoleById(1007)->RoleStrength();
    EXPECT_EQ(find(1007, 1), "1007 joins at 1") << "merging would not make her stronger";
    events.End();
}

TEST(Recruits, ShowHintUntilPlayerKnowsMerging)
{
    RecruitGame game;
    BattleGame::SetBattleRow(1, TwoWaves);
    game.Fight(1011);
    for (const float x : {-2.f, 2.f})
        Fire(BattleRoleComposeEntityCreateRequestEventArgs{1001, 3, RecruitGame::Leader() + Vec3{x, 0, 3}});
    game.Run(4); // until the first wave's banner has closed
    const auto recruits = BattleGame::FindEntities<BattleRoleComposeEntity>("Drop");
    ASSERT_EQ(recruits.size(), 2u);
    EXPECT_TRUE(game.At("BattleForm.ComposeSign").IsVisible());
    // One recruit is still lying there, so the sign must stay.
    The<engine::Entities>().Hide(*recruits.back());
    game.Run(0.1f);
    EXPECT_TRUE(game.At("BattleForm.ComposeSign").IsVisible());
    // The empty requests stand for merges without changing the team. The second recruit is still
    // there, so only the number of merges can hide the sign.
    for (int merges = 0; merges < 3; ++merges) Fire(BattleRoleComposeRequestEventArgs{});
    game.Run(0.1f);
    EXPECT_FALSE(game.At("BattleForm.ComposeSign").IsVisible()); // the sign disappears after three merges
}

TEST(Recruits, DoNotLandAfterBossIsCalled)
{
    BattleGame game;
    game.SetBattleRow(5, BossWave);
    game.Fight(1051);
    // Counts the recruits present, not just the new one. The 0 at the end therefore also means
    // that the first recruit is no longer there.
    const auto land = [&] {
        Fire(BattleRoleComposeEntityCreateRequestEventArgs{1001, 0, {30, 0, 30}});
        game.Run(0.2f);
        return BattleGame::FindEntities<BattleRoleComposeEntity>("Drop").size();
    };
    EXPECT_EQ(land(), 1u);
    game.KillUntil(BattleGame::IsBossCalled);
    EXPECT_EQ(land(), 0u); // no recruit: he would stand outside the closed arena
}

// Needs no battle, as DropPoints is tested on its own.
struct DropPointsTest : BaseTest {};

TEST_F(DropPointsTest, ReservesFreePositionInRingFirst)
{
    DropPoints points;
    for (const float x : {3.f, 5.f, 12.f, 30.f}) points.Add({x, 0, 0});
    const Ints ring{5, 20};
    // Positions are held under an id, here a different negative number for each request.
    EXPECT_EQ(points.Reserve(-1, {}, ring).X, 12); // x = 5 is not in the ring, which begins beyond 5 m
    // The only position inside the ring is taken, so the nearest free one outside it is used,
    // first 3 and then 5.
    EXPECT_EQ(points.Reserve(-2, {}, ring).X, 3);
    EXPECT_EQ(points.Reserve(-3, {}, ring).X, 5);
    points.Release(-1);
    // The released position lies in the ring and is therefore preferred again to the free one at
    // 30.
    EXPECT_EQ(points.Reserve(-4, {}, ring).X, 12);
    EXPECT_EQ(points.Reserve(-5, {}, ring).X, 30);
    // All four positions are taken. The height of 2 is dropped, so the result lies on the ground.
    EXPECT_EQ(points.Reserve(-6, {7, 2, 1}, ring), Vec3(7, 0, 1)); // no free position: returns that of the leader
    // -1 has already given back 12, and -4 holds it now, so this second release has nothing to
    // free.
    points.Release(-1);
    EXPECT_EQ(points.Reserve(-7, {7, 0, 1}, {5}), Vec3(7, 0, 1)) << "no ring";
}

TEST(Recruits, CratesDoNotLandOnRecruits)
{
    BattleGame game;
    game.Fight(1011);
    DropPoints points;
    // The two positions are 6 m and about 6.7 m from the origin, so both lie in the ring from 1 to
    // 20.
    for (const float x : {0.f, 3.f}) points.Add({x, 0, 6});
    Fire(BattleRoleComposeEntityCreateRequestEventArgs{1001, 0, {0, 0, 6}});
    game.Run(0.2f);
    // The nearer position at x = 0 is not reserved in `points`, but the recruit is lying on it.
    EXPECT_EQ(points.Reserve(-1, {}, {1, 20}), Vec3(3, 0, 6));
    EXPECT_EQ(points.Reserve(-2, {5, 0, 5}, {1, 20}), Vec3(5, 0, 5)) << "no free position is left";
}

// The hero with whom the recruit would merge dies in the same step. The recruit then joins the team unchanged.
TEST(Recruits, FoundRecruitJoinsIfPartnerDies)
{
    // An event type for this test alone, used to run code at a chosen moment between two events.
    struct Now {};
    BattleGame game;
    game.SetBattleRow(1, OneWave);
    game.Fight(1011);
    auto& team = game.Battle().BattleRoleGroup();
    RoleBase& partner = *team.GetAllAliveRoles().back();
    // Kept by value, because the hero it is read from is about to die.
    const int id = partner.GetRoleData().TypeId;
    const size_t heroes = team.GetAllAliveRoles().size();
    game.Events.On<Now>([&] { // runs after the partner's death, but before it is reported
        Fire(BattleRoleComposeActivatedResponseEventArgs{.RoleId = id, .BornPos = {1, 0, 1}});
    });
    partner.GetRoleData().EmtyHP();
    Fire(Now{});
    game.Run(1);
    // One hero has died and the recruit has taken the place, so the number is the same as before.
    EXPECT_EQ(team.GetAllAliveRoles().size(), heroes);
    ASSERT_TRUE(team.HasRole(id));
    EXPECT_EQ(team.GetRoleById(id)->GetRoleData().ComposeLevel, 0);
    // This recruit merges with hero `id`.
    Fire(BattleRoleComposeActivatedResponseEventArgs{.RoleId = id, .BornPos = {1, 0, 1}});
    game.Run(1);
    // This time the number stays the same because the recruit was absorbed; the level rises from 0
    // to 1 instead.
    EXPECT_EQ(team.GetAllAliveRoles().size(), heroes);
    EXPECT_EQ(team.GetRoleById(id)->GetRoleData().ComposeLevel, 1);
}
