/*
 * Checks recruiting on three levels. The first tests call DrawEntry and DrawGuaranteed directly,
 * with a small made-up pool or with the game's own pools, and follow the counters of the
 * guaranteed rewards. The next ones ask RecruitManager for draws and prices and collect its
 * answers as DBRecruitEvent, which are examined after the game has run for a moment. The last ones
 * press the buttons of the recruit pages, where adverts, boxes and other popups can get in the
 * way.
 */
#include "engine/app/forms.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/core/form_ids.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/system.h"
#include "game/meta/activities/task_popups.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/recruit/recruit_data.h"
#include "game/meta/recruit/recruit_events.h"
#include "game/meta/recruit/recruit_manager.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/held_advert.h"

using namespace game;
using engine::The;

namespace {

// Returns a pool with two heroes in the first tier and one in each of the others. Heroes 301 and 302 are featured.
DRRecruitLib FeaturedPool(Ints weights)
{
    // The eight weights belong to the eight libraries in order: five for items, then three for
    // heroes. A drawn entry names its library by the same index, so 5 and above means a hero.
    DRRecruitLib row;
    row.LibWeight = std::move(weights);
    row.NormalLib = row.ExpItemLib = row.StarItemLib = row.RoleCardLib = row.EquipCardLib = {{1001, 1, 1, 10}};
    // An entry of a hero library is an id followed by a weight. Equal weights make both heroes
    // equally likely.
    row.Role1Lib = {{101, 10}, {102, 10}};
    row.Role2Lib2 = {{201, 10}};
    row.Role3Lib = {{303, 10}};
    row.BigGuarantLib = {{301, 10}, {302, 10}};
    return row;
}
// With a single weight above zero the library is certain: index 0 gives items, index 7 the best
// heroes. The cases below therefore have known results in spite of random draws.
const Ints OnlyThings{1, 0, 0, 0, 0, 0, 0, 0}, OnlyBest{0, 0, 0, 0, 0, 0, 0, 1};

// The game comes first, because the managers below it are looked up as soon as the fixture is
// built. Each test gets a new fixture and so a new game.
struct RecruitTest : testing::Test {
    TestGame Game;
    RecruitManager& Recruiting = The<RecruitManager>();
    ItemManager& Items = The<ItemManager>();
};

}

TEST_F(RecruitTest, GuaranteesReplaceTheLastDraw)
{
    struct Case {
        const char* Name;
        Ints Weights;
        int Group, Times, Mini, Max; // Mini, Max: counters of the small and the big guaranteed reward before the draw
        std::vector<int> Last;       // the last of the draws must give one of these heroes; empty: it gives an item
        int NewMini, NewMax;
    };
    // The counters grow by the number of draws: a small counter of 3 becomes 4 after one draw. At
    // 9 the next draw is the tenth, so it gives hero 303 and resets the small counter, while the
    // big one goes from 20 to 21. At 79 the next draw gives a featured hero and resets both. Ten
    // draws end with a hero even if the small counter, at -20, is far from its limit.
    const Case cases[] = {
        {"no guarantee", OnlyThings, 2, 1, 3, 3, {}, 4, 4},
        {"ten draws contain a hero", {1, 0, 0, 0, 0, 0, 0, 0}, 2, 10, -20, 0, {101, 102}, -10, 10},
        {"small guarantee", OnlyThings, 2, 1, 9, 20, {303}, 0, 21},
        {"small guarantee in ten draws", OnlyThings, 1, 10, 0, 0, {303}, 0, 10},
        {"big guarantee", OnlyThings, 2, 1, 9, 79, {301, 302}, 0, 0},
        {"best tier drawn before the guarantee", OnlyBest, 2, 1, 9, 20, {303}, 0, 21},
    };
    for (const Case& testCase : cases) {
        // DrawGuaranteed reads the counters from this object and writes the new ones back into it.
        DBRecruitProgress progress{testCase.Group, testCase.Mini, testCase.Max};
        const auto drawn =
            DrawGuaranteed(FeaturedPool(testCase.Weights), testCase.Group, testCase.Times, 1, progress);
        ASSERT_EQ(drawn.size(), size_t(testCase.Times)) << testCase.Name;
        // Items become 0, which is no hero's id, so that one number covers both kinds of result.
        const int last = drawn.back().Library >= 5 ? drawn.back().Id : 0;
        if (testCase.Last.empty())
            EXPECT_EQ(last, 0) << testCase.Name;
        else
            EXPECT_TRUE(std::count(testCase.Last.begin(), testCase.Last.end(), last))
                << testCase.Name << ": " << last;
        EXPECT_EQ(progress.MiniMum, testCase.NewMini) << testCase.Name;
        EXPECT_EQ(progress.MaxMum, testCase.NewMax) << testCase.Name;
    }

    DRRecruitLib big = FeaturedPool(OnlyBest); // the small guarantee must not replace a featured hero that was drawn
    big.Role3Lib = {{303, 10}};
    big.Role1Lib = {{301, 10}};
    // Index 5 is the library that now holds hero 301, so the featured hero comes up by weight and
    // not through a guarantee. The small counter is at 9 and would ask for 303, but 301 must stay
    // and also resets the big counter from 20 to 0.
    big.LibWeight = {0, 0, 0, 0, 0, 1, 0, 0};
    DBRecruitProgress progress{2, 9, 20};
    EXPECT_EQ(DrawGuaranteed(big, 2, 1, 1, progress).back().Id, 301);
    EXPECT_EQ(progress.MaxMum, 0);
}

TEST_F(RecruitTest, DrawsFollowTheirWeights)
{
    // The weights add up to 100, so each one is a percentage. After 100000 draws a count divided
    // by 1000 is a percentage too: weight 40 should give about 40000 draws, with a standard
    // deviation of about 155. The tolerance of 0.5 allows 500 draws, more than three times that.
    const DRRecruitLib library = FeaturedPool({40, 20, 10, 10, 10, 6, 3, 1});
    std::vector<int> counts(8);
    for (int i = 0; i < 100000; ++i) ++counts[size_t(RewardUtility::DrawEntry(library).Library)];
    for (size_t i = 0; i < counts.size(); ++i)
        EXPECT_NEAR(float(counts[i]) / 1000, float(library.LibWeight[i]), 0.5f) << i;
}

// Draws 5000 times from each of the game's own pools. Every guaranteed hero must arrive in time.
TEST_F(RecruitTest, GuaranteedHeroesArriveInTime)
{
    // The first number of a library entry is the hero's id.
    const auto holds = [](const IntLists& library, int hero) {
        return std::any_of(library.begin(), library.end(), [hero](const Ints& one) { return one.at(0) == hero; });
    };
    const DRGameBasic& rules = GetDRGameBasic();
    for (const int group : Recruiting.GetAllRecruitCardGroup()) {
        const DRRecruitLib& library = GetDRRecruitLib(Recruiting.GetDRRecruitCard(group).RecruitLib);
        DBRecruitProgress progress{group};
        int small = 0, big = 0; // number of draws since the small guarantee was satisfied; the same for the big one
        for (int call = 0; call < 5000; ++call) {
            // Each seventh call draws ten at once, so the limits are also reached in the middle of
            // a group of ten.
            const int times = call % 7 == 0 ? 10 : 1;
            small += times;
            big += times;
            for (const auto& drawn : DrawGuaranteed(library, group, times, 1, progress)) {
                // A featured hero satisfies both guarantees, a hero of the best library only the
                // small one, unless it is featured as well.
                const bool isHero = drawn.Library >= 5, isBig = isHero && holds(library.BigGuarantLib, drawn.Id);
                if (isBig) big = 0;
                if (isBig || (isHero && holds(library.Role3Lib, drawn.Id))) small = 0;
            }
            // The comparison is strict because the guaranteed draw itself resets the count. With a
            // limit of 10, nine draws without success are allowed and the tenth has to deliver.
            ASSERT_LT(small, rules.RecruitSmallGuarant) << "group " << group << ", call " << call;
            ASSERT_LT(big, rules.RecruitBigGuarant) << "group " << group << ", call " << call;
        }
    }
}

TEST_F(RecruitTest, DrawsCostTicketsThenDiamonds)
{
    // Takes away all diamonds (1002) and tickets (1003), so that the first two draws cannot be
    // paid.
    Items.RemoveItemHas(1002, "test");
    Items.RemoveItemHas(1003, "test");
    std::vector<DBRecruitEvent> received;
    engine::Scope events;
    // The events are examined after Game.Run. The scope has to live until then, since it holds the
    // subscription.
    events.On<DBRecruitEvent>([&](const auto& event) { received.push_back(event); });
    Recruiting.Recruit(1, 10, false);
    Recruiting.Recruit(1, 10, true);
    Items.AddItem(1003, 3, "test");
    Items.AddItem(1002, 150, "test");
    // Ten draws need ten tickets and three are there, so seven are missing. Each missing one costs
    // 20 diamonds, which makes 140 of the 150.
    EXPECT_EQ(Recruiting.GetNeedAdditionRecruitTicket(1, 10), 7);
    EXPECT_EQ(Recruiting.GetRecruitNeedAdditionDiamond(1, 10), 140);
    Recruiting.Recruit(1, 10, true);
    Game.Run(0.1f);
    ASSERT_EQ(received.size(), 3u);
    EXPECT_EQ(received[1].ResponseResult, DBResponseResultEnum::FAILURE);
    EXPECT_FALSE(received[1].Message.empty());
    EXPECT_EQ(received[2].RewardData.OriginUIItemInfos.size(), 10u);
    EXPECT_EQ(Items.GetItemNum(1003), 0);
    // Just ten draws count towards the guarantee, so the refused ones have left the counter alone.
    EXPECT_EQ(Recruiting.GetBigGuarantRestTimes(1), GetDRGameBasic().RecruitBigGuarant - 10);

    // The first free draw moves the next one into the future, so the second call must be refused.
    // Its answer is the fifth event.
    Recruiting.RecruitFree(1);
    EXPECT_GT(Recruiting.RefreshFreeTime(), The<engine::Calendar>().Now());
    Recruiting.RecruitFree(1);
    Game.Run(0.1f);
    ASSERT_EQ(received.size(), 5u);
    EXPECT_EQ(received[4].ResponseResult, DBResponseResultEnum::FAILURE);
}

// Heroes and items are listed separately, and each list has its own indices starting at 0.
TEST_F(RecruitTest, ShownProbabilitiesMatchTheTable)
{
    const auto tiers = Recruiting.GetRecruitRuleRoleInfoList(1);
    EXPECT_EQ(tiers[0].Percent, 6);
    EXPECT_EQ(tiers[2].Percent, 1);
    // The fourth entry names no heroes, and the page has to cope with that.
    EXPECT_TRUE(tiers[3].RoleInfoList.empty());
    const auto items = Recruiting.GetRecruitRuleItemInfoList(1);
    EXPECT_EQ(items[3].Percent, 15);
    EXPECT_EQ(items[4].Percent, 5);
    EXPECT_FLOAT_EQ(items[5].Percent, 32);
}

// Recruits heroes with the player's own buttons, starting from the page of a missing hero, and uses a new hero in the
// next battle.
TEST(Recruiting, RecruitedHeroCanJoinTheNextBattle)
{
    battles::BattleGame game;
    // Waits up to ten seconds for a form, then half a second more so that it can settle before the
    // next press.
    const auto opens = [&](UIFormId form) {
        game.RunUntil([form] { return The<engine::Forms>().Find(form) != nullptr; }, 10);
        game.Run(0.5f);
    };
    The<ChapterManager>().StagePass(1011);
    The<PlayerManager>().AddPlayerExp(240); // experience of the first six stages
    // Exactly enough for one group of ten, so the second attempt further down has to ask for
    // diamonds.
    The<ItemManager>().AddItem(1003, 10, "test");
    game.ClearLobby();
    game.Press("MenuForm.bottomCom.role");
    opens(UIFormId::RoleForm);
    game.Press("RoleForm.List.lockedList.Role_1006");
    opens(UIFormId::RoleEquipCultivateForm);
    game.Press("RoleEquipCultivateForm.lockInfo.JumpBtn");
    opens(UIFormId::RecruitForm);

    game.Press("RecruitForm.btnTen");
    opens(UIFormId::OpenBoxForm);
    // Opens the achievement's banner while the box is still closed. It has to stay hidden on the
    // recruiting pages and may appear in the fight, so the same widget is checked again and again
    // until then.
    game.Open(UIFormId::TaskCompleteTipForm, TaskCompleteTipForm::Sample());
    game.Run(2); // wait until the box has landed
    const engine::Widget& banner = game.At("TaskCompleteTipForm.banner");
    EXPECT_FALSE(banner.IsShown()) << "the achievement would reveal the content of the box";
    game.Press("OpenBoxForm.bg");
    opens(UIFormId::RecruitGetRoleForm);
    game.Press("RecruitGetRoleForm.btnSkip");
    opens(UIFormId::CommonGetRewardForm);
    game.Run(3);
    EXPECT_FALSE(banner.IsShown()) << "the achievement would cover the rewards";
    EXPECT_EQ(game.At("CommonGetRewardForm.window.itemList").CellCount(), 10);
    game.Press("CommonGetRewardForm.receive");
    game.Run(1);
    EXPECT_FALSE(banner.IsShown()) << "the achievement would cover the page's title";
    const auto heroes = The<NewRoleManager>().GetUnlockRoleInfoList();
    // The player owned a hero from the start, so more than one means that the draws brought a new
    // one. The last of the list is then taken into the team.
    ASSERT_GT(heroes.size(), 1u);
    game.Press("RecruitForm.permentItem.btnDetails");
    opens(UIFormId::RecruitProbabilityDetailsForm);
    game.Press("RecruitProbabilityDetailsForm.btnReturn");
    game.Press("RecruitForm.btnTen"); // no tickets left: offers to pay with diamonds
    opens(UIFormId::CommonConfirmTipsForm);
    The<engine::Forms>().Close(UIFormId::CommonConfirmTipsForm);
    game.Press("RecruitForm.returnBtn");

    const int joined = heroes.back().RoleId;
    EXPECT_TRUE(The<NewRoleManager>().AddToTeam(joined, 0));
    game.Fight(1011);
    game.Run(0.5f);
    EXPECT_TRUE(banner.IsShown()) << "the achievement has a place in the fight";
    // Looks for the hero among the living members of the team, which proves that the place in the
    // team reached the battle.
    const auto team = game.Battle().BattleRoleGroup().GetAllAliveRoles();
    EXPECT_TRUE(std::any_of(team.begin(), team.end(),
                            [joined](const RoleBase* role) { return role->GetRoleData().TypeId == joined; }));
}

// The free draw is available, but no advert is loaded.
TEST(Recruiting, TicketDrawWorksWithoutAnAdvert)
{
    TestGame game;
    The<ItemManager>().AddItem(1003, 1, "test");
    The<FunctionUnlockManager>().UnlockAll();
    game.Open(UIFormId::RecruitForm);
    game.Run(0.5f);
    // Makes sure that the free draw is really due. Otherwise the ticket draw would not be tested
    // beside it.
    EXPECT_TRUE(The<RecruitManager>().IsFreeDue());
    game.Press("RecruitForm.btnOne");
    game.Run(0.2f);
    EXPECT_EQ(The<ItemManager>().GetItemNum(1003), 0);
}

// The hero page shows a red dot for the free draw. The free draw shows an advert and uses no advert ticket. Other
// draws are blocked until the advert ends. The box form can be opened again while it is open.
TEST(Recruiting, OtherDrawsAreBlockedDuringAnAdvert)
{
    TestGame game;
    // Holds back the end of the advert: the test decides when and how it ends by calling Answer.
    HeldAdvert advert;
    engine::Scope events;
    int draws = 0;
    events.On<DBRecruitEvent>([&](const auto&) { ++draws; });
    The<ItemManager>().AddItem(1003, 20, "test");
    The<ItemManager>().AddItem(ItemIdEnum::ADS_TICKET, 3, "test");
    The<FunctionUnlockManager>().UnlockAll();
    game.Press("MenuForm.bottomCom.role");
    game.Run(1);
    const engine::Widget& dot = game.At("RoleForm.recruit.redTag.effect");
    EXPECT_TRUE(dot.IsVisible());
    game.Press("RoleForm.recruit");
    game.Run(0.5f);
    game.Press("RecruitForm.btnFree");
    // Answer is set once an advert has been asked for. The test stops here if it is empty, because
    // it is called below.
    ASSERT_TRUE(advert.Answer);
    EXPECT_EQ(The<ItemManager>().GetItemNum(int(ItemIdEnum::ADS_TICKET)), 3);
    game.Press("RecruitForm.btnTen"); // blocked while the advert is running
    // An advert that did not start gives no draw, but the free draw must remain available for the
    // next press.
    advert.Answer(Outcome::NotStarted);
    game.Press("RecruitForm.btnFree");
    advert.Answer(Outcome::Done);
    game.Run(0.2f);
    // Of four presses only the last one may draw: the ten draws were blocked and the first advert
    // brought nothing.
    EXPECT_EQ(draws, 1);
    EXPECT_FALSE(dot.IsVisible());
    ASSERT_TRUE(The<engine::Forms>().Find(UIFormId::OpenBoxForm));
    game.Run(1);
    // Opens the form again at once, then after half a second, and finally lets it run for a
    // second, so that it is interrupted at different moments.
    for (int i = 0; i < 3; ++i) {
        game.Open(UIFormId::OpenBoxForm, OpenBoxFormData{{}, {}});
        game.Run(0.5f * float(i));
    }
}

// The button for a paid draw appears at the same position after the free draw, or when no advert is available. Quick
// taps must not press it.
TEST(Recruiting, QuickTapsOnTheFreeDrawCostNothing)
{
    TestGame game;
    engine::Scope answering;
    bool hasAdvert = true;
    // Captures the flag by reference, so changing it later switches the adverts off and on for the
    // running page.
    HasAdvert.SetHandler(answering, [&] { return hasAdvert; });
    // Reports the end of the advert within the call, so the free draw is complete as soon as its
    // button is pressed.
    ShowAds.SetHandler(answering, [](const AdvertCallback& callback, const std::string&, BattleModeEnum, int) {
        callback(Outcome::Done);
        return true;
    });
    The<ItemManager>().AddItem(1003, 5, "test");
    The<FunctionUnlockManager>().UnlockAll();
    game.Open(UIFormId::RecruitForm);
    game.Run(0.6f);
    // Worked out once, while the free button is there. The later taps go to the same spot,
    // whichever button is shown by then.
    const engine::Vec2 position = The<engine::Gui>().MiddleOf(game.At("RecruitForm.btnFree"));
    // Feeds raw touches instead of pressing a widget by its path, so a tap hits what a finger
    // would hit. Three frames pass after each tap, which is 0.05 seconds.
    const auto tap = [&] {
        using EventType = engine::InputEvent::Type;
        for (const EventType type : {EventType::TouchDown, EventType::TouchUp})
            The<engine::Input>().Feed({.Kind = type, .Position = position});
        game.Run(3 / 60.f);
    };
    // The paid button takes the place of the free one. A tap three frames later must not spend any
    // of the five tickets.
    hasAdvert = false;
    game.Run(3 / 60.f);
    tap();
    EXPECT_EQ(The<ItemManager>().GetItemNum(1003), 5) << "no advert available";
    hasAdvert = true;
    // Gives the page a second to bring back the free button and accept taps again.
    game.Run(1);
    tap();
    // The first tap has used the free draw, so this one and the next fall on the spot of the paid
    // button.
    tap();
    tap();
    EXPECT_FALSE(The<RecruitManager>().IsFreeDue());
    EXPECT_EQ(The<ItemManager>().GetItemNum(1003), 5) << "tapped three times";
}
