#pragma once
#include "engine/base/fields.h"
#include "game/core/engine_names.h"
#include "game/core/enums/lobby.h"
#include "game/core/enums/modes.h"
#include "game/core/question.h"
#include "game/sdk/platform_requests.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace game {

struct DBAdVideoPlaySuccessEvent { // an advert ended, or this player needs none
    bool IsEarned;
    AdType Type;
};

inline const Question<bool()> IsBuyPermanent{"IsBuyPermanent", false};    // the pack without adverts is owned
inline const Question<bool(int goodsId)> RecoverBuy{"RecoverBuy", false}; // true: what was paid for is delivered

enum class ReleasePlatform { OverseasAndroid, OverseasIOS, HomeAndroid, HomeIOS };
constexpr auto EnumNames(ReleasePlatform) { return std::array{"海外_安卓", "海外_IOS", "国内_安卓", "国内_IOS"}; }
enum class CompanyEnum { Vorelle, Dastrin, Mirebank };
constexpr auto EnumNames(CompanyEnum) { return engine::NamesUpTo<CompanyEnum::Mirebank>(); }

struct BuildSettings {       // content/config/build.json
    bool IsAdsSwitch = true; // off: every advert counts as watched, and none is shown
    std::string APIUrl;      // of the server that hears what is played; empty: nobody is told
    bool IsTest = false;
    ReleasePlatform Platform = ReleasePlatform::OverseasAndroid;
    CompanyEnum Company = CompanyEnum::Vorelle;
    void Fields(Archive& a)
    {
        a("IsAdsSwitch", IsAdsSwitch)("APIUrl", APIUrl)("IsTest", IsTest)("Platform", Platform)("Company", Company);
    }
};

// The one road to the outside: adverts, the store, the publisher's pages, analytics.
class SDKComponent {
public:
    static constexpr const char* m_ProductId = "com.talvora.cinderhold.";

    // `channel` null: uses the desktop's.
    void InitSDK(std::function<void()> callBack, std::unique_ptr<SdkChannel> channel = nullptr);
    const BuildSettings& Build() const { return m_Build; }
    bool HasVideo() const;
    bool HasRewardedVideo() const; // or something that does without: the ad-free pack, a ticket
    bool GetInpSwitch() const;     // things are for sale

    // `pos` says what it is for. Skipped, and done, where the player need not watch any.
    void ShowAds(const std::string& pos, BattleModeEnum mode, int difficulty, SdkAnswer answer);
    void ShowInterstitialAds(const std::string& pos, BattleModeEnum mode, int difficulty, SdkAnswer answer);

    void Pay(const std::string& goodsId, SdkAnswer answer); // while the same is being paid for: NotStarted
    std::string GetGoodsPrice(int goodsId) const;           // the store's, else the table's
    static int GetProductId(const std::string& item);
    void CheckRecover(); // delivers what was paid for and never arrived

    void CustomEvent(const std::string& event, const std::map<std::string, std::string>& labels);
    int GetSettingPanel() const; // 0 the settings alone, 1 with the publisher's pages, 2 with the archive

    SdkValue Ask(const std::string& method, const std::vector<SdkValue>& arguments) const; // talvora.h has them all

private:
    struct MissOrder { // paid for. Until it is Told, the store waits for the report that its goods have arrived
        TalvoraOrderInfo Order;
        std::string Kind, Text;                    // in the platform's words
        enum { New, Tried, Given, Told } Is = New; // kept when told: the platform may repeat its messages
    };
    bool NeedsNoAds(BattleModeEnum mode, int difficulty) const;
    const PlatformRequests::Request* Paying(const std::string& item) const; // null: these goods have no open payment
    void Hear(int flag, int code, const std::string& message);
    void HearVideo(int code);
    void HearPayment(int code, const std::string& message);
    MissOrder* Known(const TalvoraOrderInfo& order);                  // null: this run has not met it
    void TellDelivered();                                             // what has been given and is on the disk
    const TalvoraPaymentInfo* Product(const std::string& item) const; // of the player's price group

    std::unique_ptr<SdkChannel> m_SDK;
    BuildSettings m_Build;
    std::string m_AdsPos; // what the last video was for
    bool m_IsVideoPlaying = false;
    // Failures still expected from videos that were given up before they began. Example: video A does not begin
    // within 20 seconds, and the player requests video B. The platform then reports NotShown for A, which must not
    // end B.
    int m_StaleFailures = 0;
    std::vector<TalvoraPaymentInfo> m_GoodsPrice;
    std::vector<MissOrder> m_MissOrders; // of this run, each once
    Scope m_Scope;
};

}
