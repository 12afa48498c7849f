#pragma once
#include "game/core/adverts.h"
#include "game/core/engine_names.h"
#include "game/sdk/sdk_channel.h"

#include <algorithm>
#include <map>

// All methods of the phone's SDK, under the SDK's own names. SdkChannel::Listener receives the results that a method
// cannot return at once.
namespace game {

SdkValue CallSdk(const std::string& method, const std::vector<SdkValue>& arguments); // calls the current SdkChannel

template <class>
class SdkCall;
template <class R, class... A>
class SdkCall<R(A...)> {
public:
    constexpr explicit SdkCall(const char* method) : m_Method(method) {}
    R operator()(A... arguments) const
    {
        const SdkValue answer = CallSdk(m_Method, {SdkValue(std::move(arguments))...});
        if constexpr (!std::is_void_v<R>) return Read<R>(answer); // false, 0 or "" if the channel returns nothing
    }

private:
    const char* m_Method;
};

using SdkText = std::string;
using SdkTexts = std::map<std::string, std::string>;
SdkText SdkJson(const SdkTexts& texts); // returns the texts as one JSON object

enum class TalBannerLocation { Top, Bottom };

struct TalThirdUserInfo { // user of a third-party account
    std::string userName, headUrl, userId, deviceId;
    template <class A>
    void Fields(A& a)
    {
        a("userName", userName)("headUrl", headUrl)("userId", userId)("deviceId", deviceId);
    }
};

// Only the developers' pages use this event and the next three. They contain results of SDK methods.
struct SensitiveWordsAnswer {
    bool AreUsable;
};
struct BannerAdAnswer {
    bool IsShown;
};
struct NativeAdAnswer {
    int AdEvent; // values: see AdCode; native adverts never give a reward
};
struct ThirdLoginAnswer {
    bool IsSuccess;
    TalThirdUserInfo User;
};

namespace TalvoraAdvert {
inline constexpr SdkCall<void()> LoadRewardVideo{"loadVideoAd"}, LoadInterstitialAd{"loadInterstitialAd"};
inline constexpr SdkCall<void(SdkText placementKey)> ShowRewardVideo{"showVideo"};
inline constexpr SdkCall<bool()> VideoIsReady{"videoIsReady"}, InterstitialIsReady{"interstitialIsReady"};
inline void ShowInterstitialAd(bool mustShow) { CallSdk("showInterstitialAd", {""}); } // the SDK ignores mustShow
inline bool CanShowInterstitial(bool mustShow)
{
    return mustShow || Read<bool>(CallSdk("canShowInterstitial", {SdkValue()}));
}
inline constexpr SdkCall<void()> ShowInterstitialImage{"showNativeInterstitial"}, ShowNativeImage{"showNativeImage"};

inline void ShowBanner(TalBannerLocation location) { CallSdk("showBanner", {int(location)}); }
inline constexpr SdkCall<void()> HiddenBanner{"hiddenBanner"}, LoadNative{"loadNative"},
    RemoveNative{"removeNativeAd"};
inline constexpr SdkCall<void(int height, int bottom)> ShowNative{"showNativeAd"};
inline constexpr SdkCall<float()> GetNativeRatio{"getNativeRatio"};
inline constexpr SdkCall<bool()> NativeIsReady{"nativeIsReady"};
inline constexpr SdkCall<void(bool close)> CloseSplashAd{"closeSplashAd"};
int BannerHeight(); // height in pixels

inline constexpr SdkCall<void()> ShowPolicyPage{"showPolicyPage"}, showUserPotocol{"showUserPotocol"};
inline void OpenFeedback(const SdkTexts& attributes = {})
{
    CallSdk("goFeedbackActivity", {attributes.empty() ? "" : SdkJson(attributes)});
}
inline void openPromotion() { CallSdk("openPromotion", {"menu"}); }
inline constexpr SdkCall<bool()> isInMarket{"isInMarket"};
inline constexpr SdkCall<void()> ExitGame{"exitGame"};
inline constexpr SdkCall<void(SdkText account)> SetAccountId{"setAccountId"};
inline SdkTexts GetDeviceInfo() { return {{"did", Read<SdkText>(CallSdk("getDeviceId", {}))}}; }
inline constexpr SdkCall<void(SdkText words)> CheckWordsUsable{"checkSensitiveWords"}; // fires SensitiveWordsAnswer
inline void ThirdLogin() { CallSdk("thirdLogin", {0}); } // 0: WX, the only supported account; fires ThirdLoginAnswer
}

// Reads the list of products from a message of the store; the list is a JSON text inside the JSON text. Numbers may
// be written as text. Skips products without a name or a price.
std::vector<TalvoraPaymentInfo> ParseProducts(const std::string& message);

namespace TalvoraPayment {
inline constexpr SdkCall<void()> QuaryMissOrder{"checkOrder"};
inline void GetProductList(const std::vector<std::string>& ids = {}) // empty: all products
{
    CallSdk("getProducts", ids.empty() ? std::vector<SdkValue>() : std::vector<SdkValue>{engine::Join(ids, ",")});
}
inline void CallPay(const TalvoraPaymentInfo& payInfo) { CallSdk("payNow", {payInfo.item, payInfo.payExtand}); }
}

namespace TalvoraAnalytics {
inline constexpr SdkCall<SdkText(SdkText key, SdkText fallback)> ConfigValueForKey{"getCloudConfig"};
inline constexpr SdkCall<void(bool value)> SetLogEnabled{"setLogEnabled"};
inline constexpr SdkCall<void()> OnEnterGame{"onEnterGame"}, OnEnterLaunchLoading{"onEnterLaunchLoading"};
inline constexpr SdkCall<void(SdkText step)> SetUserGuideByStep{"onUserGuideStep"};
inline constexpr SdkCall<void(SdkText userId)> SetUserId{"setCpUserId"};
inline constexpr SdkCall<void(int level)> SetUserLevel{"setUserLevel"};
inline constexpr SdkCall<void(SdkText level)> StartLevel{"startLevel"}, FinishLevel{"finishLevel"},
    FailLevel{"failLevel"};
inline constexpr SdkCall<void(SdkText goodsId)> ShowIapProduct{"showIapProduct"};
inline constexpr SdkCall<void(SdkText step, SdkText order)> SendIapReward{"sendIapReward"};
inline void Event(const std::string& event)
{
    if (event == "pv_enter_game") return OnEnterGame();
    if (event == "pv_enter_launch_loading") return OnEnterLaunchLoading();
    CallSdk("event", {event});
}
inline void Event(const std::string& event, const SdkTexts& attributes)
{
    CallSdk("eventMap", {event, SdkJson(attributes)});
}
}

// Calls a method of the SDK, but only with a network. On phones, the methods called in this way have no effect yet.
class OnlineCall {
public:
    constexpr explicit OnlineCall(const char* method) : m_Method(method) {}
    void operator()() const
    {
        if (HasNetwork()) CallSdk(m_Method, {});
    }

private:
    const char* m_Method;
};
inline constexpr OnlineCall PayNoAds{"PayNoAds"}, PreferentialBuyNoAds{"PreferentialBuyNoAds"},
    DiscountBuyNoAds{"DiscountBuyNoAds"}, FirstFlushBuy{"FirstFlushBuy"}, LaunchReview{"LaunchReview"};

// UpLoadGameDBInfo and DownGameDBInfo transfer the player's progress. Added by this game: the SDK has no archive.
inline constexpr SdkCall<void(SdkText archive, SdkText name)> UpLoadGameDBInfo{"UpLoadGameDBInfo"};
inline constexpr SdkCall<void(SdkText name)> DownGameDBInfo{"DownGameDBInfo"};

namespace TalvoraConfig { // settings packed with the app
inline constexpr SdkCall<SdkText(SdkText key)> getGameConfig{"getBasicConfigValueFromAssets"};
inline SdkText getIdForVideo() { return getGameConfig("mPlacementId_rewardvideo_all"); }
inline SdkText getIdForInterstitial() { return getGameConfig("mPlacementId_interstitial_all"); }
inline SdkText getIdForBanner() { return getGameConfig("mPlacementId_native_all"); }
inline SdkText getIdForSplash() { return getGameConfig("mPlacementId_splash_all"); }
inline SdkText getAPPID() { return getGameConfig("mGameId_AppId"); }
inline SdkText getAPPKEY() { return getGameConfig("mGameId_AppKey"); }
inline SdkText getIdForAnalytic() { return getGameConfig("mGameId_analytic_key"); }
inline SdkText getChannel() { return getGameConfig("mGameId_analytic_channel"); }
}

namespace SDKUtility {
inline constexpr SdkCall<SdkText()> GetCountry{"GetCountry"};
inline constexpr SdkCall<SdkText()> GetUUID{"DeviceUuidFactory"}; // always the same id on the same device
inline void SetApplicationBrightnessTo(float brightness)
{
    CallSdk("screenBrightness", {std::clamp(brightness, 0.f, 1.f)});
}
}

}
