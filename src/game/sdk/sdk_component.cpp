/*
 * Connects the game's adverts and purchases with the platform's channel. Calls go out through
 * Call; results come back later through Listener to OnMessage, which distributes them by flag.
 * PlatformRequests holds the callbacks of started videos, interstitials and payments, so that a
 * message or a time limit ends them. Orders in m_MissOrders go from New to Delivered to Reported:
 * this keeps a known order from being delivered twice, and it is reported only after saving
 * succeeded. InitSDK has to run first, because it creates the channel and reads the build
 * settings.
 */
#include "game/sdk/sdk_component.h"

#include "engine/app/app.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/fields.h"
#include "engine/base/json.h"
#include "game/core/asset_names.h"
#include "game/core/common_utility.h"
#include "game/core/config_asset.h"
#include "game/core/queries.h"
#include "game/data/rows/goods.h"
#include "game/lobby/lobby_forms.h"
#include "game/save/db_service.h"
#include "game/sdk/cloud_archive.h"
#include "game/sdk/desktop_channel.h"
#include "game/sdk/reports.h"
#include "game/sdk/talvora.h"

#include <algorithm>

namespace game {

using RequestKind = PlatformRequests::Kind;

namespace {
// Seconds until a request without a result fails. If its video has not begun, a new request can replace it sooner.
constexpr float VideoLimit = 180, InterstitialLimit = 60, PaymentLimit = 600;

PlatformRequests& Requests() { return The<PlatformRequests>(); }

// Returns an empty order if the message contains none, like some messages about refused payments.
TalvoraOrderInfo ReadOrder(const std::string& message)
{
    TalvoraOrderInfo order;
    try {
        if (!message.empty()) engine::ReadJson(message, order);
    } catch (const std::exception& error) {
        Log(engine::Level::Warning, "store message without a valid order, ignored: {0}", error.what());
        // Returns a new order, because the failed reading may have filled a part of the other one.
        return {};
    }
    return order;
}

// Converts a price from the store, which sends hundredths: "499" becomes "4.99".
std::string Decimal(std::string price)
{
    // Pads to three digits, so that one stands before the point: "5" becomes "005" and then
    // "0.05".
    if (price.size() < 3) price.insert(0, 3 - price.size(), '0');
    return price.insert(price.size() - 2, ".");
}
}

std::vector<TalvoraPaymentInfo> ParseProducts(const std::string& message)
{
    std::vector<TalvoraPaymentInfo> products;
    if (message.empty()) return products;
    ProductsAnswer answer;
    engine::ReadJson(message, answer);
    if (answer.list.empty()) return products;
    // The list is parsed a second time here, because the message carries it as text. The names of
    // its members are ignored.
    for (const auto& [unused, entry] : engine::ParseJson(answer.list).Members) {
        const auto text = [&row = entry](const char* name) {
            const engine::Json* value = row.Find(name);
            return value ? value->Text : "";
        };
        // FindProduct searches by item, and GetGoodsPrice needs the price, so an entry without one
        // of them is left out.
        if (entry.Kind != engine::JsonKind::Object || text("item").empty() || text("price").empty()) continue;
        // The order follows the fields of TalvoraPaymentInfo. The store's "amountDesc" fills
        // priceDesc, and payExtand stays empty.
        products.push_back({text("goodsId"), text("item"), text("price"), text("name"), text("desc"),
                            text("currency"), text("amountDesc")});
    }
    return products;
}

SdkValue CallSdk(const std::string& method, const std::vector<SdkValue>& arguments)
{
    return The<SDKComponent>().Call(method, arguments);
}
SdkValue SDKComponent::Call(const std::string& method, const std::vector<SdkValue>& arguments) const
{
    // Before InitSDK there is no channel; the empty value then becomes false, 0 or "" in Read.
    return m_SDK ? m_SDK->Call(method, arguments) : SdkValue();
}

SdkText SdkJson(const SdkTexts& texts)
{
    OrderedMap<std::string, std::string> sent;
    for (const auto& [name, value] : texts) sent[name] = value;
    return engine::WriteJson(sent);
}

// A fifth of the window's width: 1080 gives 216. The width loses its fraction before the division.
int TalvoraAdvert::BannerHeight() { return int(engine::TheApp().WindowSize().X) / 5; }

void SDKComponent::InitSDK(std::function<void()> callBack, std::unique_ptr<SdkChannel> channel)
{
    m_SDK = channel ? std::move(channel) : std::make_unique<DesktopChannel>();
    m_Scope.Begin();
    // Prices and orders of an earlier start are dropped; messages from the new channel fill both
    // lists again.
    m_GoodsPrice.clear();
    m_MissOrders.clear();
    // Has to come before the check of IsAdsSwitch and before SendReports, which takes the server's
    // address from these settings.
    ReadConfig("build", m_Build);
    // Set before the first call to the channel, so that no answer arrives without a listener.
    m_SDK->Listener = [this](int flag, int code, const std::string& message) { OnMessage(flag, code, message); };
    if (callBack) callBack();
    CallSdk("initSDK", {TalvoraConfig::getAPPID(), TalvoraConfig::getAPPKEY()});
    // The id "xxx" counts as not configured, like an empty one.
    if (const SdkText splash = TalvoraConfig::getIdForSplash(); !splash.empty() && splash != "xxx")
        CallSdk("setSplashPlacementId", {splash});
    TalvoraPayment::QuaryMissOrder();
    TalvoraPayment::GetProductList();
    if (m_Build.IsAdsSwitch) {
        TalvoraAdvert::LoadRewardVideo();
        TalvoraAdvert::LoadInterstitialAd();
    }

    SendReports(m_Scope);
    // Also true if no advert is needed, because the reward is then given without one. The
    // difficulty -1 skips the check for a single chapter difficulty, which leaves the build's
    // switch and the permanent purchase.
    HasAdvert.SetHandler(m_Scope, [this] { return NeedsNoAds(BattleModeEnum::CHAPTER, -1) || HasVideo(); });
    NeedsNoAdvert.SetHandler(m_Scope, [this](auto mode, int difficulty) { return NeedsNoAds(mode, difficulty); });
    game::ShowAds.SetHandler(
        m_Scope, [this](AdvertCallback callback, std::string pos, BattleModeEnum mode, int difficulty) {
            // AdvertCallback takes the outcome alone, so the message is dropped here.
            ShowAds(pos, mode, difficulty, [callback](Outcome outcome, const std::string&) { callback(outcome); });
            return true;
        });
    // Fires AdsLoadedRefreshEvent every 0.4 seconds until an advert or a ticket is available for the first time, then
    // after each change.
    m_Scope.Run([this]() -> Routine {
        struct AdvertSources {
            // True: the player can get the reward of an advert in any way (Any), by a video, or with a ticket. Not
            // every button accepts tickets.
            bool Any = false, Video = false, Ticket = false;
            bool operator==(const AdvertSources&) const = default;
        } sources;
        // wereAny is updated after the round, so the round that first finds a source still fires.
        // From then on it stays true, and only a change fires.
        for (bool wereAny = false;; wereAny |= sources.Any) {
            co_await RealSeconds{0.4f};
            const AdvertSources previous = sources;
            sources.Any = HasRewardedVideo();
            sources.Video = HasVideo();
            sources.Ticket = GetAdsTicketNum() > 0;
            if (!wereAny || sources != previous) Fire(AdsLoadedRefreshEvent{sources.Any});
        }
    });
}

int SDKComponent::GetSettingPanel() const
{
    const SdkValue panel = CallSdk("GetSettingPanel", {});
    return std::holds_alternative<int>(panel) ? std::get<int>(panel) : 1; // 1: phone SDKs have no GetSettingPanel
}

bool SDKComponent::HasVideo() const { return TalvoraAdvert::VideoIsReady(); }
// A permanent purchase or a ticket is enough, so true does not mean that a video is loaded.
// ShowAds therefore asks HasVideo before it starts one.
bool SDKComponent::HasRewardedVideo() const { return IsBuyPermanent() || GetAdsTicketNum() > 0 || HasVideo(); }

bool SDKComponent::GetInpSwitch() const
{
    const auto isShown = TalvoraAnalytics::ConfigValueForKey("iap_display", "false");
    // Other spellings, such as "1", count as off, and so does a missing value through the default
    // "false".
    return isShown == "true" || isShown == "True" || isShown == "TRUE";
}

// ---- Adverts

bool SDKComponent::NeedsNoAds(BattleModeEnum mode, int difficulty) const
{
    // The purchase for a single difficulty counts in chapters alone and needs a difficulty above
    // 0.
    return !m_Build.IsAdsSwitch || IsBuyPermanent() ||
           (mode == BattleModeEnum::CHAPTER && difficulty > 0 && IsAdFree(difficulty));
}

void SDKComponent::ShowAds(const std::string& pos, BattleModeEnum mode, int difficulty, SdkCallback callback)
{
    // Shared by the immediate returns below and by the stored request. The waiting mask goes away
    // before the callback runs, so the callback can open its own view.
    const auto onResult = [callback](Outcome outcome, const std::string& message) {
        ShowWaitingMask(false);
        if (callback) callback(outcome, message);
        // NotStarted fires no event, because no video was tried.
        if (outcome != Outcome::NotStarted)
            Fire(DBAdVideoPlaySuccessEvent{outcome == Outcome::Done, AdType::RewardedAd});
    };
    // The player gets the reward at once, without a video and without a network.
    if (NeedsNoAds(mode, difficulty)) return onResult(Outcome::Done, "");
    if (!HasNetwork()) return onResult(Outcome::NotStarted, "");
    // If a requested video has not begun after 20 seconds, the next request replaces it. A video that is playing is
    // never replaced, because the game would mistake its result for the result of the next video.
    constexpr double StartLimit = 20; // seconds until a requested video has to begin
    const auto* other = Requests().Find(RequestKind::Video);
    // A video requested at second 100 can be replaced from just after second 120, unless it is
    // playing.
    if (other && !m_IsVideoPlaying && The<engine::Clock>().RealTime() > other->StartTime + StartLimit) {
        // The replaced video may still send NotShown. The counter lets OnVideoMessage swallow that
        // message, which would otherwise end the new request.
        ++m_StaleFailures;
        Requests().End(RequestKind::Video, Outcome::Failed, "广告播放失败");
    }
    // A request found here is either playing or still within its 20 seconds.
    if (Requests().Find(RequestKind::Video) || !HasVideo()) {
        CommonUtility::FlyUIText(engine::Text("text_shop_ads_hint_1"));
        return onResult(Outcome::NotStarted, "");
    }
    ShowWaitingMask(true, MaskType::WAITAD);
    // Stored before the platform is called, because a result without a request would have no
    // callback to reach.
    Requests().Begin(RequestKind::Video, VideoLimit, onResult);
    // Left over from the previous video, the value true would keep this one from being replaced if
    // it does not begin.
    m_IsVideoPlaying = false;
    // Kept for the reports in OnVideoMessage, whose messages do not name the place of the advert.
    m_AdsPos = pos;
    TalvoraAdvert::ShowRewardVideo(pos);
}

void SDKComponent::ShowInterstitialAds(const std::string& pos, BattleModeEnum mode, int difficulty,
                                       SdkCallback callback)
{
    const auto onResult = [callback](Outcome outcome, const std::string& message) {
        if (callback) callback(outcome, message);
        // Unlike ShowAds, this also fires for NotStarted, as a failure.
        Fire(DBAdVideoPlaySuccessEvent{outcome == Outcome::Done, AdType::InterstitialAd});
    };
    if (NeedsNoAds(mode, difficulty)) return onResult(Outcome::Done, "");
    if (!HasNetwork()) return onResult(Outcome::NotStarted, "没有网络");
    if (Requests().Find(RequestKind::Interstitial) || !HasRewardedVideo())
        return onResult(Outcome::NotStarted, "没有缓存的广告");
    Requests().Begin(RequestKind::Interstitial, InterstitialLimit, onResult);
    TalvoraAdvert::ShowInterstitialAd(false);
}

// ---- The store

const TalvoraPaymentInfo* SDKComponent::FindProduct(const std::string& item) const
{
    const auto find = [this](const std::string& name) -> const TalvoraPaymentInfo* {
        const auto found = std::find_if(m_GoodsPrice.begin(), m_GoodsPrice.end(),
                                        [&](const TalvoraPaymentInfo& one) { return one.item == name; });
        return found == m_GoodsPrice.end() ? nullptr : &*found;
    };
    const bool isB = TalvoraAnalytics::ConfigValueForKey("price_ab", "A") == "B";
    // In group B the product with an added "b" comes first. If the store does not offer it, the
    // plain product is used.
    const TalvoraPaymentInfo* second = isB ? find(item + "b") : nullptr;
    return second ? second : find(item);
}

const PlatformRequests::Request* SDKComponent::FindPayment(const std::string& item) const
{
    return Requests().Find([&](const PlatformRequests::Request& one) {
        // Compares the goods numbers, so that goods 12 and their variant "12b" count as the same
        // purchase.
        return one.Type == RequestKind::Payment && GetProductId(one.Item) == GetProductId(item);
    });
}

void SDKComponent::Pay(const std::string& goodsId, SdkCallback callback)
{
    const std::string item = m_ProductId + goodsId;
    const TalvoraPaymentInfo* product = FindProduct(item);
    // A second payment for the same goods is refused while the first one waits; payments for
    // different goods can wait side by side.
    if (!HasNetwork() || FindPayment(item)) return callback(Outcome::NotStarted, "");
    CustomEvent("buyprops", {{"发起购买商品ID", item}});
    if (!product) return callback(Outcome::Failed, "没有查询到商品");
    ShowWaitingMask(true, MaskType::WAITPAY);
    // Stores the product's own name, which can end in "b", because OnPaymentMessage compares it
    // exactly with the name in the store's result.
    Requests().Begin(RequestKind::Payment, PaymentLimit, std::move(callback), product->item);
    TalvoraPayment::CallPay(*product);
}

void SDKComponent::OnPaymentMessage(int code, const std::string& message)
{
    const TalvoraOrderInfo order = ReadOrder(message);
    // The goods of this order are already delivered.
    if (const MissOrder* known = FindOrder(order); known && known->State >= MissOrder::Delivered) return;
    // A result that does not name the bought goods belongs to the payment that was started last.
    const auto* request = Requests().Find([&order](const PlatformRequests::Request& one) {
        return one.Type == RequestKind::Payment && (order.item.empty() || one.Item == order.item);
    });
    if (!request) { // paid in an earlier run, or after the request had timed out
        // A paid order without a request is kept as a missed order, and CheckRecover delivers it
        // later. A refused payment has nothing left to end.
        if (code == SdkCode::Success && !order.orderId.empty()) OnMessage(SdkFlag::MissedOrder, code, message);
        return;
    }
    // Copied, because End destroys the request, and the name is still needed for the last event.
    const std::string item = request->Item;
    ShowWaitingMask(false);
    const char* ending = message.empty() ? "_no_message" : "";
    // The counterpart "after" is sent by ReportDeliveredOrders, once the goods are saved.
    if (code == SdkCode::Success) TalvoraAnalytics::SendIapReward(std::string("before") + ending, message);
    // The callback runs inside this call and hands out the goods, so the order may be marked as
    // delivered only afterwards.
    Requests().End(request->Id, code == SdkCode::Success ? Outcome::Done : Outcome::Failed,
                   code == SdkCode::Success     ? "支付成功"
                   : code == SdkCode::Cancelled ? "支付取消"
                                                : "支付失败");
    if (code == SdkCode::Success) { // the player has received the goods
        // The same order may already be in the list as a missed one. Marking it keeps CheckRecover
        // from delivering it again; an unknown order is added, so that a repeated message is
        // recognized.
        if (MissOrder* known = FindOrder(order))
            known->State = MissOrder::Delivered;
        else
            m_MissOrders.push_back({order, ending, message, MissOrder::Delivered});
        ReportDeliveredOrders();
    }
    CustomEvent(code == SdkCode::Success ? "buySuccess" : "buyFailure",
                {{code == SdkCode::Success ? "内购支付成功商品ID" : "内购支付失败商品ID", item}});
}

std::string SDKComponent::GetGoodsPrice(int goodsId) const
{
    // The store's price has priority: "499" is shown as "￥4.99".
    if (const TalvoraPaymentInfo* product = FindProduct(m_ProductId + std::to_string(goodsId)))
        return "￥" + Decimal(product->price);
    // Used while the store has sent no product for these goods. The first value of the price has
    // to be the kind ForMoney, and the third is the amount.
    const auto& price = engine::Rows<DRRechargeLib>().Get(goodsId).RechargePrice;
    if (price.size() < 3 || int(price[0]) != DRRechargeLib::ForMoney)
        engine::Fail("goods {0} cannot be bought with money", goodsId);
    return "$" + engine::NumberText(float(price[2]));
}

int SDKComponent::GetProductId(const std::string& item)
{
    // Without the prefix m_ProductId, "12b" becomes "12" and then 12. This holds as long as the
    // goods are numbers with no more than a "b" behind them.
    return ToInt(engine::Replace(engine::Replace(item, m_ProductId, ""), "b", ""));
}

void SDKComponent::CheckRecover()
{
    // Goes by index and copies the item, because an order added during a delivery could move the
    // elements of the vector.
    for (size_t i = 0; i < m_MissOrders.size(); ++i) {
        if (m_MissOrders[i].State != MissOrder::New) continue;
        m_MissOrders[i].State = MissOrder::DeliveryFailed; // if the delivery throws, do not repeat it in this run
        const std::string item = m_MissOrders[i].Order.item;
        // Goods that this version does not know are only logged: they may be known after an update.
        engine::TryCall("the order of " + item, [&] {
            // There are three endings: success gives Delivered, a refusal gives New again and is
            // retried at the next call, and an exception leaves DeliveryFailed.
            m_MissOrders[i].State = RecoverBuy(GetProductId(item)) ? MissOrder::Delivered : MissOrder::New;
            // The delivered order probably belongs to the pending payment for the same goods, which therefore ends
            // here. If it belongs to another payment, the result of the pending payment still arrives later.
            const auto* waiting = m_MissOrders[i].State == MissOrder::Delivered ? FindPayment(item) : nullptr;
            // Ends with NotStarted, not Done, because Done would make the callback hand out goods
            // that RecoverBuy has just delivered.
            if (waiting) Requests().End(waiting->Id, Outcome::NotStarted);
        });
    }
    // Called even if nothing was recovered now, so that orders whose saving failed earlier get
    // another chance.
    ReportDeliveredOrders();
}

void SDKComponent::ReportDeliveredOrders()
{
    // Without this check, the program could end with neither the goods saved nor the order open.
    if (!The<DBService>().SaveUnsaved()) return;
    for (MissOrder& order : m_MissOrders) {
        if (order.State != MissOrder::Delivered) continue;
        // Changed before the calls below, so that a nested call of this method would skip the
        // order.
        order.State = MissOrder::Reported;
        TalvoraAnalytics::SendIapReward("after" + order.ReportSuffix, order.Text);
        Fire(ArchiveUploadRequest{});
    }
}

SDKComponent::MissOrder* SDKComponent::FindOrder(const TalvoraOrderInfo& order)
{
    const auto known = std::find_if(m_MissOrders.begin(), m_MissOrders.end(), [&](const MissOrder& one) {
        // An order without an id matches nothing; otherwise two different orders without ids would
        // be taken for the same one.
        return !order.orderId.empty() && one.Order.orderId == order.orderId;
    });
    return known == m_MissOrders.end() ? nullptr : &*known;
}

// ---- Messages from the platform

// The platform does not say which video a message is about.
void SDKComponent::OnVideoMessage(int code)
{
    if (code == AdCode::Shown) {
        m_IsVideoPlaying = true;
        // A video has begun, so a later NotShown is no longer put down to a replaced request.
        m_StaleFailures = 0;
        // The limit starts again: a video that begins after 15 seconds still has the full 180
        // seconds to end.
        if (const auto* video = Requests().Find(RequestKind::Video)) Requests().Extend(video->Id, VideoLimit);
    }
    // The request is gone after the reward, so a Closed that follows finds nothing to end and
    // cannot turn the success into a failure.
    if (code == AdCode::Rewarded) Requests().End(RequestKind::Video, Outcome::Done);
    if (code == AdCode::NotShown && m_StaleFailures > 0)
        --m_StaleFailures;
    else if (code == AdCode::Closed || code == AdCode::NotShown)
        Requests().End(RequestKind::Video, Outcome::Failed, "广告播放失败");

    enum { Load = 2, Begin = 5, End }; // values of AdReport::Type
    struct AdMessage {
        int Code, Type;
        bool Result;
        const char *Event, *Label;
    };
    static constexpr AdMessage all[] = {{AdCode::Rewarded, End, true, "AdsShowSuccess", "广告展示成功"},
                                        {AdCode::Closed, End, false, "AdsShowFail", "广告展示失败"},
                                        {AdCode::Loaded, Load, true, "AdsLoadSuccess", "广告加载成功"},
                                        {AdCode::Shown, Begin, true, "AdsShow", "广告展示"},
                                        {AdCode::NotLoaded, Load, false, "AdsLoadFailed", "广告加载失败"}};
    // Clicked and NotShown have no entry, so they send no report.
    for (const AdMessage& advertMessage : all) {
        if (advertMessage.Code != code) continue;
        std::map<std::string, std::string> labels{{advertMessage.Event, advertMessage.Label}};
        const bool isLoading = advertMessage.Type == Load;
        // Loading belongs to no place in the game, so its messages carry the label instead of the
        // position.
        if (!isLoading) labels["埋点位置"] = m_AdsPos;
        Fire(AdReport{advertMessage.Type, isLoading ? advertMessage.Label : m_AdsPos, advertMessage.Result});
        CustomEvent(advertMessage.Event, labels);
    }
}

void SDKComponent::OnMessage(int flag, int code, const std::string& message)
{
    switch (flag) {
    case SdkFlag::Video: OnVideoMessage(code); break;
    case SdkFlag::Interstitial:
        // An interstitial gives no reward, so it is done as soon as it is shown, without waiting
        // until it is closed.
        if (code == AdCode::Shown) Requests().End(RequestKind::Interstitial, Outcome::Done);
        if (code == AdCode::NotShown) Requests().End(RequestKind::Interstitial, Outcome::Failed, "视频展示失败");
        break;
    case SdkFlag::Payment: OnPaymentMessage(code, message); break;
    case SdkFlag::MissedOrder: {
        const MissOrder missed{ReadOrder(message), code == SdkCode::MissedGift ? "_gift" : "_miss_order", message};
        // An order without goods cannot be delivered, and a known one may be announced again. New
        // orders are only stored here; CheckRecover delivers them.
        if (missed.Order.item.empty() || FindOrder(missed.Order)) break;
        TalvoraAnalytics::SendIapReward("before" + missed.ReportSuffix, message);
        m_MissOrders.push_back(missed);
        break;
    }
    case SdkFlag::Products:
        // A failed answer empties the list, so GetGoodsPrice falls back to the game's own table.
        m_GoodsPrice = code == SdkCode::Success ? ParseProducts(message) : std::vector<TalvoraPaymentInfo>();
        break;
    case SdkFlag::SensitiveWords: Fire(SensitiveWordsAnswer{code == SdkCode::Success}); break;
    case SdkFlag::Banner: Fire(BannerAdAnswer{code == SdkCode::Success}); break;
    case SdkFlag::Native:
        // Rewarded (1) becomes Closed (0), the other codes from 0 to 5 pass unchanged, and a code
        // outside, such as 9, becomes NotLoaded (-1).
        Fire(NativeAdAnswer{code == AdCode::Rewarded                             ? AdCode::Closed
                            : code >= AdCode::Closed && code <= AdCode::NotShown ? code
                                                                                 : AdCode::NotLoaded});
        break;
    case SdkFlag::ThirdLogin: {
        // Here 0 means success, unlike SdkCode::Success, which is 1. The user's data is read only
        // in that case.
        ThirdLoginAnswer answer{code == 0, {}};
        if (answer.IsSuccess) engine::ReadJson(message, answer.User);
        Fire(answer);
        break;
    }
    case SdkFlag::ArchiveSent: The<CloudArchive>().UpLoadAllDataSuccess(code == SdkCode::Success); break;
    case SdkFlag::ArchiveFetched: The<CloudArchive>().DealArchives(code == SdkCode::Success, message); break;
    default: break;
    }
}

void SDKComponent::CustomEvent(const std::string& event, const std::map<std::string, std::string>& labels)
{
    // Without a network the event is dropped, not kept for later.
    if (HasNetwork()) TalvoraAnalytics::Event(event, labels);
}

}
