/*
 * Fills a page with test buttons, starts the SDK over a channel that reports to the page, and
 * turns what comes back into log lines. A click logs the button's name and runs its row of the
 * table; answers come through LoggedChannel to OnMessage, where the flag picks the text. Pay draws
 * on the product list that one of these answers stores. OnStart must fetch the widgets before
 * InitSDK, because AddLine writes to one of them.
 */
#include "game/dev/tal_manager_script.h"

#include "engine/draw/texture.h"
#include "engine/web/web.h"
#include "game/core/common_utility.h"
#include "game/sdk/desktop_channel.h"
#include "game/sdk/sdk_component.h"

namespace game {

namespace {

// A connection to the platform for tests. Shows each answer on the test page before the game handles it.
class LoggedChannel : public SdkChannel {
public:
    // Listener is read at each answer, not here, so it can be set after construction; while it is
    // empty, only `hears` gets the answer. The lambda keeps `this`, so the channel must stay at
    // its address, which the unique_ptr in OnStart ensures.
    explicit LoggedChannel(decltype(Listener) onMessage)
    {
        m_Platform.Listener = [this, hears = std::move(onMessage)](int flag, int code, const std::string& message) {
            hears(flag, code, message);
            if (Listener) Listener(flag, code, message);
        };
    }
    SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) override
    {
        return m_Platform.Call(method, arguments);
    }

private:
    DesktopChannel m_Platform;
};

const char* AdEvent(int code)
{
    switch (code) {
    case AdCode::NotLoaded: return "not loaded";
    case AdCode::Closed: return "closed";
    case AdCode::Rewarded: return "watched";
    case AdCode::Clicked: return "clicked";
    case AdCode::Loaded: return "loaded";
    case AdCode::Shown: return "shown";
    default: return "not shown";
    }
}

struct Button {
    const char* Name;
    // A plain function pointer, so the lambdas below can capture nothing and get the script as an
    // argument.
    void (*Press)(TalManagerScript& script, const std::string& words); // words: text of the input field
};
// The index of a row is the index of its cell, and the number of cells comes from the array's
// size, so a new row is enough for a new button.
const Button Buttons[] = {
    {"OnLoadRewardAd", [](auto&, auto&) { TalvoraAdvert::LoadRewardVideo(); }},
    {"OnShowRewardAd", [](auto&, auto&) { TalvoraAdvert::ShowRewardVideo("test"); }},
    {"UserGuideByStep", [](auto&, auto&) { TalvoraAnalytics::SetUserGuideByStep("2_loadreward"); }},
    {"OnLoadInterstitial", [](auto&, auto&) { TalvoraAdvert::LoadInterstitialAd(); }},
    {"OnShowInterstitial", [](auto&, auto&) { TalvoraAdvert::ShowInterstitialAd(false); }},
    {"ShowBanner", [](auto&, auto&) { TalvoraAdvert::ShowBanner(TalBannerLocation::Bottom); }},
    {"HiddenBanner", [](auto&, auto&) { TalvoraAdvert::HiddenBanner(); }},
    {"OnUserLevelUp", [](auto&, auto&) { TalvoraAnalytics::SetUserLevel(12); }},
    {"OnLevelStart", [](auto&, auto&) { TalvoraAnalytics::StartLevel("1"); }},
    {"OnLevelFinished", [](auto&, auto&) { TalvoraAnalytics::FinishLevel("1"); }},
    {"OnLevelFailed", [](auto&, auto&) { TalvoraAnalytics::FailLevel("1"); }},
    {"OnEvent", [](auto&, auto&) { TalvoraAnalytics::Event("test_event"); }},
    {"OnShowPolicy", [](auto&, auto&) { TalvoraAdvert::ShowPolicyPage(); }},
    {"OnShowUserProtocol", [](auto&, auto&) { TalvoraAdvert::showUserPotocol(); }},
    {"OnFeedback",
     [](auto&, auto&) {
         TalvoraAdvert::OpenFeedback({{"uid", "123"}});
     }},
    {"Pay", [](auto& script, auto&) { script.Pay(); }},
    {"QuaryMissOrder", [](auto&, auto&) {}}, // does nothing: InitSDK already queries the missed orders
    {"CheckWordsUsable", [](auto&, auto& words) { TalvoraAdvert::CheckWordsUsable(words); }},
    {"ThirdLogin", [](auto&, auto&) { TalvoraAdvert::ThirdLogin(); }},
};

}

void TalManagerScript::OnStart()
{
    engine::Widget& page = Show("Platform");
    page.SetOrder(0); // below the pages that the platform opens
    messageText = &page.At("messageText");
    iconImage = &page.At("iconImage");
    m_LogText = &page.At("answers");
    page.At("calls").SetCells(int(std::size(Buttons)), [this, &page](int i, engine::Widget& cell) {
        cell.At("title").SetText(Buttons[i].Name);
        cell.OnClick([this, &page, i] {
            // Logged before the press, so that the name stands above an answer that comes during
            // the call.
            AddLine(Format("[color=gold]{0}[/color]", Buttons[i].Name));
            Buttons[i].Press(*this, page.At("wordTF").Text());
        });
    });
    m_Scope.On<UIFlyTextEventArgs>([this](const auto& tip) { AddLine(tip.Content); });
    m_Scope.On<ThirdLoginAnswer>([this](const auto& answer) { ShowMessage(answer.IsSuccess, answer.User); });

    // InitSDK also requests products and missed orders.
    The<SDKComponent>().InitSDK({},
                                std::make_unique<LoggedChannel>([self = Ref<TalManagerScript>(this)](auto... answer) {
                                    // The callback leaves with the channel for InitSDK and can be
                                    // called after this page is gone, so it checks a Ref instead
                                    // of using a bare `this`.
                                    if (self) self->OnMessage(answer...);
                                }));
    TalvoraAnalytics::SetLogEnabled(true);
    TalvoraAnalytics::SetUserGuideByStep("1_initsdk");
    for (const auto& [name, value] : TalvoraAdvert::GetDeviceInfo()) AddLine(Format("{0}: {1}", name, value));
    TalvoraAdvert::LoadNative();
    TalvoraAdvert::ShowBanner(TalBannerLocation::Bottom);
    TalvoraAnalytics::SetUserId("123456");
}

void TalManagerScript::AddLine(const std::string& line)
{
    constexpr size_t MaxLines = 12;
    Log(engine::Level::Info, "{0}", line);
    m_Lines.push_back(line);
    // One line comes in per call, so one removal keeps the limit: the 13th line pushes out the
    // first. The log above still gets each line.
    if (m_Lines.size() > MaxLines) m_Lines.pop_front();
    m_LogText->SetText(engine::Join(m_Lines, "\n"));
}

void TalManagerScript::OnMessage(int flag, int code, const std::string& message)
{
    switch (flag) {
    case SdkFlag::Video: return AddLine(Format("reward video: {0}", AdEvent(code)));
    case SdkFlag::Interstitial: return AddLine(Format("interstitial: {0}", AdEvent(code)));
    case SdkFlag::Native: return AddLine(Format("native: {0}", AdEvent(code)));
    case SdkFlag::Banner: return AddLine(code == SdkCode::Success ? "banner: shown" : "banner: not shown");
    case SdkFlag::Payment:
    case SdkFlag::MissedOrder: {
        TalvoraOrderInfo order;
        // With an empty message the order keeps its default values. For a missed order that means
        // there is none, whatever the code; a payment is judged by the code alone.
        if (!message.empty()) engine::ReadJson(message, order);
        if (flag == SdkFlag::MissedOrder)
            return AddLine(message.empty() ? "no missed order" : "missed order: " + order.item);
        return AddLine(code == SdkCode::Success     ? "paid: " + order.item
                       : code == SdkCode::Cancelled ? "支付取消"
                                                    : "支付失败");
    }
    case SdkFlag::Products:
        // Replaces the whole list, even with an empty one, which leaves Pay nothing to buy.
        productList = ParseProducts(message);
        if (productList.empty()) return AddLine("no products");
        return AddLine(
            Format("{0} products, first {1} {2}", productList.size(), productList[0].item, productList[0].name));
    case SdkFlag::SensitiveWords:
        AddLine(code == SdkCode::Success ? "these words may be used" : "these words may not be used");
        if (code == SdkCode::Success) TalvoraAdvert::SetAccountId("word");
        return;
    case SdkFlag::ThirdLogin: return; // ShowMessage already prints the result of the login
    default: return AddLine(Format("{0}: {1} {2}", flag, code, message));
    }
}

// Needs the answer with the products first: while the list is empty, no payment is started.
void TalManagerScript::Pay()
{
    const TalvoraPaymentInfo* product = findInfo("com.demo.goods1");
    // The test channel does not sell com.demo.goods1.
    if (!product && !productList.empty()) product = &productList.front();
    if (product) TalvoraPayment::CallPay(*product);
}

// The first exact match wins. The result points into productList, so it must not be kept beyond
// the next answer with products.
const TalvoraPaymentInfo* TalManagerScript::findInfo(const std::string& itemName) const
{
    for (const TalvoraPaymentInfo& product : productList) {
        if (product.item == itemName) return &product;
    }
    return nullptr;
}

void TalManagerScript::ShowMessage(bool success, const TalThirdUserInfo& info)
{
    if (!success) return messageText->SetText("login failure");
    messageText->SetText(
        Format("name: {0}\n userid: {1}\n deviceId: {2}", info.userName, info.userId, info.deviceId));
    // The lambda copies the address, because `info` is only a reference and the download can go on
    // after this method returns.
    if (!info.headUrl.empty()) m_Scope.Run([this, url = info.headUrl] { return ShowPicture(url); });
}

// Takes the address by value, so that the coroutine owns it across the wait. A failed download
// adds a line and leaves the icon as it was.
Routine TalManagerScript::ShowPicture(std::string url)
{
    const engine::WebLoading picture = The<engine::Web>().Get(url);
    co_await picture;
    const engine::WebReply& reply = picture.Result();
    if (!reply.IsOk()) co_return AddLine(reply.Error);
    engine::TryCall(url, [&] { iconImage->SetPicture(engine::Texture::Read(url, reply.Body)); });
}

}
