#pragma once
#include "engine/base/fields.h"
#include "game/sdk/sdk_channel.h"

#include <memory>
#include <string>
#include <vector>

namespace game {

class SaveWriter;

struct PlatformInfo { // settings in content/config/platform.json
    engine::OrderedMap<std::string, std::string> Cloud;
    std::vector<TalvoraPaymentInfo> Products; // prices in hundredths of the currency
    std::string Payment;  // result of every payment: "paid", "failed", or "lost" (paid, but the game is not informed)
    int SettingPanel = 2; // values: see SDKComponent::GetSettingPanel
    std::string ArchiveFolder; // empty: the folder "Cloud" in the folder of saved games
    void Fields(engine::Archive& a)
    {
        a("Cloud", Cloud)("Products", Products)("Payment", Payment);
        a("SettingPanel", SettingPanel)("ArchiveFolder", ArchiveFolder);
    }
};

// Replaces the phone's platform on a desktop computer, for development only. Each of its dialogs says that it is a
// test. Undelivered orders are kept in a file. Without a window, adverts fail and payments are cancelled.
class DesktopChannel : public SdkChannel {
public:
    DesktopChannel();
    ~DesktopChannel() override;
    SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) override;

private:
    // Calls Listener in a later frame, like the phone's SDK.
    void SendLater(int flag, int code, const std::string& message = "");
    void Pay(const std::string& item, const std::string& payExtand);
    void RemoveOrder(const std::string& order);
    void SaveOrders() const;
    std::string ArchiveFile(const std::string& name) const;
    void WriteArchive(const std::string& name, const std::string& archive);
    void ReadArchive(const std::string& name);

    PlatformInfo m_Info;
    std::vector<TalvoraOrderInfo> m_Orders;
    std::string m_OrderFile;
    // Expires with this object, so that late results are dropped.
    std::shared_ptr<DesktopChannel*> m_Self = std::make_shared<DesktopChannel*>(this);
    std::unique_ptr<SaveWriter> m_Archives; // writes the archive in its own thread
};

}
