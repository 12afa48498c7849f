/*
 * Plays the part of the mobile platform on a desktop. Call picks the action by the method's name:
 * queries are answered by the return value, while adverts, payments and archives report through
 * SendLater to the Listener on the game thread. Dialogs let the player choose how an advert or a
 * payment ends. Archives and open orders are kept in local files, and an order stays in the list
 * until the game reports its delivery.
 */
#include "game/sdk/desktop_channel.h"

#include "engine/app/app.h"
#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/base/calendar.h"
#include "engine/base/files.h"
#include "game/core/common_utility.h"
#include "game/core/config_asset.h"
#include "game/core/dialogs.h"
#include "game/core/engine_names.h"
#include "game/save/save_writer.h"
#include "game/sdk/device.h"
#include "game/sdk/talvora.h"

#include <set>

namespace game {

using engine::Text;

namespace {
std::string TextOf(const std::vector<SdkValue>& arguments, size_t i)
{
    // A missing argument reads as an empty text, so the branches in Call need not check the count.
    return i < arguments.size() ? Read<std::string>(arguments[i]) : "";
}

std::string DeviceId() // created at the first call, then stored in the settings
{
    auto& settings = The<engine::Settings>();
    constexpr const char* key = "Desktop.DeviceId";
    if (!settings.Has(key)) {
        settings.Set(key, Device::GetRandomUUID(32));
        // Saved at once, so that the next run finds the same id.
        settings.Save();
    }
    return settings.Get(key, "");
}
}

DesktopChannel::DesktopChannel()
{
    ReadConfig("platform", m_Info);
    const std::string& folder = engine::TheApp().Options().DataFolder;
    // Without a data folder the path stays empty, and orders live in memory for this run only.
    m_OrderFile = folder.empty() ? "" : folder + "/Orders.json";
    if (folder.empty()) return;
    const bool isRead = engine::TryCall("the order file", [&] {
        if (const auto orders = engine::ReadFile(m_OrderFile)) engine::ReadJson(*orders, m_Orders);
    });
    // A file that cannot be read is set aside, because the next SaveOrders writes to the same
    // path.
    if (!isRead) engine::RenameUnusable(m_OrderFile);
}

DesktopChannel::~DesktopChannel() = default;

void DesktopChannel::SendLater(int flag, int code, const std::string& message)
{
    // The message may run after the channel is gone. It therefore holds a weak pointer, and is
    // dropped if the channel no longer exists or has no listener.
    RunOnGameThread([self = std::weak_ptr(m_Self), flag, code, message] {
        if (const auto channel = self.lock(); channel && (*channel)->Listener)
            (*channel)->Listener(flag, code, message);
    });
}

SdkValue DesktopChannel::Call(const std::string& method, const std::vector<SdkValue>& arguments)
{
    const bool hasDisplay = engine::TheApp().HasWindow();
    if (method == "videoIsReady" || method == "interstitialIsReady") return hasDisplay;
    if (method == "showVideo") {
        // With a window the listener gets two messages: 4 now, then 1 or 0 for the player's
        // answer, where the back key counts as 0. Without a window 5 is the only one.
        SendLater(SdkFlag::Video, hasDisplay ? 4 : 5);
        if (!hasDisplay) return {};
        ConfirmOnTop({.ConfirmCallBack = [this] { SendLater(SdkFlag::Video, 1); },
                      .CancelCallback = [this] { SendLater(SdkFlag::Video, 0); },
                      .Title = Text("text_sdk_test"),
                      .Content = Text("text_sdk_test_advert"),
                      .CancelText = Text("text_sdk_test_close"),
                      .OkText = Text("text_sdk_test_watched"),
                      .BackKeyAnswer = ConfirmTipsFormData::Cancel});
        return {};
    }
    if (method == "showInterstitialAd") {
        if (!hasDisplay) {
            SendLater(SdkFlag::Interstitial, 5);
            return {};
        }
        ConfirmOnTop({.ConfirmCallBack = [this] { SendLater(SdkFlag::Interstitial, 4); },
                      .PanelStatus = ConfirmTipsFormData::OneButton,
                      .Title = Text("text_sdk_test"),
                      .Content = Text("text_sdk_test_advert"),
                      .OkText = Text("text_sdk_test_watched")});
        return {};
    }
    if (method == "getProducts") {
        // JSON inside JSON: the list is written to a text first, and that text is a member of the
        // answer.
        SendLater(SdkFlag::Products, 1, engine::WriteJson(ProductsAnswer{engine::WriteJson(m_Info.Products)}));
        return {};
    }
    if (method == "payNow") {
        Pay(TextOf(arguments, 0), TextOf(arguments, 1));
        return {};
    }
    if (method == "checkOrder") {
        // The orders stay in the list, so each check reports them again until sendIapReward
        // removes them.
        for (const TalvoraOrderInfo& order : m_Orders) SendLater(SdkFlag::MissedOrder, 1, engine::WriteJson(order));
        return {};
    }
    if (method == "sendIapReward") {
        // Only a first argument that starts with "after" removes the order; other calls change
        // nothing.
        if (TextOf(arguments, 0).starts_with("after")) RemoveOrder(TextOf(arguments, 1));
        return {};
    }
    if (method == "getCloudConfig") {
        const std::string* value = m_Info.Cloud.Find(TextOf(arguments, 0));
        return value ? *value : TextOf(arguments, 1);
    }
    if (method == "GetSettingPanel") return m_Info.SettingPanel;
    if (method == "UpLoadGameDBInfo") {
        // The call passes the text first and the name second; WriteArchive takes them the other
        // way round.
        WriteArchive(TextOf(arguments, 1), TextOf(arguments, 0));
        return {};
    }
    if (method == "DownGameDBInfo") {
        ReadArchive(TextOf(arguments, 0));
        return {};
    }
    if (method == "checkSensitiveWords") {
        SendLater(SdkFlag::SensitiveWords, 1);
        return {};
    }
    if (method == "showBanner") {
        SendLater(SdkFlag::Banner, 0);
        return {};
    }
    if (method == "thirdLogin") {
        SendLater(SdkFlag::ThirdLogin, 0, engine::WriteJson(TalThirdUserInfo{"Test", "", "test", DeviceId()}));
        return {};
    }
    if (method == "isInMarket") return true;
    if (method == "GetCountry") return Device::GetRegion();
    if (method == "getDeviceId" || method == "DeviceUuidFactory") return DeviceId();
    // Methods not handled above end here: they are logged and return an empty value. These four
    // would open a page, so they also show a text.
    static const std::set<std::string> pages{"goFeedbackActivity", "showPolicyPage", "showUserPotocol",
                                             "openPromotion"};
    if (pages.contains(method)) CommonUtility::FlyUIText(Text("text_sdk_test_page"));
    Log(engine::Level::Debug, "platform call: {0} {1} {2}", method, TextOf(arguments, 0), TextOf(arguments, 1));
    return {};
}

// ---- The archive, stored in a local file

std::string DesktopChannel::ArchiveFile(const std::string& name) const
{
    const std::string& saves = engine::TheApp().Options().DataFolder;
    if (saves.empty() && m_Info.ArchiveFolder.empty()) return ""; // this run saves nothing
    // A configured folder takes precedence. With data folder D, "GameData" becomes
    // D/Cloud/GameData.json; with archive folder A it becomes A/GameData.json.
    return (m_Info.ArchiveFolder.empty() ? saves + "/Cloud" : m_Info.ArchiveFolder) + "/" + name + ".json";
}

void DesktopChannel::WriteArchive(const std::string& name, const std::string& archive)
{
    const std::string path = ArchiveFile(name);
    if (path.empty()) return SendLater(SdkFlag::ArchiveSent, 0);
    // The writer is created at the first upload. The result is sent from its callback, after the
    // write, so the game learns whether the file was really written.
    if (!m_Archives)
        m_Archives = std::make_unique<SaveWriter>([this](const std::string& file, const std::string& text) {
            const bool isWritten = engine::WriteFile(file, text);
            SendLater(SdkFlag::ArchiveSent, isWritten);
            return isWritten;
        });
    m_Archives->Put(path, archive);
}

void DesktopChannel::ReadArchive(const std::string& name)
{
    // An upload may still be waiting in the writer. It is finished first, or the download could
    // return an older archive.
    if (m_Archives) m_Archives->Finish(ArchiveFile(name));
    std::optional<std::string> archive;
    // A read that throws and one that finds nothing both leave `archive` without a value, which
    // sends 0 and an empty text.
    engine::TryCall("the archive", [&] { archive = engine::ReadFile(ArchiveFile(name)); });
    SendLater(SdkFlag::ArchiveFetched, archive ? 1 : 0, archive.value_or(""));
}

// ---- The store

void DesktopChannel::Pay(const std::string& item, const std::string& payExtand)
{
    // Nobody can answer a dialog without a window, so the payment ends with -2, as if it had been
    // cancelled.
    if (!engine::TheApp().HasWindow()) return SendLater(SdkFlag::Payment, -2);
    const auto pay = [this, item, payExtand] {
        if (m_Info.Payment == "failed") return SendLater(SdkFlag::Payment, -1);
        // The number of open orders tells apart two orders from the same tick: at tick 500 with
        // two open orders the id is "500-2".
        const std::string id =
            std::to_string(The<engine::Calendar>().Now().Ticks) + "-" + std::to_string(m_Orders.size());
        // The first field is the part after the last dot: "a.b.gold" gives "gold". Without a dot,
        // rfind returns npos, npos + 1 is 0, and the whole name is used.
        m_Orders.push_back({item.substr(item.rfind('.') + 1), id, item, payExtand});
        SaveOrders(); // saved before the game is informed, so that no paid order is lost
        // With "lost" the order is saved but not reported, so the game first hears of it through
        // checkOrder.
        if (m_Info.Payment != "lost") SendLater(SdkFlag::Payment, 1, engine::WriteJson(m_Orders.back()));
    };
    ConfirmOnTop({.ConfirmCallBack = pay,
                  .CancelCallback = [this] { SendLater(SdkFlag::Payment, -2); },
                  .Title = Text("text_sdk_test"),
                  .Content = Text("text_sdk_test_pay", item),
                  .CancelText = Text("text_settings_prompt_cancel"),
                  .OkText = Text("text_sdk_test_paynow"),
                  .BackKeyAnswer = ConfirmTipsFormData::Cancel});
}

void DesktopChannel::RemoveOrder(const std::string& order)
{
    TalvoraOrderInfo delivered;
    engine::ReadJson(order, delivered);
    // Only the id is compared; the other fields may differ. An unknown id removes nothing.
    std::erase_if(m_Orders, [&](const TalvoraOrderInfo& one) { return one.orderId == delivered.orderId; });
    SaveOrders();
}

void DesktopChannel::SaveOrders() const
{
    if (!m_OrderFile.empty()) engine::WriteFile(m_OrderFile, engine::WriteJson(m_Orders));
}

}
