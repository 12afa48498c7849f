#include "engine/base/calendar.h"
#include "engine/base/fields.h"
#include "engine/gui/gui.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/adverts.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/dev/sample_player.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/mall/battle_pass_manager.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/sdk/sdk_component.h"
#include "game/unused/gift_bag_panel.h"
#include "tests/engine/base/obstacles.h"
#include "tests/game/lobby/won_stages.h"
#include "tests/killed_at_rename.h"
#include "tests/test_game.h"

#include <unistd.h>

using namespace game;
using engine::The;

namespace {

// Simulates an app store. A purchase stays open until the test reports that it is paid.
struct Store : SdkChannel {
    std::string Delivered;
    int Pipe = -1; // reports deliveries to the parent process; −1: no pipe
    SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) override
    {
        if (method == "sendIapReward" && Read<std::string>(arguments[0]).starts_with("after")) {
            Delivered += "+";
            if (Pipe >= 0 && write(Pipe, "+", 1) != 1) ADD_FAILURE() << "cannot write to the pipe";
        }
        if (method == "getCloudConfig") return std::string("true");
        return {};
    }
    static std::string Order(int goods, const char* number = "1")
    {
        return engine::WriteJson(
            TalvoraOrderInfo{"", std::string(number), SDKComponent::m_ProductId + std::to_string(goods), ""});
    }
    void Sell(const std::vector<int>& goods)
    {
        std::vector<TalvoraPaymentInfo> products;
        for (const int id : goods)
            products.push_back({.item = SDKComponent::m_ProductId + std::to_string(id), .price = "600"});
        Listener(SdkFlag::Products, 1, engine::WriteJson(ProductsAnswer{engine::WriteJson(products)}));
    }
    static Store& Open()
    {
        auto made = std::make_unique<Store>();
        Store& store = *made;
        The<SDKComponent>().InitSDK({}, std::move(made));
        return store;
    }
};

int OwnedCount(int item) { return The<ItemManager>().GetItemNum(item); }

// Goods that cost real money: how to buy them, and a number that increases when they have arrived.
struct Goods {
    int Id;
    void (*Buy)();
    int (*Arrived)();
};
const PurchaseTexts Texts{"商城", "宝石", "宝石"};
const Goods AllGoods[] = {
    {1001,
     [] {
         The<MallManager>().DiamondMall.BuyCommodity(The<MallManager>().DiamondMall.GetVOCommodityInfo(1001), Texts);
     },
     [] { return The<MallManager>().DiamondMall.GetCommodityBuyTimes(1001) * (OwnedCount(1002) > 100); }},
    {2001,
     [] { The<MallManager>().FirstGift.BuyCommodity(The<MallManager>().FirstGift.GetVOCommodityInfo(2001), Texts); },
     [] { return int(IsRoleUnLock(1004)) * The<MallManager>().FirstGift.GetCommodityBuyTimes(2001); }},
    {20001,
     [] {
         auto& offers = The<MallManager>().RecommendGift;
         offers.BuyCommodity(offers.GetRecommondGiftVOData().at(0), Texts);
     },
     [] { return OwnedCount(3001) / 500; }},
    {6001,
     [] {
         The<PermanentManager>().UpdatePermanentInfo(1);
         The<PermanentManager>().BuyPermanentAdFreeGift(6001);
     },
     [] {
         return OwnedCount(1002) > 100 && The<PermanentManager>().GetIsBuyGift()
                    ? The<VipManager>().GetPlayerCurrentVipGrade() / 2
                    : 0;
     }},
    {5001, [] { The<BattlePassManager>().BuyBattlePass(PassType::Star); },
     [] { return int(The<BattlePassManager>().HasBuy(PassType::Star)); }},
    {5002, [] { The<BattlePassManager>().BuyBattlePass(PassType::Fund); },
     [] { return int(The<BattlePassManager>().HasBuy(PassType::Fund)); }},
    {5003, [] { The<BattlePassManager>().BuyBattlePass(PassType::Breakthrough); },
     [] { return int(The<BattlePassManager>().HasBuy(PassType::Breakthrough)); }},
    {5004, [] { The<BattlePassManager>().BuyBattlePass(PassType::Skill); },
     [] { return int(The<BattlePassManager>().HasBuy(PassType::Skill)); }},
};

// Losing a stage three times starts an offer.
void LoseThreeTimes(TestGame& game)
{
    for (int i = 0; i < 3; ++i) Fire(StagePassEvent{1, 1051, 1, BattleFinishResultEnum::ROLE_ALL_DEAD});
    game.Run(0.1f);
}

}

// Cancelled, failed and unknown orders must grant nothing. A paid order must grant its goods exactly once, at once or
// after a restart.
TEST(Payments, PaidOrdersGrantGoodsOnce)
{
    for (const Goods& goods : AllGoods) {
        SCOPED_TRACE(goods.Id);
        const engine::TemporaryFolder saves;
        {
            TestGame game({.DataFolder = saves.Path});
            Store& store = Store::Open();
            LoseThreeTimes(game);
            goods.Buy(); // no effect: the store has not sent its list of products yet
            store.Sell({goods.Id});
            for (const int refusal : {-2, -1}) {
                goods.Buy();
                store.Listener(SdkFlag::Payment, refusal, "");
            }
            game.Run(0.1f);
            EXPECT_EQ(goods.Arrived(), 0);
        }
        {
            TestGame game({.DataFolder = saves.Path});
            Store& store = Store::Open();
            store.Sell({goods.Id});
            LoseThreeTimes(game);
            goods.Buy();
            goods.Buy();
            store.Listener(SdkFlag::Payment, 1, Store::Order(goods.Id));
            store.Listener(SdkFlag::MissedOrder, 1, Store::Order(9999, "2")); // unknown goods: no effect
            The<SDKComponent>().CheckRecover();
            game.Run(0.1f);
            EXPECT_EQ(goods.Arrived(), 1);
            EXPECT_EQ(store.Delivered, "+");
        }
        const engine::TemporaryFolder others; // saves of a game that exits before the store reports the payment
        {
            TestGame game({.DataFolder = others.Path});
            LoseThreeTimes(game);
        }
        TestGame game({.DataFolder = others.Path});
        Store& store = Store::Open();
        store.Listener(SdkFlag::MissedOrder, 1, Store::Order(goods.Id));
        store.Listener(SdkFlag::MissedOrder, 1, Store::Order(goods.Id)); // the store can report an order twice
        The<SDKComponent>().CheckRecover();
        The<SDKComponent>().CheckRecover();
        EXPECT_EQ(goods.Arrived(), 1);
        EXPECT_EQ(store.Delivered, "+");
    }
}

// The store answers late, when the player has already left the page.
TEST(Payments, LateRewardsAreShownOnAnyPage)
{
    for (const int goods : {1001, 2001}) {
        TestGame game;
        Store& store = Store::Open();
        store.Sell({1001, 2001});
        AllGoods[goods == 2001].Buy();
        game.Run(25);
        store.Listener(SdkFlag::Payment, 1, Store::Order(goods));
        game.Run(0.5f);
        const auto& forms = The<engine::Forms>();
        EXPECT_TRUE(forms.Find(UIFormId::CommonGetRewardForm) || forms.Find(UIFormId::RecruitGetRoleForm)) << goods;
    }
}

// The store reports an order of an earlier run only when the lobby is already open.
TEST(Payments, EarlierOrdersArriveInTheLobby)
{
    TestGame game;
    Store::Open().Listener(SdkFlag::MissedOrder, 1, Store::Order(1001));
    game.Run(2);
    EXPECT_EQ(AllGoods[0].Arrived(), 1);
}

// If the game is killed at any point after a payment, the player must have the goods after a restart.
TEST(Payments, CrashNeverLosesPaidGoods)
{
    TestGame game;
    Store& store = Store::Open();
    store.Sell({1001});
    const std::vector<SavedBase*> saved{&The<ItemManager>(), &The<MallManager>(), &The<VipManager>()};
    const auto take = [&saved](const ArchivedTexts& texts) {
        for (SavedBase* feature : saved) feature->LoadText(texts.Get(feature->Module()));
    };
    std::string number; // order number, new for each killed process: the game ignores orders that it knows
    const auto pay = [&] {
        AllGoods[0].Buy();
        store.Listener(SdkFlag::Payment, 1, Store::Order(1001, number.c_str()));
    };
    const ArchivedTexts before = CollectArchivedTexts(saved);
    const engine::TemporaryFolder start;
    game.CopySavesTo(start.Path);
    The<DBService>().SetFolder(""); // only the forked processes write
    const int diamonds = OwnedCount(1002);

    int unreported = 0;
    bool isKilled = true;
    for (int file = 1; isKilled; ++file) {
        take(before);
        number = std::to_string(file);
        const engine::TemporaryFolder killed;
        std::filesystem::copy(start.Path, killed.Path, std::filesystem::copy_options::recursive);
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        isKilled = KilledAtRename(file, [&] {
            The<DBService>().SetFolder(killed.Path);
            store.Pipe = ends[1];
            pay();
        });
        close(ends[1]);
        char message;
        const bool isDelivered = read(ends[0], &message, 1) == 1;
        close(ends[0]);

        DBService files;
        files.SetFolder(killed.Path);
        ArchivedTexts texts;
        for (const SavedBase* feature : saved) texts.Set(feature->Module(), files.Load(feature->Module()));
        take(texts);
        if (!isDelivered) {
            ++unreported;
            store.Listener(SdkFlag::MissedOrder, 1, Store::Order(1001, number.c_str()));
            The<SDKComponent>().CheckRecover();
        }
        EXPECT_GE(OwnedCount(1002), diamonds + 120) << "before file " << file;
        EXPECT_TRUE(isKilled || isDelivered);
    }
    EXPECT_GT(unreported, 0);
}

// While saving fails, the goods are granted once but the store is not notified. It must be notified as soon as they
// are saved.
TEST(Payments, StoreIsNotifiedAfterGoodsAreSaved)
{
    TestGame game;
    Store& store = Store::Open();
    store.Sell({1001});
    int diamonds = 0;
    {
        const FullDisk full;
        store.Listener(SdkFlag::MissedOrder, 1, Store::Order(6001, "2"));
        AllGoods[0].Buy();
        store.Listener(SdkFlag::Payment, 1, Store::Order(1001));
        The<SDKComponent>().CheckRecover();
        diamonds = OwnedCount(1002);
        for (int visit = 0; visit < 3; ++visit) The<SDKComponent>().CheckRecover();
        EXPECT_EQ(store.Delivered, "");
    }
    The<SDKComponent>().CheckRecover();
    EXPECT_EQ(store.Delivered, "++");
    EXPECT_EQ(OwnedCount(1002), diamonds);
    EXPECT_TRUE(The<PermanentManager>().GetIsBuyGift());
    game.TakeError("");
}

// Passes must include victories from before the pass was added to the game.
TEST(BattlePasses, OldVictoriesUnlockRewards)
{
    TestGame game;
    WinAllBefore(3011);
    auto& passes = The<BattlePassManager>();
    passes.LoadText("{}");
    for (const PassType pass : {PassType::Star, PassType::Fund, PassType::Breakthrough, PassType::Skill})
        EXPECT_TRUE(passes.HasGiftCollect(pass)) << int(pass);

    // After the free reward, the same button offers a paid pass, which needs a store.
    Store& store = Store::Open();
    store.Sell({5001});
    game.Open(UIFormId::BattlePass);
    game.Press("BattlePass.rewardList.0.collectBtn");
    game.Run(0.5f);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::CommonGetRewardForm)); // no popup: the items fly to the bag
    game.Press("BattlePass.rewardList.0.collectBtn");
    game.Run(0.2f);
    game.Press("BattlePass.popup.window.buyBtn");
    store.Listener(SdkFlag::Payment, 1, Store::Order(5001));
    game.Run(2.5f);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::CommonGetRewardForm)); // shows VIP experience from the purchase
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
    game.Run(1);
    // The VIP experience from the purchase can raise the VIP grade. The popup about this must then be closed.
    if (The<engine::Forms>().Find(UIFormId::VipLevelTipsForm)) The<engine::Forms>().Close(UIFormId::VipLevelTipsForm);
    game.Run(0.2f);
    game.Press("BattlePass.rewardList.0.collectBtn");
    game.Run(0.5f);
    EXPECT_EQ(game.At("BattlePass.rewardList.0").PageIndex("state"), 3);
}

// Restoring a save with a lower VIP grade must bring the adverts back.
TEST(Vip, RestoredLowerGradeBringsAdvertsBack)
{
    TestGame game;
    auto& vip = The<VipManager>();
    auto& packs = The<PermanentManager>();
    const std::string before = vip.ModuleText(), unsold = packs.ModuleText();
    vip.CollectExp(2000);
    game.Run(0.1f);
    EXPECT_TRUE(IsAdFree(1) && packs.HasBuy());
    // Same order as when a cloud save is restored: first the packs, then the VIP data.
    packs.LoadText(unsold);
    vip.LoadText(before);
    EXPECT_FALSE(IsAdFree(1) || packs.HasBuy());
}

TEST(Vip, ThreeGradesAtOnceOpenOnePopup)
{
    TestGame game;
    int rises = 0;
    engine::Scope events;
    events.On<DBVipUpgradeEvent>([&] { ++rises; });
    The<VipManager>().CollectExp(60 + 300 + 700);
    game.Run(0.2f);
    EXPECT_EQ(rises, 1);
    EXPECT_EQ(The<VipManager>().GetPlayerCurrentVipGrade(), 3);
    The<VipManager>().ShowVipLevelUpTips();
    game.Run(0.5f);
    EXPECT_EQ(game.At("VipLevelTipsForm.Content.beForVipLevel").Text(), "VIP 0");
    EXPECT_TRUE(IsAdFree(1)); // no advert interrupts the next battle
    Outcome advertOutcome = Outcome::Failed;
    The<SDKComponent>().ShowAds("", BattleModeEnum::CHAPTER, 1,
                                [&](Outcome outcome, const std::string&) { advertOutcome = outcome; });
    EXPECT_EQ(advertOutcome, Outcome::Done);
}

// When a new day begins, every open shop page must show the new goods.
TEST(Shop, OpenPagesShowTheNewDaysGoods)
{
    TestGame game({.Date = "2024-05-01 12:00"});
    Store::Open();
    WinAllBefore(2011);
    game.Run(0.2f);
    The<ItemManager>().AddItem(1002, 5000, "test");
    auto& market = The<MallManager>().ExchangeModule;
    for (int page = 0; page < 4; ++page) {
        SCOPED_TRACE(page);
        market.Buy(market.GetRoleShopRoleVOData().front().GiftList.at(3));
        EXPECT_EQ(market.GetRoleShopRoleVOData().front().GiftList.at(3).Surplus, 0);
        The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
        game.Open(UIFormId::MenuForm, MenuPanelIndexEnum::Mall);
        game.Run(0.2f);
        ASSERT_TRUE(The<engine::Forms>().Find(UIFormId::MallForm));
        The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
        if (page) game.Press(engine::Format("MallForm.bottom.btn{0}", page));
        The<engine::Calendar>().Set(engine::DateTime(2024, 5, 2 + page, 5, 0, 1));
        game.Run(2.5f);
        EXPECT_EQ(market.GetRoleShopRoleVOData().front().GiftList.at(3).Surplus, 1);
        EXPECT_EQ(game.At("MallForm").PageIndex("panel"), page);
    }
}

// The last goods of each page must be reachable on all screen heights, without covering the lobby's buttons.
TEST(Shop, AllGoodsAreReachableOnShortScreens)
{
    const engine::TemporaryFolder saves;
    WriteSamplePlayer("content/samples/player", saves.Path);
    TestGame game({.DataFolder = saves.Path});
    Store::Open();
    game.Open(UIFormId::MenuForm, MenuPanelIndexEnum::Mall);
    game.Run(0.5f);
    for (const float height : {1200.f, 1280.f, 1440.f, 1600.f}) {
        The<engine::Gui>().SetWindow({720, height});
        game.Run(0.1f);
        for (const auto& [tab, panel, last] : {std::tuple{1, "boxGiftPanel", "box_2.buyBtn"},
                                               {2, "videoGiftPanel", "list.7.buyBtn"},
                                               {3, "diamondPanel", "list.5.buyBtn"}}) {
            SCOPED_TRACE(engine::Format("{0} on a screen {1} high", panel, height));
            game.Press(engine::Format("MallForm.bottom.btn{0}", tab));
            game.Run(0.2f);
            engine::Widget& page = game.At(engine::Format("MallForm.{0}", panel));
            for (const bool isAtEnd : {false, true}) {
                page.SetScrollPosition(isAtEnd ? page.ScrollRange() : 0);
                game.Run(0.1f);
                for (const char* button : {"shop", "role", "battle", "relic"})
                    EXPECT_TRUE(CanPress(game.At(std::string("MenuForm.bottomCom.") + button))) << button;
            }
            EXPECT_TRUE(CanPress(page.At(last)));
        }
    }
}

TEST(Shop, GiftBagButtonsOpenTheirPages)
{
    struct Bag : GiftBagPanel {
        using GiftBagPanel::GiftBagPanel;
        void Show()
        {
            Bind();
            Refresh();
        }
    };
    TestGame game;
    Store::Open();
    engine::Widget& bag = game.At("MenuForm").Add("Ui_Mall/GiftBagPanel");
    bag.SetY(300);
    bag.Logic<Bag>().Show();
    const std::pair<const char*, UIFormId> buttons[] = {{"panel.gift_0.goBtn", UIFormId::PermanentAdFreeForm},
                                                        {"panel.gift_1.goBtn", UIFormId::BattlePass},
                                                        {"panel.gift_2", UIFormId::UpFund}};
    for (const auto& [button, form] : buttons) {
        game.Run(0.4f);
        PressWidget(bag.At(button));
        game.Run(0.1f);
        EXPECT_TRUE(The<engine::Forms>().Find(form)) << button;
        The<engine::Forms>().Close(form);
    }
}

// With a missing or damaged save of the shop, the lobby must open and all other progress must remain.
TEST(Shop, DamagedSaveDoesNotBlockTheLobby)
{
    for (
        const char* record :
        {"", "[", "{}", R"({"DiamondMallInfo":"{\"PurchasedDic\":{\"1001\":2}}"})",
         R"({"RecommendGiftInfo":"{\"AllOpenGift\":[{\"GiftId\":77777,\"EndTime\":\"2099-01-01T00:00:00\",\"CollectClickGift\":true}]}"})",
         R"({"ExchangeModule":"{\"NextRefreshTime\":\"2099-01-01T00:00:00\",\"RoleShopData\":{\"1\":{\"Refresh\":0,\"Items\":{\"77777\":{\"Id\":1002,\"Num\":5,\"Ratio\":0.0}}}}}"})"}) {
        SCOPED_TRACE(record);
        const engine::TemporaryFolder saves, copy;
        WriteSamplePlayer("content/samples/player", saves.Path);
        int diamonds = 0;
        {
            TestGame game({.DataFolder = saves.Path});
            diamonds = OwnedCount(1002);
            game.Run(0.1f);
            The<DBService>().ClearModule("Mall");
            The<DBService>().Save("Mall", record);
            game.CopySavesTo(copy.Path);
        }
        TestGame game({.DataFolder = copy.Path});
        EXPECT_EQ(OwnedCount(1002), diamonds);
        game.Open(UIFormId::MenuForm, MenuPanelIndexEnum::Mall);
        game.Run(0.5f);
        EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::MallForm));
        game.TakeError("Mall");
    }
}
