#pragma once
#include "engine/base/fields.h"
#include "game/core/engine_names.h"
#include "game/core/enums/lobby.h"
#include "game/core/enums/modes.h"
#include "game/core/query.h"
#include "game/sdk/platform_requests.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace game {

struct DBAdVideoPlaySuccessEvent { // fired when an advert has ended or was not needed
    bool IsEarned;
    AdType Type;
};

inline const Query<bool()> IsBuyPermanent{"IsBuyPermanent", false};    // true: the player owns the ad-free pack
inline const Query<bool(int goodsId)> RecoverBuy{"RecoverBuy", false}; // delivers paid goods; false: not possible

enum class ReleasePlatform { OverseasAndroid, OverseasIOS, HomeAndroid, HomeIOS };
constexpr auto EnumNames(ReleasePlatform) { return std::array{"海外_安卓", "海外_IOS", "国内_安卓", "国内_IOS"}; }
enum class CompanyEnum { Vorelle, Dastrin, Mirebank };
constexpr auto EnumNames(CompanyEnum) { return engine::NamesUpTo<CompanyEnum::Mirebank>(); }

struct BuildSettings {       // settings in content/config/build.json
    bool IsAdsSwitch = true; // false: adverts are skipped and count as watched
    std::string APIUrl;      // address of the report server; empty: no reports
    bool IsTest = false;
    ReleasePlatform Platform = ReleasePlatform::OverseasAndroid;
    CompanyEnum Company = CompanyEnum::Vorelle;
    void Fields(Archive& a)
    {
        a("IsAdsSwitch", IsAdsSwitch)("APIUrl", APIUrl)("IsTest", IsTest)("Platform", Platform)("Company", Company);
    }
};

// The game's connection to the platform: adverts, the store, the publisher's pages and analytics.
class SDKComponent {
public:
    static constexpr const char* m_ProductId = "com.talvora.cinderhold.";

    // `channel`: null uses DesktopChannel.
    void InitSDK(std::function<void()> callBack, std::unique_ptr<SdkChannel> channel = nullptr);
    const BuildSettings& Build() const { return m_Build; }
    bool HasVideo() const;
    bool HasRewardedVideo() const; // also true with an advert ticket or the ad-free pack
    bool GetInpSwitch() const;     // true: goods for real money are shown

    // Shows an advert. If the player need not watch it, `callback` receives Done at once. `pos`: purpose, for
    // reports.
    void ShowAds(const std::string& pos, BattleModeEnum mode, int difficulty, SdkCallback callback);
    void ShowInterstitialAds(const std::string& pos, BattleModeEnum mode, int difficulty, SdkCallback callback);

    // NotStarted if these goods are already being paid for
    void Pay(const std::string& goodsId, SdkCallback callback);
    std::string GetGoodsPrice(int goodsId) const; // the store's price; if unknown, the price in the table
    static int GetProductId(const std::string& item);
    void CheckRecover(); // delivers paid goods that the player has not received yet

    void CustomEvent(const std::string& event, const std::map<std::string, std::string>& labels);
    int GetSettingPanel() const; // 0: settings only, 1: also the publisher's pages, 2: also the cloud archive

    // Calls a method of the platform. talvora.h lists all of them.
    SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) const;

private:
    // A paid order. The store repeats it until the game reports that the goods have arrived.
    struct MissOrder {
        TalvoraOrderInfo Order;
        std::string ReportSuffix, Text; // for delivery reports: end of their names, and the order data
        // DeliveryFailed: an error occurred; not repeated in this run. Reported: the store knows that the goods have
        // arrived. Such orders stay in the list, because the platform may repeat its messages.
        enum { New, DeliveryFailed, Delivered, Reported } State = New;
    };
    bool NeedsNoAds(BattleModeEnum mode, int difficulty) const;
    // Returns the open payment for these goods. Null: they are not being paid for.
    const PlatformRequests::Request* FindPayment(const std::string& item) const;
    void OnMessage(int flag, int code, const std::string& message);
    void OnVideoMessage(int code);
    void OnPaymentMessage(int code, const std::string& message);
    MissOrder* FindOrder(const TalvoraOrderInfo& order); // null: order unknown in this run
    void ReportDeliveredOrders(); // reports delivered orders once the goods are saved on the disk
    const TalvoraPaymentInfo* FindProduct(const std::string& item) const; // product in the player's price group

    std::unique_ptr<SdkChannel> m_SDK;
    BuildSettings m_Build;
    std::string m_AdsPos; // purpose of the last advert, for reports
    bool m_IsVideoPlaying = false;
    // Failures still expected from videos that were given up before they began. Example: video A does not begin
    // within 20 seconds, and the player requests video B. The platform then reports NotShown for A, which must not
    // end B.
    int m_StaleFailures = 0;
    std::vector<TalvoraPaymentInfo> m_GoodsPrice;
    std::vector<MissOrder> m_MissOrders; // orders received in this run, without repetition
    Scope m_Scope;
};

}
