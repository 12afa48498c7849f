#include "engine/base/fields.h"
#include "game/data/rows/goods.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/sdk/sdk_component.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

// A store that sells all and waits for the test to pay.
struct Store : SdkChannel {
    std::string Delivered;
    SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) override
    {
        if (method == "sendIapReward" && Read<std::string>(arguments[0]).starts_with("after")) Delivered += "+";
        return {};
    }
    void Pay(int goods, int code) { Listener(SdkFlag::Payment, code, code == 1 ? Order(goods) : ""); }
    static std::string Order(int goods)
    {
        return engine::WriteJson(
            TalvoraOrderInfo{"", std::to_string(goods), SDKComponent::m_ProductId + std::to_string(goods), ""});
    }
};

// 1001: gems, the first time twice. 2001: a pack that can be had once. 3001: for adverts.
struct MallTest : testing::Test {
    TestGame Game{{.IsToLobby = false}}; // its tables come first
    MallManager& Mall = The<MallManager>();
    Store* Shop = nullptr;
    engine::Scope Hearing;
    std::string Told;

    MallTest()
    {
        PutRows<DRRechargeLib>(3, [](DRRechargeLib& row, int i) {
            row.Id = (i + 1) * 1000 + 1, row.RechargeType = i + 1, row.RechargeTimes = 1;
            row.RechargeItem = {{1, 1002, 60}}, row.RechargePrice = {1, 0, 6};
            row.PreferentialTimes = 1, row.VIPexperience = i ? 0 : 100;
        });
        Game.ToLobby();
        auto store = std::make_unique<Store>();
        Shop = store.get();
        The<SDKComponent>().InitSDK({}, std::move(store));
        std::vector<TalvoraPaymentInfo> products;
        for (const char* id : {"1001", "2001"})
            products.push_back({.item = std::string(SDKComponent::m_ProductId) + id, .price = "600"});
        Shop->Listener(SdkFlag::Products, 1, engine::WriteJson(ProductsAnswer{engine::WriteJson(products)}));
        Mall.Init();
        Hearing.On<DBCommodityBuyEvent>([this](const DBCommodityBuyEvent& event) {
            Told += event.ResponseResult == DBResponseResultEnum::SUCCESS ? "bought " : "refused ";
        });
    }
    int Diamonds() const { return The<ItemManager>().GetItemNum(1002); }
    std::string Take()
    {
        Game.Run(0.1f);
        return std::exchange(Told, "");
    }
};

}

TEST_F(MallTest, GoodsArriveOnceOrNotAtAll)
{
    const PurchaseTexts texts{"商城", "宝石", "宝石充值1001"};
    const int before = Diamonds();
    const auto buy = [&](int code) {
        Mall.DiamondMall.BuyCommodity(Mall.DiamondMall.GetVOCommodityInfo(1001), texts);
        Mall.DiamondMall.BuyCommodity(Mall.DiamondMall.GetVOCommodityInfo(1001), texts); // pressed twice
        Shop->Pay(1001, code);
    };
    buy(-2), buy(-1);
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
    Mall.FirstGift.BuyCommodity(Mall.FirstGift.GetVOCommodityInfo(2001), texts); // the store is not even asked
    EXPECT_EQ(Take(), "bought refused ");
    EXPECT_EQ(Diamonds(), before + 240);
}

// Paid, but the game ended before it heard of it. What nobody delivers stays with the store.
TEST_F(MallTest, LateOrdersAreDelivered)
{
    const int before = Diamonds();
    for (const int goods : {1001, 3001, 9999}) Shop->Listener(SdkFlag::MissedOrder, 1, Store::Order(goods));
    The<SDKComponent>().CheckRecover();
    The<SDKComponent>().CheckRecover();
    EXPECT_EQ(Diamonds(), before + 120);
    EXPECT_EQ(Shop->Delivered, "+");
    Mall.DeliverWith({3}, [](const DRRechargeLib&) { return true; });
    The<SDKComponent>().CheckRecover();
    EXPECT_EQ(Shop->Delivered, "++");
    EXPECT_TRUE(Game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::CommonGetRewardForm) != nullptr; }, 5));
}
