/*
 * Drives the adverts and purchases of SDKComponent with a scripted platform. The fixture installs
 * the channel, the tests play the platform by calling its Listener with a flag, a code and a text,
 * and the callbacks append their outcomes to one string that is emptied at each check. The order
 * of steps matters: a request stays open until a message or a time limit settles it, and a
 * competing one is refused meanwhile. Game.Run() moves the time for those limits. The last two
 * tests start games with their own configs instead of the fixture.
 */
#include "engine/base/files.h"
#include "game/core/adverts.h"
#include "game/core/asset_names.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/meta/items/item_manager.h"
#include "game/sdk/sdk_component.h"
#include "tests/test_game.h"

#include <filesystem>

using namespace game;
using engine::The;

namespace {

// A platform whose messages are sent by the test.
struct ScriptedChannel : SdkChannel {
    std::vector<std::string>* Calls;
    bool IsReady = true;
    explicit ScriptedChannel(std::vector<std::string>* calls) : Calls(calls) {}
    SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) override
    {
        const auto* first = arguments.empty() ? nullptr : std::get_if<std::string>(&arguments[0]);
        Calls->push_back(method + (first ? " " + *first : ""));
        if (method == "videoIsReady") return IsReady;
        // Selects the item whose name ends in `b`, where there is one: the purchase test then sees
        // goods 1001 at 99 and not at 600.
        if (method == "getCloudConfig" && *first == "price_ab") return std::string("B");
        return {};
    }
};

bool HasReward() { return true; }

struct SdkTest : testing::Test {
    TestGame Game;
    std::vector<std::string> Calls;
    ScriptedChannel* Channel = nullptr;
    // Needs the running game, so it stays declared after Game.
    SDKComponent& Sdk = The<SDKComponent>();
    std::string Results;

    SdkTest()
    {
        auto channel = std::make_unique<ScriptedChannel>(&Calls);
        Channel = channel.get();
        Sdk.InitSDK({}, std::move(channel));
    }
    // The callback appends one entry per result, such as "failed支付取消;", so a repeated or absent
    // call shows in the text.
    SdkCallback RecordResult()
    {
        return [this](Outcome outcome, const std::string& message) {
            Results += (outcome == Outcome::Done     ? "done"
                        : outcome == Outcome::Failed ? "failed"
                                                     : "not") +
                       message + ";";
        };
    }
    std::string TakeResults() { return std::exchange(Results, ""); }
};

}

TEST_F(SdkTest, EachAdvertReportsOneResult)
{
    Sdk.ShowAds("double", BattleModeEnum::CHAPTER, 1, RecordResult());
    EXPECT_EQ(TakeResults(), "");
    Sdk.ShowAds("another", BattleModeEnum::CHAPTER, 1, RecordResult());
    EXPECT_EQ(TakeResults(), "not;");
    // The first 1 ends the request; the second 1 and the 0 come after it and must not produce
    // another result.
    for (const int code : {3, 4, 1, 1, 0}) Channel->Listener(SdkFlag::Video, code, "");
    EXPECT_EQ(TakeResults(), "done;"); // one result, although the platform repeats it
    EXPECT_EQ(std::count(Calls.begin(), Calls.end(), "eventMap AdsShow"), 1);
    Sdk.ShowAds("double", BattleModeEnum::CHAPTER, 1, RecordResult());
    Channel->Listener(SdkFlag::Video, 0, "");
    EXPECT_EQ(TakeResults(), "failed广告播放失败;");

    Channel->IsReady = false;
    WatchAdvert("x", HasReward, [&](Outcome outcome) { RecordResult()(outcome, ""); });
    EXPECT_EQ(TakeResults(), "not;");
    engine::Scope owner;
    // Difficulty 2 gets the reward although the channel is not ready; difficulty -1 below does
    // not.
    IsAdFree.SetHandler(owner, [](int difficulty) { return difficulty == 2; });
    Sdk.ShowAds("x", BattleModeEnum::CHAPTER, 2, RecordResult());
    EXPECT_EQ(TakeResults(), "done;");
    Sdk.ShowAds("x", BattleModeEnum::CHAPTER, -1, RecordResult());
    EXPECT_EQ(TakeResults(), "not;");
}

TEST_F(SdkTest, MissingResultsDoNotBlockLaterRequests)
{
    Sdk.ShowAds("forgotten", BattleModeEnum::CHAPTER, 1, RecordResult());
    Game.Run(21);
    Sdk.ShowAds("another", BattleModeEnum::CHAPTER, 1, RecordResult());
    // After 21 seconds without a message the new request is accepted. The failure recorded here is
    // that of "forgotten", while "another" is open and has no result yet.
    EXPECT_EQ(TakeResults(), "failed广告播放失败;");
    Channel->Listener(SdkFlag::Video, 5, ""); // the late result of the first video
    EXPECT_EQ(TakeResults(), "");

    // A long video is still playing: a new request is refused, and the previous one gets the result of the video.
    Channel->Listener(SdkFlag::Video, 4, "");
    // Without code 4, 21 seconds were enough to give a request up; after it, 45 are not.
    Game.Run(45);
    Sdk.ShowAds("next", BattleModeEnum::CHAPTER, 1, RecordResult());
    EXPECT_EQ(TakeResults(), "not;");
    Channel->Listener(SdkFlag::Video, 1, "");
    EXPECT_EQ(TakeResults(), "done;");

    engine::Scope phone;
    HasNetwork.SetHandler(phone, [] { return false; });
    Sdk.ShowAds("x", BattleModeEnum::CHAPTER, 1, RecordResult());
    Sdk.ShowInterstitialAds("x", BattleModeEnum::CHAPTER, 1, RecordResult());
    Sdk.Pay("1001", RecordResult());
    EXPECT_EQ(TakeResults(), "not;not没有网络;not;");
}

// A ticket replaces an advert, unless the caller forbids tickets. The caller is notified if the player refuses both.
TEST_F(SdkTest, TicketReplacesAdvert)
{
    engine::Scope tickets;
    int held = 1, spent = 0;
    std::string choice;
    GetAdsTicketNum.SetHandler(tickets, [&] { return held; });
    // Makes one attempt and tells which way it took. A requested video is answered with code 0, so
    // "advert failed;" stands for the way through an advert and "done;" for a ticket.
    const auto watch = [&](AdvertTerms terms = {}) {
        Calls.clear();
        WatchAdvert(
            "x", HasReward, [&](Outcome outcome) { RecordResult()(outcome, ""); }, terms);
        const bool hasAdvert = std::count(Calls.begin(), Calls.end(), "showVideo x") > 0;
        if (hasAdvert) Channel->Listener(SdkFlag::Video, 0, "");
        return (hasAdvert ? "advert " : "") + TakeResults();
    };
    EXPECT_EQ(watch(), ""); // no advert yet: a page first offers to use an advert ticket instead
    Game.Run(1 / 60.f);
    The<engine::Forms>().Close(UIFormId::AdsTicketForm);
    Game.Run(0.5f);
    EXPECT_EQ(TakeResults(), "not;");
    // Takes the place of the page: it calls one of the three functions at once, and an empty
    // `choice` spends a ticket.
    OpenTicketFormOrJustUse.SetHandler(tickets, [&](auto advert, auto ticket, auto neither) {
        if (choice == "advert") {
            advert();
            return true;
        }
        if (choice == "neither") {
            neither();
            return true;
        }
        ++spent;
        ticket();
        return true;
    });
    EXPECT_EQ(watch(), "done;");
    EXPECT_EQ(watch({.AcceptsTickets = false}), "advert failed;");
    WatchAdvert(
        "x", [] { return false; }, [&](Outcome outcome) { RecordResult()(outcome, ""); });
    EXPECT_EQ(TakeResults(), "not;");
    choice = "advert";
    EXPECT_EQ(watch(), "advert failed;");
    choice = "neither";
    EXPECT_EQ(watch(), "not;");
    // `choice` is still "neither", which would give "not;" if the player were asked. Without
    // tickets the advert starts unasked.
    held = 0;
    EXPECT_EQ(watch(), "advert failed;");
    EXPECT_EQ(spent, 1);

    // Lets the game notice that no ticket is left before the updates are counted.
    Game.Run(1);
    int updates = 0; // how often the buttons were updated
    tickets.On<AdsLoadedRefreshEvent>([&] { ++updates; });
    // From 0 to 2 and from 1 to 0 it changes whether a ticket is held at all; from 2 to 1 it does
    // not. That makes two updates.
    for (const int now : {2, 1, 0}) {
        held = now;
        Game.Run(1);
    }
    EXPECT_EQ(updates, 2);
}

TEST_F(SdkTest, EachPurchaseGetsItsOwnResult)
{
    // Fails, since the platform has not sent its product list yet.
    Sdk.Pay("1001", RecordResult());
    EXPECT_EQ(TakeResults(), "failed没有查询到商品;");
    const std::string list = R"([{"item":"com.talvora.cinderhold.1001","price":"600"},)"
                             R"({"item":"com.talvora.cinderhold.1001b","price":"99"},)"
                             R"({"item":"com.talvora.cinderhold.1002","price":"5"}])";
    engine::OrderedMap<std::string, std::string> answer{{"list", list}};
    Channel->Listener(SdkFlag::Products, 1, engine::WriteJson(answer));
    // 1002 has no item ending in `b`, so its plain item counts: 5 becomes 0.05, and the 99 of
    // 1001b becomes 0.99.
    EXPECT_EQ(Sdk.GetGoodsPrice(1001) + Sdk.GetGoodsPrice(1002), "￥0.99￥0.05");

    std::string first, second;
    Sdk.Pay("1001", [&](Outcome outcome, const std::string&) { first += outcome == Outcome::Done ? "+" : "-"; });
    // Refused because goods 1001 are still being paid for; the different goods 1002 are accepted
    // below.
    Sdk.Pay("1001", RecordResult());
    EXPECT_EQ(TakeResults(), "not;");
    Sdk.Pay("1002", [&](Outcome outcome, const std::string&) { second += outcome == Outcome::Done ? "+" : "-"; });
    Channel->Listener(SdkFlag::Payment, 1, R"({"orderId":"7","item":"com.talvora.cinderhold.1001b"})");
    EXPECT_EQ(first + "|" + second, "+|");
    // Names no item, so it falls to 1002, the one purchase still open.
    Channel->Listener(SdkFlag::Payment, -2, "");
    EXPECT_EQ(first + "|" + second, "+|-");

    // Two open orders are kept until they are delivered. An order with an invalid number is logged and changes
    // nothing.
    Channel->Listener(SdkFlag::MissedOrder, 1, R"({"orderId":"0","item":"com.talvora.cinderhold.gold"})");
    // Order 2 comes twice but counts once, so two deliveries are expected.
    for (const char* id : {"1", "2", "2"})
        Channel->Listener(SdkFlag::MissedOrder, 1,
                          engine::Format("{\"orderId\":\"{0}\",\"item\":\"com.talvora.cinderhold.555b\"}", id));
    int delivered = 0;
    Sdk.CheckRecover();
    engine::Scope mall;
    RecoverBuy.SetHandler(mall, [&](int goods) {
        ++delivered;
        // True marks the order as delivered, so the last CheckRecover() finds none. The first call
        // had no handler and left both orders in place.
        return goods == 555;
    });
    Sdk.CheckRecover();
    Sdk.CheckRecover();
    EXPECT_EQ(delivered, 2);
    EXPECT_TRUE(Game.TakeError("the order of com.talvora.cinderhold.gold"));
}

// The store may refuse with a plain text, repeat a message, report an order in two ways, or not answer for hours.
TEST_F(SdkTest, EachOrderIsDeliveredOnce)
{
    const std::string list = R"([{"item":"com.talvora.cinderhold.1001","price":"600"}])";
    Channel->Listener(SdkFlag::Products, 1,
                      engine::WriteJson(engine::OrderedMap<std::string, std::string>{{"list", list}}));
    int recovered = 0;
    engine::Scope mall;
    RecoverBuy.SetHandler(mall, [&](int) { return ++recovered > 0; });
    const auto pay = [&] { Sdk.Pay("1001", RecordResult()); };
    const auto report = [&](int flag, int code, const std::string& order) {
        Channel->Listener(flag, code,
                          Format("{\"orderId\":\"{0}\",\"item\":\"com.talvora.cinderhold.1001\"}", order));
    };
    pay();
    Channel->Listener(SdkFlag::Payment, -2, "user canceled");
    EXPECT_EQ(TakeResults(), "failed支付取消;");

    pay();
    // Gives one "done": the second message, like the one after the next pay(), belongs to an order
    // already settled. The new purchase stays open and waits for order 8.
    for (int i = 0; i < 2; ++i) report(SdkFlag::Payment, 1, "7");
    pay();
    report(SdkFlag::Payment, 1, "7"); // the store reports the finished order 7 again, during the next purchase
    EXPECT_EQ(TakeResults(), "done支付成功;");
    report(SdkFlag::MissedOrder, 1, "8");
    // Order 8 was first announced as missed. Completing the purchase must also settle that entry,
    // or CheckRecover() would deliver the goods a second time.
    report(SdkFlag::Payment, 1, "8");
    EXPECT_EQ(TakeResults(), "done支付成功;");
    Sdk.CheckRecover();
    EXPECT_EQ(recovered, 0);

    pay();
    report(SdkFlag::MissedOrder, 1, "9");
    Sdk.CheckRecover();
    EXPECT_EQ(recovered, 1);
    EXPECT_EQ(TakeResults(), "not;"); // outcome NotStarted, because CheckRecover has already delivered the goods
    // Comes after the goods were delivered, so it must add neither a result nor a delivery; the
    // checks further down would show either.
    report(SdkFlag::Payment, 1, "9");

    pay();
    Game.Run(601);
    EXPECT_EQ(TakeResults(), "failed平台没有回应;");
    // The purchase was given up after 601 seconds, so no callback is left to tell. The order is
    // kept, and CheckRecover() delivers it.
    report(SdkFlag::Payment, 1, "10");
    Sdk.CheckRecover();
    EXPECT_EQ(recovered, 2);
    EXPECT_EQ(TakeResults(), "");
}

TEST(Sdk, DisabledAdvertsCostNoTickets)
{
    namespace fs = std::filesystem;
    const engine::TemporaryFolder temporary;
    const fs::path folder = temporary.Path;
    const fs::path build = folder / AssetUtility::GetConfigAsset("build");
    fs::create_directories(build.parent_path());
    engine::WriteFile(build, R"({"IsAdsSwitch":false})");
    {
        TestGame game({.Content = {"build/assets", folder.string()}});
        bool isEarned = false;
        The<ItemManager>().AddItem(ItemIdEnum::ADS_TICKET, 3, "test");
        // With adverts off the reward is given at once, and the 3 tickets remain.
        WatchAdvert("x", HasReward, [&](Outcome outcome) { isEarned = outcome == Outcome::Done; });
        EXPECT_TRUE(isEarned);
        EXPECT_EQ(GetAdsTicketNum(), 3);
    }
}

// The platform reports no result for a payment that was made.
TEST(Sdk, UndeliveredOrdersSurviveRestart)
{
    namespace fs = std::filesystem;
    const engine::TemporaryFolder temporary;
    const fs::path folder = temporary.Path;
    const fs::path platform = folder / "content" / AssetUtility::GetConfigAsset("platform");
    fs::create_directories(platform.parent_path());
    engine::WriteFile(platform, R"({"Payment":"lost","Products":[
        {"goodsId":"555","item":"com.talvora.cinderhold.555","price":"600"},
        {"goodsId":"556","item":"com.talvora.cinderhold.556","price":"900"}]})");
    const TestGameOptions options{.DataFolder = (folder / "saves").string(),
                                  .Content = {"build/assets", (folder / "content").string()}};
    {
        TestGameOptions seen = options;
        seen.HasPicture = true; // gives the game a window, without which it would cancel the payment
        TestGame game(seen);
        for (const char* goods : {"555", "556"}) {
            // A lost payment must report nothing, so any result fails the test.
            The<SDKComponent>().Pay(goods, [](Outcome, const std::string&) { FAIL(); });
            game.Run(0.3f);
            game.Press("CommonConfirmTipsForm.window.btnConfirm");
            game.Run(0.3f);
        }
    }
    std::vector<int> delivered;
    for (const bool isMallOpen : {false, true, true}) { // the third run must not deliver the goods again
        // The first run has no handler, so both orders must stay on disk. The second delivers
        // them, and the third finds nothing left.
        TestGame game(options);
        engine::Scope mall;
        if (isMallOpen)
            RecoverBuy.SetHandler(mall, [&](int goods) {
                delivered.push_back(goods);
                return true;
            });
        The<SDKComponent>().CheckRecover();
    }
    EXPECT_EQ(delivered, (std::vector{555, 556}));

    engine::WriteFile(folder / "saves/Orders.json", "[{");
    {
        TestGame game(options);
        EXPECT_TRUE(game.TakeError("the order file"));
    }
    int kept = 0; // number of damaged files kept for a repair by hand
    // The dot at the end of the prefix leaves out Orders.json itself.
    for (const auto& file : fs::directory_iterator(folder / "saves"))
        kept += file.path().filename().string().starts_with("Orders.json.");
    EXPECT_EQ(kept, 1);
}
