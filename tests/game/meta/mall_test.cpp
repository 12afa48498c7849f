#include "engine/base/calendar.h"
#include "engine/base/fields.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/adverts.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/red_tags.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/lobby_entry.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/prop_info_data.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/battle_pass_manager.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/views/role_view.h"
#include "game/sdk/reports.h"
#include "game/sdk/sdk_component.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

#include <map>
#include <set>

using namespace game;
using engine::The;

namespace {

// An app store that sells everything and waits until the test calls Pay.
struct Store : SdkChannel {
    std::string Delivered;
    int Orders = 0;
    SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) override
    {
        if (method == "sendIapReward" && Read<std::string>(arguments[0]).starts_with("after")) Delivered += "+";
        if (method == "getCloudConfig") return std::string("true");
        return {};
    }
    void Pay(int goods, int code) { Listener(SdkFlag::Payment, code, code == 1 ? Order(goods, ++Orders) : ""); }
    static Store& Open()
    {
        auto made = std::make_unique<Store>();
        Store& store = *made;
        The<SDKComponent>().InitSDK({}, std::move(made));
        std::vector<TalvoraPaymentInfo> products;
        for (const char* id : {"1001", "2001"})
            products.push_back({.item = std::string(SDKComponent::m_ProductId) + id, .price = "600"});
        store.Listener(SdkFlag::Products, 1, engine::WriteJson(ProductsAnswer{engine::WriteJson(products)}));
        return store;
    }
    static std::string Order(int goods, int number = 0)
    {
        return engine::WriteJson(TalvoraOrderInfo{"", Format("{0}-{1}", goods, number),
                                                  SDKComponent::m_ProductId + std::to_string(goods), ""});
    }
};

// Goods 1001: diamonds, doubled the first time. 2001: a pack that can be bought once. 3001: goods for watching an
// advert.
struct MallTest : testing::Test {
    TestGame Game{{.IsToLobby = false}}; // does not open the lobby yet, so that the test can replace table rows
    MallManager& Mall = The<MallManager>();
    Store* Shop = nullptr;
    engine::Scope Events;
    std::string Calls;

    MallTest()
    {
        PutRows<DRRechargeLib>(3, [](DRRechargeLib& row, int i) {
            row.Id = (i + 1) * 1000 + 1;
            row.RechargeType = GoodsKind(i + 1);
            row.RechargeTimes = 1;
            row.RechargeItem = {{1, 1002, 60}};
            row.RechargePrice = {1, 0, 6};
            row.PreferentialTimes = 1;
            row.VIPexperience = i ? 0 : 100;
        });
        Game.ToLobby();
        Shop = &Store::Open();
        Mall.Init();
        Events.On<DBCommodityBuyEvent>([this](const DBCommodityBuyEvent& event) {
            Calls += event.ResponseResult == DBResponseResultEnum::SUCCESS ? "bought " : "refused ";
        });
    }
    int Diamonds() const { return The<ItemManager>().GetItemNum(1002); }
    std::string Take()
    {
        Game.Run(0.1f);
        return std::exchange(Calls, "");
    }
};

}

TEST_F(MallTest, PaidGoodsArriveExactlyOnce)
{
    const PurchaseTexts texts{"商城", "宝石", "宝石充值1001"};
    const int before = Diamonds();
    const auto buy = [&](int code) {
        Mall.DiamondMall.BuyCommodity(Mall.DiamondMall.GetVOCommodityInfo(1001), texts);
        // A double click must not buy twice.
        Mall.DiamondMall.BuyCommodity(Mall.DiamondMall.GetVOCommodityInfo(1001), texts);
        Shop->Pay(1001, code);
    };
    buy(-2);
    buy(-1);
    EXPECT_EQ(Take(), "refused refused ");
    EXPECT_EQ(Diamonds(), before);
    buy(1);
    EXPECT_EQ(Take(), "bought ");
    EXPECT_EQ(Diamonds(), before + 120);
    EXPECT_EQ(The<VipManager>().GetPlayerCurrentVipGrade(), 1);
    buy(1);
    EXPECT_EQ(Diamonds(), before + 180);
    EXPECT_EQ(Mall.DiamondMall.GetCommodityBuyTimes(1001), 2);
    EXPECT_EQ(Shop->Delivered, "++");
    Take();

    const auto pack = Mall.FirstGift.GetVOCommodityInfo(2001);
    EXPECT_TRUE(Mall.FirstGift.HasFirstGift(2001));
    Mall.FirstGift.BuyCommodity(pack, texts);
    Shop->Pay(2001, 1);
    EXPECT_FALSE(Mall.FirstGift.HasFirstGift(2001) || Mall.FirstGift.HasFirstGift(4001));
    // Sold out: refused without calling the store.
    Mall.FirstGift.BuyCommodity(Mall.FirstGift.GetVOCommodityInfo(2001), texts);
    EXPECT_EQ(Take(), "bought refused ");
    EXPECT_EQ(Diamonds(), before + 240);
}

// Delivers orders that were paid for in an earlier run. If no module can deliver the goods, the order stays open.
TEST_F(MallTest, LateOrdersAreDelivered)
{
    const int before = Diamonds();
    for (const int goods : {1001, 3001, 9999}) Shop->Listener(SdkFlag::MissedOrder, 1, Store::Order(goods));
    The<SDKComponent>().CheckRecover();
    The<SDKComponent>().CheckRecover();
    EXPECT_EQ(Diamonds(), before + 120);
    EXPECT_EQ(Shop->Delivered, "+");
    Mall.SetDeliverer(GoodsKind::Video, [](const DRRechargeLib&) {});
    The<SDKComponent>().CheckRecover();
    EXPECT_EQ(Shop->Delivered, "++");
    EXPECT_TRUE(Game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::CommonGetRewardForm) != nullptr; }, 5));
}

namespace {

// The game's own goods, with a clock that the test can change.
struct ShopTest : testing::Test {
    TestGame Game;
    MallManager& Mall = The<MallManager>();
    engine::Scope Events;
    std::vector<int> Bought;
    std::string Renewed;
    Outcome AdvertOutcome = Outcome::Done;

    ShopTest()
    {
        ShowAds.SetHandler(Events, [this](AdvertCallback callback, const std::string&, BattleModeEnum, int) {
            callback(AdvertOutcome);
            return true;
        });
        HasAdvert.SetHandler(Events, [] { return true; });
        Events.On<DBCommodityBuyEvent>([this](const auto& event) { Bought.push_back(event.CommodityInfo.Id); });
        Events.On<DBMallGiftRefreshEvent>(
            [this](const auto& event) { Renewed += std::to_string(int(event.GiftType)) + " "; });
        Give(1002, 1000);
    }
    ~ShopTest() override { Events.End(); }
    static void Give(int item, int count)
    {
        std::ignore = RewardUtility::Grant({RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(item, count))}, "");
    }
    static int Has(int item) { return The<ItemManager>().GetItemNum(item); }
    void Wait(TimeSpan time)
    {
        The<engine::Calendar>().Set(The<engine::Calendar>().Now() + time);
        for (int i = 0; i < 2; ++i) Mall.Tick();
        Game.Run(0.1f);
    }
};

}

TEST_F(ShopTest, AdvertGoodsHaveAPauseAndADailyLimit)
{
    auto& gifts = Mall.VideoGift;
    const auto watch = [&](Outcome advertOutcome) {
        AdvertOutcome = advertOutcome;
        gifts.PlayVideo(gifts.GetVOCommodityInfo(8001), "");
        return Has(1002);
    };
    EXPECT_TRUE(gifts.HasRed(8001));
    EXPECT_EQ(watch(Outcome::NotStarted), 1100); // advert not started: no effect
    EXPECT_EQ(watch(Outcome::Failed), 1100);     // no diamonds, but the pause before the next advert starts
    EXPECT_EQ(watch(Outcome::Done), 1100);
    for (const int diamonds : {1115, 1130, 1145, 1145}) { // the advert pays three times a day
        Wait(TimeSpan::Minutes(11));
        EXPECT_EQ(watch(Outcome::Done), diamonds);
    }
    EXPECT_FALSE(gifts.HasRed(8001));
    Wait(TimeSpan::Hours(24));
    EXPECT_EQ(watch(Outcome::Done), 1160);
}

TEST_F(ShopTest, ChestsOpenForAnAdvertAPriceOrAfterWaiting)
{
    auto& chests = Mall.Chests;
    const auto open = [&](int chest, void (BoxGiftModule::*buy)(const VOBoxGiftData&)) {
        const size_t before = Bought.size();
        (chests.*buy)(chests.GetVOInfo()[size_t(chest)]);
        Game.Run(0.1f);
        return Bought.size() > before;
    };
    EXPECT_TRUE(chests.Box0RedTag());
    EXPECT_TRUE(open(0, &BoxGiftModule::BuyBox0));
    EXPECT_FALSE(open(0, &BoxGiftModule::BuyBox0)); // refused: the player must wait after the first opening
    Wait(TimeSpan::Minutes(6));
    EXPECT_TRUE(open(0, &BoxGiftModule::BuyBox0));

    const int before = Has(1002);
    EXPECT_TRUE(open(1, &BoxGiftModule::BuyBox1));
    EXPECT_EQ(Has(1002), before - 60);
    EXPECT_FALSE(chests.Box2RedTag()); // no red dot: new players must pay for their first opening of this chest
    EXPECT_TRUE(open(2, &BoxGiftModule::BuyBox2));
    EXPECT_EQ(Has(1002), before - 210);
    Wait(TimeSpan::Days(2) + TimeSpan::Minutes(1));
    EXPECT_TRUE(chests.Box2RedTag());
    EXPECT_TRUE(open(2, &BoxGiftModule::BuyBox2));
    EXPECT_EQ(Has(1002), before - 210);
    The<ItemManager>().Pay({{ItemReward, 1002, Has(1002)}}, "");
    EXPECT_FALSE(open(1, &BoxGiftModule::BuyBox1));
}

TEST_F(ShopTest, BlackMarketChangesDailyAndOnRestock)
{
    auto& market = Mall.ExchangeModule;
    const auto panel = [&] { return market.GetRoleShopRoleVOData().front(); };
    std::multiset<float> ratios;
    for (const auto& goods : panel().GiftList) {
        ratios.insert(goods.Ratio);
        if (goods.Id == ExchangeGiftModule::SurpriseGoods) {
            EXPECT_EQ(goods.Ratio, 0);
            EXPECT_EQ(goods.RewardInfoList[0].ShowNumber, 1);
        }
    }
    EXPECT_EQ(ratios.count(0.5f), 1u);
    EXPECT_EQ(ratios.count(0.8f), 1u);

    const int diamonds = Has(1002);
    const auto goods = panel().GiftList.at(3);
    market.Buy(goods);
    market.Buy(panel().GiftList.at(3)); // refused: sold only once per day
    EXPECT_EQ(Has(1002), diamonds - int(goods.Price));
    market.RefreshBlackMartketGift(panel()); // the first restock of a day is free
    EXPECT_EQ(panel().GiftList.at(3).Surplus, 1);
    int paid = 0;
    for (int cost : {10, 20, 30, 40, 50, 0, 0}) {
        market.RefreshBlackMartketGift(panel());
        EXPECT_EQ(Has(1002), diamonds - int(goods.Price) - (paid += cost));
    }
    Wait(TimeSpan::Days(1));
    EXPECT_EQ(panel().RefreshTimes, 0);
    EXPECT_NE(Renewed.find("11 "), std::string::npos);
}

TEST_F(ShopTest, PaidRestockBringsNoDiamonds)
{
    auto& market = Mall.ExchangeModule;
    const auto buyDiamonds = [&] {
        const auto panel = market.GetRoleShopRoleVOData().front();
        for (const auto& goods : panel.GiftList) {
            if (goods.RewardInfoList[0].ID == 1002) market.Buy(goods);
        }
    };
    market.RefreshBlackMartketGift(market.GetRoleShopRoleVOData().front()); // free
    buyDiamonds();
    const int diamonds = Has(1002);
    market.RefreshBlackMartketGift(market.GetRoleShopRoleVOData().front());
    buyDiamonds();
    EXPECT_LE(Has(1002), diamonds);
}

// An item on the black market must not cost more than in the heroes' shop. If that shop does not sell the item, the
// limit is the price in diamonds that players pay for each missing item.
TEST_F(ShopTest, BlackMarketPricesAreNotHigherThanOthers)
{
    constexpr int Drawn = 11;
    std::map<int, float> prices; // price of one item in diamonds
    for (const auto* item : engine::Rows<DRItem>().All()) {
        if (item->TransformDiamond > 0) prices[item->Id] = item->TransformDiamond;
    }
    const auto forOne = [](const DRRechargeLib& goods, int count) {
        return goods.RechargePrice.at(2) / float(count);
    };
    const auto ofKind = [](GoodsKind kind) {
        std::vector<const DRRechargeLib*> found;
        for (const auto* goods : engine::Rows<DRRechargeLib>().All()) {
            const auto& price = goods->RechargePrice;
            if (goods->RechargeType == kind && price.at(0) == 3 && price.at(1) == 1002) found.push_back(goods);
        }
        return found;
    };
    for (const DRRechargeLib* goods : ofKind(GoodsKind::HeroShop))
        prices[goods->RechargeItem.at(0).at(1)] = forOne(*goods, goods->RechargeItem[0].at(2));
    int compared = 0;
    const auto compare = [&](const DRRechargeLib& goods, int item, int count) {
        if (!prices.contains(item)) return;
        EXPECT_LE(forOne(goods, count), prices[item]) << goods.Id << ": item " << item;
        ++compared;
    };
    for (const DRRechargeLib* goods : ofKind(GoodsKind::BlackMarket)) {
        const auto& cell = goods->RechargeItem.at(0);
        if (cell.at(0) == 1) compare(*goods, cell.at(1), cell.at(2));
        if (cell[0] != 2 || cell[1] != Drawn) continue;
        // Some black-market goods contain a random amount of a random item. Even with the smallest amount, one item
        // must not cost more than its price in `prices`.
        for (const auto& entry : GetDrCardPool(Drawn, 1).ExpItemLib) compare(*goods, entry.at(0), entry.at(1));
    }
    EXPECT_GT(compared, 3);
}

TEST_F(ShopTest, PlayingTimeUnlocksGiftsInOrder)
{
    auto& gifts = Mall.OnLineGift;
    std::string taken;
    for (int second = 0; second < 3100; ++second) {
        Mall.Tick();
        if (!gifts.HasReward()) continue;
        const auto gift = gifts.GetVOOnLineInfo();
        gifts.CollectGift(gift);
        gifts.CollectGift(gift); // a double click must not collect two gifts
        taken += std::to_string(gift.Id) + " ";
    }
    EXPECT_EQ(taken, "7001 7002 7003 ");
    Game.Run(0.1f);
    EXPECT_EQ(Bought.size(), 3u);
    Wait(TimeSpan::Days(1));
    EXPECT_EQ(gifts.GetVOOnLineInfo().Id, 7001);
}

// A stage that is lost three times starts an offer, which ends after its time limit.
TEST(ShopOffers, OffersStartAfterLossesAndEndInTime)
{
    TestGame game;
    auto& offers = The<MallManager>().RecommendGift;
    const auto lose = [&] {
        Fire(StagePassEvent{1, 1051, 1, BattleFinishResultEnum::ROLE_ALL_DEAD});
        game.Run(0.1f);
    };
    lose();
    lose();
    EXPECT_FALSE(offers.HasGift());
    lose();
    ASSERT_TRUE(offers.HasGift());
    const auto pack = offers.GetRecommondGiftVOData().at(0);
    EXPECT_EQ(pack.Id, 20001);
    EXPECT_EQ(pack.RewardInfoList.size(), 3u);
    EXPECT_EQ(pack.RewardInfoList2.size(), 1u);
    const int bills = The<ItemManager>().GetItemNum(1001);
    offers.ReceiveFreeGift(pack);
    offers.ReceiveFreeGift(pack);
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 1000);

    The<engine::Calendar>().Set(The<engine::Calendar>().Now() + TimeSpan::Hours(1));
    Fire(StagePassEvent{1, 1051, 1, BattleFinishResultEnum::MISSION_SUCESS});
    for (int i = 0; i < 3; ++i) lose(); // three defeats start the same offer again, with a new free gift
    offers.ReceiveFreeGift(pack);
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 1000);
    const auto again = offers.GetRecommondGiftVOData().at(0);
    EXPECT_EQ(again.Id, pack.Id);
    offers.ReceiveFreeGift(again);
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 2000);

    The<engine::Calendar>().Set(The<engine::Calendar>().Now() + TimeSpan::Hours(28));
    offers.Update();
    EXPECT_FALSE(offers.HasGift());
}

// The same pack is offered twice but can be bought once. The remaining offer keeps its free gift, and its buy button
// is disabled.
TEST(ShopOffers, PackOfferedTwiceIsSoldOnce)
{
    TestGame game;
    auto& offers = The<MallManager>().RecommendGift;
    for (int times = 0; times < 2; ++times) {
        The<engine::Calendar>().Set(The<engine::Calendar>().Now() + TimeSpan::Hours(1));
        Fire(StagePassEvent{1, 1051, 1, BattleFinishResultEnum::MISSION_SUCESS});
        for (int lost = 0; lost < 3; ++lost) Fire(StagePassEvent{1, 1051, 1, BattleFinishResultEnum::ROLE_ALL_DEAD});
        game.Run(0.1f);
    }
    const auto packs = offers.GetRecommondGiftVOData();
    ASSERT_EQ(packs.size(), 2u);
    game.Open(UIFormId::RecommendGiftForm);
    offers.BuyResult(true, packs[1], RecommendGiftModule::TextsOf(packs[1]));
    game.Run(0.5f);
    const auto left = offers.GetRecommondGiftVOData();
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(left[0].EndTime, packs[0].EndTime);
    EXPECT_FALSE(game.At("RecommendGiftForm.giftList.0.window.buy").IsEnabled());
    if (game.App->HasWindow()) game.Picture("offer_twin");

    const int bills = The<ItemManager>().GetItemNum(1001);
    offers.ReceiveFreeGift(left[0]);
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 1000);
    EXPECT_FALSE(offers.HasGift());
}

// If the player owns the hero, the pack grants fragments instead, or star dust if the hero has all stars. The page
// must say so before the purchase.
TEST(ShopOffers, PackOfAnOwnedHeroNamesItsReplacement)
{
    TestGame game;
    for (const char* expected : {"Omega comes at once", "Omega's Fragments", "Star Dust"}) {
        game.Open(UIFormId::RoleOmegaGiftForm);
        const std::string text = game.At("RoleOmegaGiftForm.roleInfo.roleContent").Text();
        EXPECT_NE(text.find(expected), text.npos) << text;
        const auto granted =
            RewardUtility::Grant({RewardUtility::VORoleInfoToVOUIItemInfo(VONewRoleInfo(1005))}, "test");
        const VOUIItemInfo& got = granted.NewUIItemInfos->at(0);
        if (got.Type != UIItemTypeEnum::Role) {
            EXPECT_TRUE(text.ends_with(Format("{0} ×{1}", got.ItemName, got.Number))) << text;
            The<NewRoleManager>().GetDBRoleInfo(1005)->roleStar =
                The<NewRoleManager>().GetRoleInfo(1005)->RoleMaxStar;
        }
        The<engine::Forms>().Close(UIFormId::RoleOmegaGiftForm);
        game.Run(0.1f);
    }
}

TEST(ShopOffers, PageWithoutPacksSellsNothing)
{
    TestGame game;
    ASSERT_TRUE(The<PermanentManager>().Packs().empty());
    game.Open(UIFormId::PermanentAdFreeForm);
    game.Press("PermanentAdFreeForm.buyBtn");
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::PermanentAdFreeForm));
}

// A victory unlocks the steps of its stage. Their free rewards can be collected at once, the paid ones after buying
// the pass.
TEST(BattlePasses, VictoriesUnlockFreeAndPaidRewards)
{
    TestGame game;
    auto& passes = The<BattlePassManager>();
    engine::Scope events;
    std::string log;
    events.On<DBBattlePassCollectRewardEvent>([&log](const DBBattlePassCollectRewardEvent& event) {
        log += std::to_string(event.BattleId) + (event.Normal ? "n" : "") + (event.Vip ? "v " : " ");
    });
    const auto take = [&](int step) {
        passes.CollectReward(step);
        game.Run(0.1f);
        return std::exchange(log, "");
    };
    EXPECT_EQ(take(101), "");
    for (const auto result : {BattleFinishResultEnum::ROLE_ALL_DEAD, BattleFinishResultEnum::MISSION_SUCESS}) {
        Fire(StagePassEvent{1, 1021, 1, result});
        game.Run(0.1f);
        EXPECT_EQ(passes.HasGiftCollect(PassType::Star), result == BattleFinishResultEnum::MISSION_SUCESS);
    }
    EXPECT_TRUE(passes.HasGiftCollect(PassType::Breakthrough));
    EXPECT_FALSE(passes.HasGiftCollect(PassType::Fund));
    EXPECT_EQ(take(101) + take(101), "101n ");
    game.Open(UIFormId::BattlePass, int(PassType::Star));
    game.Run(0.5f);
    EXPECT_EQ(game.At("BattlePass.rewardList.0").PageIndex("taken"), 1);
    EXPECT_EQ(game.At("BattlePass.rewardList.1").PageIndex("taken"), 0);
    game.ClearLobby();
    const int grade = The<VipManager>().GetPlayerCurrentVipGrade();
    EXPECT_TRUE(RecoverBuy(5001)); // delivers an order that was paid for
    EXPECT_GT(The<VipManager>().GetPlayerCurrentVipGrade(), grade);
    EXPECT_EQ(take(101) + take(101), "101v ");
    EXPECT_TRUE(RecoverBuy(5003));
    EXPECT_EQ(take(301), "301nv ");
    EXPECT_FALSE(passes.IsComplete({PassType::Star}));

    The<ChapterManager>().StagePass(1011); // the stage was won before the save contained the battle pass
    // The save contains a step that the table no longer has.
    passes.LoadText(R"({"BattlePassInfo":"{\"1\":{\"BattlePassStatus\":{\"999\":1}}}"})");
    EXPECT_TRUE(passes.HasGiftCollect(PassType::Fund));
    EXPECT_FALSE(passes.HasGiftCollect(PassType::Star));
    // If a saved battle pass contains a reward state outside 0–3, loading must change it to the nearest valid state.
    for (const auto& [saved, state] : {std::pair{"-5", 0}, {"99", 3}}) {
        passes.LoadText(R"({"BattlePassInfo":"{\"1\":{\"BattlePassStatus\":{\"101\":)" + std::string(saved) +
                        R"(}}}"})");
        EXPECT_EQ(passes.GetVOBattlePassInfo(PassType::Star)->Reward.at(0).Statu, state) << saved;
    }
}

// VIP grades remove the adverts, even if the save of the advert-free packs is lost.
TEST(AdFreePacks, VipGradeRemovesAdverts)
{
    TestGame game;
    auto& packs = The<PermanentManager>();
    EXPECT_FALSE(IsAdFree(1) || packs.HasBuy());
    The<VipManager>().CollectExp(100000);
    game.Run(0.1f);
    EXPECT_TRUE(IsAdFree(1) && IsAdFree(2) && packs.HasBuy());
    packs.LoadText("{}"); // loads a save without the flags that the VIP upgrade has set
    EXPECT_TRUE(IsAdFree(1));
    The<RedTags>().Refresh();
    EXPECT_FALSE(The<RedTags>().GetRedTag(105)); // never lit: no page has a button for the free gifts
    const int bills = The<ItemManager>().GetItemNum(1001);
    for (int i = 0; i < 3; ++i) {
        packs.CollectFreeGift(i);
        packs.CollectFreeGift(i);
    }
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 2000);
}

TEST(ShopPage, MarksGoodsThatAHeroWithAllStarsDoesNotNeed)
{
    TestGame game;
    for (int stage = 1011; stage <= 1091; stage += 10) The<ChapterManager>().StagePass(stage);
    game.Run(0.1f);
    auto& market = The<MallManager>().ExchangeModule;
    const auto panel = [&] { return market.GetRoleShopRoleVOData().front(); };
    Edit(GetDRRechargeLib(10304)).RechargeItem = {{1, 10011, 3}}; // parts for Daric's crossbow
    market.RefreshBlackMartketGift(panel());
    const auto marks = [&] {
        The<engine::Forms>().Open(UIFormId::MenuForm, MenuPanelIndexEnum::Mall);
        game.Run(0.5f);
        std::string text;
        for (const int goods : {0, 2, 3}) // Daric's fragments, Julia's fragments, Daric's parts
            text += std::to_string(game.At(Format("MallForm.rolePanel.panels.0.list.{0}", goods)).PageIndex("use"));
        return text;
    };
    EXPECT_EQ(marks(), "000");
    DBNewRoleInfo& daric = *The<NewRoleManager>().GetDBRoleInfo(1001);
    daric.roleStar = GetDRRoleBaseNew(1001).RoleStar.at(1);
    daric.weaponInfo->weaponStar = GetDRWeaponBaseNew(daric.weaponInfo->weaponId).WeaponStar.at(1);
    The<engine::Forms>().Close(UIFormId::MallForm);
    EXPECT_EQ(marks(), "201");
    EXPECT_EQ(game.At("MallForm.rolePanel.panels.0.list.0.main.item.mark").Text(), "30");
}

// For surprise goods, the item details must hide the owned amount: it would reveal the item.
TEST(ShopPage, SurpriseGoodsHideTheOwnedAmount)
{
    TestGame game;
    const auto goods = The<MallManager>().ExchangeModule.GetRoleShopRoleVOData().front().GiftList;
    for (const auto& one : goods) {
        const VOUIItemInfo& reward = one.RewardInfoList[0];
        game.Open(UIFormId::PropInfoForm, PropInfoFormData{reward});
        EXPECT_EQ(game.At("PropInfoForm.normalPanel.number").IsVisible(), one.Id != ExchangeGiftModule::SurpriseGoods)
            << reward.ItemName;
        The<engine::Forms>().Close(UIFormId::PropInfoForm);
    }
}

// The longest list of privileges must scroll within the panel and leave space for the hint below it.
TEST(VipPage, NewGradePopupFitsAShortScreen)
{
    TestGame game({.Height = 1280});
    The<VipManager>().CollectExp(100000);
    The<VipManager>().ShowVipLevelUpTips();
    game.Run(1);
    const engine::Widget &content = game.At("VipLevelTipsForm.Content"), &screen = The<engine::Gui>().Root();
    constexpr float hint = 80; // height in pixels of the hint below the panel, including the gap
    EXPECT_GE(content.PointIn(screen).Y, 0);
    EXPECT_LE(content.PointIn(screen, {0, content.Height()}).Y + hint, screen.Height());
    EXPECT_GT(game.At("VipLevelTipsForm.Content.VipPropList").ScrollRange(), 0);
}

TEST(VipPage, GrantsOneGiftADayAndOnePackAGrade)
{
    TestGame game;
    auto& vip = The<VipManager>();
    const auto bills = [] { return The<ItemManager>().GetItemNum(1001); };
    vip.CollectExp(360); // two grades at once must open one popup, also if another order arrives before it
    vip.CollectExp(1);
    EXPECT_EQ(vip.GetPlayerCurrentVipGrade(), 2);
    vip.ShowVipLevelUpTips();
    vip.ShowVipLevelUpTips();
    game.Run(0.5f);
    EXPECT_EQ(game.At("VipLevelTipsForm.Content.beForVipLevel").Text(), "VIP 0");
    EXPECT_GT(game.At("VipLevelTipsForm.Content.VipPropList").CellCount(), 5);
    game.Press("VipLevelTipsForm.Content");
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::VipLevelTipsForm));

    game.Open(UIFormId::VipForm);
    int before = bills();
    // Both are refused: neither is the gift of the player's current grade.
    vip.CollectDaliyGift(10001);
    vip.CollectDaliyGift(10003);
    EXPECT_EQ(bills(), before);
    game.Press("VipForm.Board.dailyBtn");
    EXPECT_EQ(bills(), before += 450);
    vip.CollectDaliyGift(10002);
    vip.BuyCommodity(10003); // refused: grade not reached
    vip.BuyCommodity(10001);
    vip.BuyCommodity(10001);
    EXPECT_EQ(bills(), before += 1000);
    const int diamonds = The<ItemManager>().GetItemNum(1002);
    vip.BuyCommodity(10002);
    EXPECT_EQ(bills(), before + 2000);
    EXPECT_EQ(The<ItemManager>().GetItemNum(1002), diamonds - 60);

    vip.CollectExp(700); // third grade: 6 new privileges, 2 improved, 10 unchanged
    vip.ShowVipLevelUpTips();
    game.Run(0.5f);
    std::string types, more;
    engine::Widget& lines = game.At("VipLevelTipsForm.Content.VipPropList");
    for (int i = 0; i < lines.CellCount(); ++i) {
        types += std::to_string(lines.Cell(i).PageIndex("type"));
        more += lines.Cell(i).At("more.AddText").Text();
    }
    EXPECT_EQ(types, "111111220000000000");
    EXPECT_EQ(more, "+5%+10%");
}

// Stage 5 unlocks the shop. The first purchase of diamonds grants twice the amount.
TEST(Shop, UnlocksWithStageFiveAndSellsGoods)
{
    TestGame game;
    Store& store = Store::Open();
    const auto diamonds = [] { return The<ItemManager>().GetItemNum(1002); };
    const auto offers = [] { return The<LobbyEntries>().AvailableEntries(LobbySlot::Left).size(); };
    for (int stage = 1011; stage <= 1041; stage += 10) The<ChapterManager>().StagePass(stage);
    game.Run(0.2f);
    std::vector<std::string> clicks;
    engine::Scope events;
    events.On<ClickReport>([&](const ClickReport& click) { clicks.push_back(click.Name); });
    game.Press("MenuForm.bottomCom.shop");
    game.Press("MenuForm.main.top.top.toShop"); // the diamond counter also opens the shop
    EXPECT_EQ(clicks, std::vector<std::string>(2, "主页商店按钮"));
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::MallForm));
    EXPECT_EQ(offers(), 0u);

    The<ChapterManager>().StagePass(1051);
    game.Run(0.2f);
    EXPECT_EQ(offers(), 1u); // only the newcomer's pack is offered
    game.Press("MenuForm.bottomCom.shop");
    ASSERT_TRUE(The<engine::Forms>().Find(UIFormId::MallForm));
    EXPECT_EQ(game.At("MallForm").PageIndex("panel"), 0);
    game.Press("MenuForm.bottomCom.battle");
    game.Press("MenuForm.main.top.top.toShop");
    EXPECT_EQ(game.At("MallForm").PageIndex("panel"), 3);
    const int before = diamonds();
    const auto buy = [&] {
        game.Press("MallForm.diamondPanel.list.0.buyBtn");
        store.Pay(1001, 1);
        game.Run(0.5f);
    };
    buy();
    EXPECT_EQ(diamonds(), before + 120);
    ASSERT_TRUE(The<engine::Forms>().Find(UIFormId::CommonGetRewardForm));
    EXPECT_EQ(The<VipManager>().GetPlayerCurrentVipGrade(), 1);
    game.Press("CommonGetRewardForm");
    game.Run(0.2f);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::VipLevelTipsForm)); // the purchase also added VIP experience
    The<engine::Forms>().Close(UIFormId::VipLevelTipsForm);
    buy();
    EXPECT_EQ(diamonds(), before + 180);
    game.Press("CommonGetRewardForm");

    The<ItemManager>().AddItem(1002, 1000, "test");
    game.Press("MallForm.bottom.btn0");
    game.Run(0.5f);
    const int rich = diamonds();
    for (const int paid : {0, 10}) { // two quick taps restock the shop only once: for free, then for 10 diamonds
        for (int tap = 0; tap < 2; ++tap) {
            ::game::Press("MallForm.rolePanel.panels.0.restock.refreshBtn");
            game.Run(3 / 60.f);
        }
        game.Run(0.5f);
        EXPECT_EQ(diamonds(), rich - paid);
    }
    game.Press("MallForm.bottom.btn1");
    game.Run(0.2f);
    game.Press("MallForm.boxGiftPanel.box_1.buyBtn");
    EXPECT_LT(diamonds(), before + 1180);
    int taps = 0; // each tap shows one card
    while (game.Run(0.5f), The<engine::Forms>().Find(UIFormId::MallOpenBoxGiftForm) && ++taps < 50)
        game.Press("MallOpenBoxGiftForm.bg");
    EXPECT_GT(taps, 1);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::CommonGetRewardForm)); // shows all rewards together
}

TEST(Shop, OfferOfAnOwnedHeroShowsFragments)
{
    TestGame game;
    UnlockHero(1004);
    ASSERT_TRUE(game.Open(UIFormId::FirstImpulseForm));
    EXPECT_EQ(game.At("FirstImpulseForm.roleInfo.rewardList.1.number").Text(),
              std::to_string(RewardUtility::FragmentsFor(1004).Num));
    The<engine::Forms>().Close(UIFormId::FirstImpulseForm);
    game.Open(UIFormId::VipForm);
    // Amount of the first reward in the grade's pack.
    const auto shown = [&](int grade) {
        game.Press("VipForm.VIpSelect." + std::to_string(grade - 1));
        game.Run(0.1f);
        return game.At("VipForm.Board.PrevilegeGift.0.number").Text();
    };
    EXPECT_EQ(shown(4), "1");
    UnlockHero(1002);
    shown(3);
    EXPECT_EQ(shown(4), std::to_string(RewardUtility::FragmentsFor(1002).Num));
}
