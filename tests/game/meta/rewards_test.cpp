/*
 * Checks how rewards reach the player's bag, heroes and levels, and how costs are taken from them.
 * Most tests start a fresh game, call the managers directly and compare the state they leave.
 * Where a test needs exact numbers, it first overwrites table rows with Edit. Tests that record
 * events run the game for a moment before they compare the record.
 */
#include "engine/app/settings.h"
#include "engine/base/files.h"
#include "game/core/enums/lobby.h"
#include "game/core/queries.h"
#include "game/core/setting_keys.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/relics.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"
#include "game/meta/relics/card_utility.h"
#include "game/save/views/role_view.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

#include <map>
#include <optional>

using namespace game;
using engine::The;

namespace {

VOUIItemInfo Item(int id, int count) { return RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(id, count)); }
VOUIItemInfo Hero(int id) { return RewardUtility::VORoleInfoToVOUIItemInfo(VONewRoleInfo(id)); }

// If the first start of the game is interrupted at any point, the next start must add what is missing, and nothing
// twice.
TEST(Rewards, InterruptedFirstStartIsCompletedOnce)
{
    TestGame game;
    const NewRoleSave noHeroes;
    NewRoleSave heroWithoutTeam;
    // Copies the current heroes and then empties only the team, as if the start had stopped
    // between these two steps.
    ReadModule(The<NewRoleManager>().ModuleText(), heroWithoutTeam);
    heroWithoutTeam.CurrentTeamRoleIdList = {};
    // Each case names what the save still contains. A null Heroes leaves the heroes as they are,
    // so a case relies on the complete state that the previous one has restored.
    struct {
        const char* Name;
        bool HasItems, HasFlag;
        const NewRoleSave* Heroes;
    } const cases[] = {
        {"complete save", true, true, nullptr},          {"nothing saved", false, false, &noHeroes},
        {"only the flag saved", false, true, &noHeroes}, {"items saved", true, false, &noHeroes},
        {"hero saved", true, false, &heroWithoutTeam},   {"team saved", true, false, nullptr},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.Name);
        if (!one.HasItems) The<ItemManager>().LoadText("{}");
        if (!one.HasFlag) The<engine::Settings>().Remove(Constant::Setting::IsDataInited);
        if (one.Heroes) The<NewRoleManager>().LoadText(ModuleText(*one.Heroes));
        game.App->Restart();
        game.Run(1 / 60.f);
        ASSERT_TRUE(game.ToLobby());
        auto& heroes = The<NewRoleManager>();
        EXPECT_EQ(heroes.GetUnlockRoleInfoCount(), 1);
        EXPECT_EQ(heroes.GetTeam(0).HeroIdsBySlot(), (std::vector{1001, 0, 0, 0, 0}));
        // The exact amount shows that the first gift is neither missing nor granted twice.
        EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Diamond), 100);
        EXPECT_EQ(The<ItemManager>().GetAllItemInfo().size(), 1u);
        EXPECT_TRUE(heroes.GetNewRoleIdList.empty());
    }
}

TEST(Rewards, RemovingMissingItemsIsRefused)
{
    TestGame game;
    auto& bag = The<ItemManager>();
    std::vector<int> received;
    engine::Scope scope;
    scope.On<DBItemUpdateEvent>([&](const auto& event) { received.push_back(event.Statu); });
    bag.AddItem(ItemIdEnum::Bill, 50, "test");
    bag.AddItem(ItemIdEnum::Bill, 0, "test");
    EXPECT_FALSE(bag.RemoveItem(ItemIdEnum::Bill, 51, "test"));
    EXPECT_FALSE(bag.RemoveItem(ItemIdEnum::STAR_DUST, 1, "test"));
    EXPECT_TRUE(bag.RemoveItem(ItemIdEnum::Bill, 50, "test"));
    EXPECT_EQ(bag.GetItemNum(ItemIdEnum::Bill), 0);
    bag.AddItem(ItemIdEnum::Bill, 2000000000, "test");
    bag.AddItem(ItemIdEnum::Bill, 2000000000, "test");
    // The sum of 4000000000 does not fit into an int, so the amount stops at the largest int
    // instead of turning negative.
    EXPECT_EQ(bag.GetItemNum(ItemIdEnum::Bill), std::numeric_limits<int>::max());
    game.Run(0.1f);
    // Seven calls leave five events: 1 for an addition and 2 for the successful removal. The
    // addition of 0 and the two refused removals together leave only the 0.
    EXPECT_EQ(received, (std::vector{1, 0, 2, 1, 1}));

    // A damaged save with a negative amount.
    bag.LoadText(R"({"1001":{"id":1001,"num":7},"5002":{"id":5002,"num":-3}})");
    // Only item 1001 is counted; the entry with -3 is not.
    EXPECT_EQ(bag.GetAllItemInfo().size(), 1u);
    EXPECT_FALSE(bag.HasSelectBox());
}

TEST(Rewards, PayTakesAllCostsOrNothing)
{
    TestGame game;
    auto& bag = The<ItemManager>();
    // New players own diamonds, so these are removed first to make the amounts below exact.
    bag.RemoveItemHas(1002, "test");
    bag.AddItemList({{1001, 50}, {1002, 5}}, "test");
    // Lets the events of this preparation pass before the handler is added, or they would appear
    // in the log of the first case.
    game.Run(0.1f);
    std::string log;
    engine::Scope scope;
    scope.On<DBItemUpdateEvent>([&](const auto& event) { log += Format("{0}x{1} ", event.ItemId, event.ItemNum); });
    const struct {
        std::vector<Reward> Costs;
        bool IsPaid;
        // What is left after the case. All cases share one bag, so the amounts carry over: the
        // third one pays 20 + 10 of 50 bills, and the later ones still find 20.
        int Bills, Diamonds;
        std::string Calls;
    } cases[] = {
        {{{1, 1001, 20}, {1, 1002, 6}}, false, 50, 5, ""},
        {{{1, 1001, 30}, {1, 1001, 30}}, false, 50, 5, ""}, // enough bills for each cost, but not for their sum
        {{{1, 1001, 20}, {1, 1001, 10}, {1, 1002, 5}}, true, 20, 0, "1001x20 1001x10 1002x5 "},
        {{{1, 1002, 0}}, true, 20, 0, ""},
        {{}, true, 20, 0, ""},
    };
    for (const auto& one : cases) {
        EXPECT_EQ(bag.Pay(one.Costs, "test"), one.IsPaid);
        EXPECT_EQ(bag.GetItemNum(1001), one.Bills);
        EXPECT_EQ(bag.GetItemNum(1002), one.Diamonds);
        game.Run(0.1f);
        // Also empties the log for the next case.
        EXPECT_EQ(std::exchange(log, ""), one.Calls);
    }
}

TEST(Rewards, ReceiveRewardGrantsTheValidPartsOfACell)
{
    TestGame game;
    auto& bag = The<ItemManager>();
    const int diamonds = bag.GetItemNum(1002);
    // A reward has either two numbers, item and count, or three, with the type first: {2, 1007, 1}
    // is hero 1007.
    const auto data =
        RewardUtility::ReceiveReward(GetDRItem(1001), {{1002, 50}, {2, 1007, 1}, {9, 9, 9}}, "test", {}, true);
    ASSERT_EQ(data.OriginUIItemInfos.size(), 3u); // invalid rewards are skipped
    EXPECT_TRUE(game.TakeError("is not a valid reward"));
    EXPECT_EQ(data.OriginUIItemInfos[0].PropSituation, 3);
    EXPECT_EQ(data.OriginUIItemInfos[1].PropSituation, 0);
    // The list offers 50 diamonds, but this call grants them twice.
    EXPECT_EQ(bag.GetItemNum(1002), diamonds + 100);
    EXPECT_TRUE(The<NewRoleManager>().IsRoleUnLock(1007));
}

// Draws must use the card group's row for the player's level. If the group contains relics of owned heroes, only
// these may be drawn.
TEST(Rewards, CardsMatchGroupAndPlayerLevel)
{
    TestGame game;
    constexpr int ofDaric = 21601, ofJulia = 22201;
    // Edits all rows of a group, so the result does not depend on which of them fits the player's
    // level.
    for (const DRCardPool* row : engine::Rows<DRCardPool>().All()) {
        auto& pool = Edit(*row);
        if (pool.CardRewardGroup == 40) {
            pool.LibWeight = {1};
            // Julia is not owned. With a weight of 1000 against 10, her relic would win nearly
            // every draw if owners were ignored.
            pool.NormalLib = {{ofDaric, 2, 2, 10}, {ofJulia, 1, 3, 1000}};
        }
        if (pool.CardRewardGroup == 41) {
            // Only the third library has a weight, so each draw must come from StarItemLib.
            pool.LibWeight = {0, 0, 5};
            pool.StarItemLib = {{1002, 7, 7, 1}};
        }
        // This row needs a player level that is not reached.
        if (pool.CardRewardGroup == 42) {
            // Moves the row into group 41, where draws must pass over it, and leaves group 42
            // without rows, so drawing from 42 throws. This comes after the check for 41, so the
            // moved row keeps its own contents.
            pool.CardRewardGroup = 41;
            pool.CardRewardUnlock = 99;
        }
    }
    const auto relics = CardUtility::ExtractCardData(40, 20);
    EXPECT_EQ(relics.size(), 20u);
    EXPECT_TRUE(std::all_of(relics.begin(), relics.end(), [](auto& item) { return item.ItemId == ofDaric; }));
    EXPECT_EQ(relics[0].ItemNumber, 2);
    const auto cards = CardUtility::ExtractCard(41, 2);
    ASSERT_EQ(cards.size(), 2u);
    // Checks id and number at once: 1002 * 10 + 7.
    EXPECT_EQ(cards[1].ID * 10 + cards[1].Number, 10027);
    EXPECT_THROW(CardUtility::ExtractCard(42, 1), std::exception);
}

// The first copy unlocks the hero and the second turns into fragments. Together with the bills,
// this makes three entries out of the two that were granted.
TEST(Rewards, SecondCopyOfAHeroBecomesFragments)
{
    TestGame game;
    VOUIItemInfo two = Hero(1007);
    two.SetNumber(2);
    int received = 0;
    engine::Scope events;
    events.On<DBItemUpdateEvent>([&](const auto&) { ++received; });
    const auto data = RewardUtility::Grant({two, Item(1001, 7)}, "test");
    game.Run(0.1f);
    EXPECT_EQ(received, 1); // one event, because all items are saved together
    ASSERT_EQ(data.OriginUIItemInfos.size(), 3u);
    ASSERT_EQ(data.NewUIItemInfos->size(), 3u);
    EXPECT_EQ((*data.NewUIItemInfos)[0].Type, UIItemTypeEnum::Role);
    EXPECT_EQ((*data.NewUIItemInfos)[1].Type, UIItemTypeEnum::RoleDebris);
    EXPECT_TRUE(The<NewRoleManager>().IsRoleUnLock(1007));
    EXPECT_GT(The<ItemManager>().GetItemNum((*data.NewUIItemInfos)[1].ID), 0);
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Bill), 7);
}

TEST(Rewards, RandomBoxesFollowTheirWeights)
{
    TestGame game;
    std::map<int, int> drawn;
    constexpr int draws = 100000;
    constexpr int heroes = 10010, weapons = 10011; // items that replace fragments of any hero or weapon
    for (int i = 0; i < draws; ++i) {
        const int id = RewardUtility::GetRandomReward(false, 1001).ID;
        // Ids below 10010 count as themselves. Above, the last digit decides: 10020 would count
        // for heroes, 10011 for weapons.
        ++drawn[id < heroes ? id : id % 10 == 0 ? heroes : weapons];
    }
    const std::map<int, float> shares{{1001, 0.5f},  {2001, 0.1f},    {3001, 0.1f},
                                      {1002, 0.12f}, {heroes, 0.12f}, {weapons, 0.06f}};
    // An item that is not in the table makes at() throw, so unexpected draws fail too. With 100000
    // draws, chance moves a share of 0.5 by about 0.0016, far less than the tolerance.
    for (const auto& [id, count] : drawn) EXPECT_NEAR(float(count) / draws, shares.at(id), 0.01f) << id;
    // Finds items that were never drawn, which the loop cannot notice.
    EXPECT_EQ(drawn.size(), shares.size());

    const auto data = RewardUtility::Grant({Item(5001, 3)}, "test");
    // The three boxes are opened at once: each gives one entry, and none stays in the bag.
    EXPECT_EQ(data.OriginUIItemInfos.size(), 3u);
    EXPECT_EQ(The<ItemManager>().GetItemNum(5001), 0);
}

// Each of two level-ups must be announced in the lobby, one after the other.
TEST(Rewards, EveryLevelUpIsAnnounced)
{
    TestGame game;
    // Grants exactly the experience that each level needs, in two calls, so that there are two
    // separate level-ups.
    for (const int level : {1, 2}) The<PlayerManager>().AddPlayerExp(GetDRPlayerLevelByLevel(level).PlayerEXP);
    for (const char* before : {"1", "2"}) {
        game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::PlayerUpgradeTipsForm) != nullptr; }, 3);
        EXPECT_EQ(game.At("PlayerUpgradeTipsForm.mainPanel.lv1").Text(), before);
        The<engine::Forms>().Close(UIFormId::PlayerUpgradeTipsForm);
    }
}

TEST(Rewards, ThreeLevelsAtOnceGrantAllRewards)
{
    // Optional, so that the test can destroy this game and start another one from its saves.
    std::optional<TestGame> game(std::in_place);
    const auto& third = GetDRPlayerLevelByLevel(3);
    Edit(third).PlayerReward = {{3, 1007}};
    int need = 0;
    for (const int level : {1, 2, 3}) need += GetDRPlayerLevelByLevel(level).PlayerEXP;
    // Item 4001 is turned into experience. The sum for levels 1 to 3 plus 5 leads to level 4 with
    // 5 points left.
    std::ignore = RewardUtility::Grant({Item(4001, need + 5)}, "test");
    const engine::TemporaryFolder killed;
    // No frame runs between the grant and this copy, so the copy holds only what Grant itself has
    // saved, as if the game had been killed right after it.
    game->CopySavesTo(killed.Path);
    auto& player = The<PlayerManager>();
    EXPECT_EQ(player.GetPlayerLevel(), 4);
    EXPECT_EQ(player.GetPlayerInfo().PlayerExp, 5);
    EXPECT_TRUE(The<NewRoleManager>().IsRoleUnLock(1007));
    // Three levels at once share one announcement, whose only reward is the hero of level 3.
    ASSERT_EQ(player.VoPlayerUpgradeTipData.size(), 1u);
    EXPECT_EQ(player.VoPlayerUpgradeTipData[0].Rewards.size(), 1u);
    EXPECT_TRUE(player.CheckHasReward()); // player levels 2 and 4 have items to collect
    std::vector<size_t> received;         // number of rewards in each event
    engine::Scope events;
    events.On<DBPlayerLevelRewardReceiveEvent>(
        [&](const auto& event) { received.push_back(event.GetRewardFormData.OriginUIItemInfos.size()); });
    player.ReceivePlayerLevelReward(2);
    // The second call must grant nothing; its event has an empty list.
    player.ReceivePlayerLevelReward(2);
    EXPECT_EQ(player.GetDBPlayerLvRewardInfo(2)->state, 2);
    game->Run(0.1f);
    EXPECT_EQ(received, (std::vector<size_t>{2, 0}));
    // Ends the handler before the game that sends its events is destroyed.
    events.End();

    game.reset();
    game.emplace(TestGameOptions{.DataFolder = killed.Path});
    EXPECT_TRUE(The<NewRoleManager>().IsRoleUnLock(1007));
    EXPECT_EQ(The<PlayerManager>().GetPlayerLevel(), 4);
    EXPECT_TRUE(The<PlayerManager>().CheckHasReward());
    // Locals are destroyed in reverse order, so the folder would otherwise be deleted while the
    // game still runs on it.
    game.reset();
}

TEST(Rewards, CombatPowerIncludesWeaponStarsAndRelics)
{
    TestGame game;
    const auto& heroes = The<NewRoleManager>();
    const VONewRoleInfo daric = *heroes.GetUnlockRoleInfo(1001);
    const VONewWeaponInfo& bow = daric.WeaponInfo;
    Edit(GetDRRoleLevelByRoleNew(1001, daric.RoleLevel)).RoleCE = 100;
    Edit(GetDRRoleStarByRoleNew(1001, daric.RoleStar, 0)).RoleStarFactor = 1.2f;
    Edit(GetDRWeaponLevelNew(bow.WeaponId, bow.WeaponLevel)).WeaponCE = 50;
    engine::Scope relics;
    const int plain = heroes.GetRoleAttack(1001);
    // The table values above make this exact: the weapon's star factor times 50, plus 120 for the
    // hero, cut to a whole number.
    EXPECT_EQ(plain, int(bow.WeaponStarFactor * 50 + 1.2f * 100));
    // The handler replaces the bonus of the relics. It is a share that is added to 1, so 1 doubles
    // the power.
    GetRelicCombatpowerAddition.SetHandler(relics, [](int) { return 1.f; });
    EXPECT_EQ(heroes.GetRoleAttack(1001), 2 * plain);
    EXPECT_THROW(heroes.GetRoleAttack(1007), std::exception);

    // Starts with a text, to show that a successful check clears it.
    std::string missing = "?";
    The<ItemManager>().AddItem(ItemIdEnum::Bill, 10, "test");
    // A cost of 0 is met even by an item that the player does not own.
    EXPECT_TRUE(heroes.IsItemListEnough({{ItemReward, 1001, 10}, {ItemReward, 1005, 0}}, missing) && missing.empty());
    EXPECT_FALSE(heroes.IsItemListEnough({{ItemReward, 1001, 11}, {ItemReward, 1005, 1}}, missing));
    // Both items are short, but only the first one is named.
    EXPECT_EQ(missing, "Bills");
}

TEST(Rewards, TeamsKeepGapsUntilTheyAreRemoved)
{
    std::vector<int> slots{0, 1003, 0, 1001, 1002};
    // The team works directly on this vector, so the checks below read the slots from it.
    HeroTeam team(slots);
    EXPECT_TRUE(team.RemoveGaps());
    EXPECT_EQ(slots, (std::vector{1003, 1001, 1002, 0, 0}));
    EXPECT_TRUE(team.Remove(1003));
    // Removing 1003 has left a gap in the first slot, so a team of one place is not full, although
    // two heroes remain behind it.
    EXPECT_FALSE(team.IsFull(1));
    // The new hero takes the first gap, which gives 1004, 1001, 1002. Adding the same hero again
    // is refused.
    EXPECT_TRUE(team.Add(1004));
    EXPECT_FALSE(team.Add(1004));
    EXPECT_TRUE(team.IsFull(3));
    EXPECT_TRUE(team.Truncate(2));
    EXPECT_EQ(slots, (std::vector{1004, 1001, 0, 0, 0}));
    std::vector<int> missing;
    // A team without any slots does not count as full.
    EXPECT_FALSE(HeroTeam(missing).IsFull());
}

TEST(Rewards, VipGradeAddsBonuses)
{
    TestGame game;
    auto& vip = The<VipManager>();
    const int before = vip.GetPlayerCurrentVipGrade();
    // Enough experience to reach a grade that has both bonuses checked below.
    vip.CollectExp(100000);
    EXPECT_GT(vip.GetPlayerCurrentVipGrade(), before);
    EXPECT_TRUE(vip.VipBonus_HasAds(VipPrevilegeEnum::normalNoAds));
    float speed = 0;
    EXPECT_TRUE(vip.VipBonus_SpeedUp(VipPrevilegeEnum::speedup, speed));
    EXPECT_EQ(speed, 2.5f);
    std::vector<VOItemInfo> items{{1001, 1000}};
    vip.VipBonus_Reward(items, VipPrevilegeEnum::normalNoAds);
    EXPECT_GE(items.size(), 1u);
}

}
