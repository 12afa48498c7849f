#pragma once
#include "engine/base/fields.h"
#include "game/sdk/sdk_channel.h"

#include <memory>
#include <string>
#include <vector>

namespace game {

class SaveWriter;

struct PlatformInfo { // content/config/platform.json
    engine::OrderedMap<std::string, std::string> Cloud;
    std::vector<TalvoraPaymentInfo> Products; // prices in hundredths
    std::string Payment;                      // "paid", "failed", or "lost": paid, but the game does not hear of it
    int SettingPanel = 2;
    std::string ArchiveFolder; // empty: "Cloud" beside the saves
    void Fields(engine::Archive& a)
    {
        a("Cloud", Cloud)("Products", Products)("Payment", Payment);
        a("SettingPanel", SettingPanel)("ArchiveFolder", ArchiveFolder);
    }
};

// Stands in for the phone and says so on every page it shows. Orders lie in a file until they are delivered. Without
// a display there is no advert, and every payment is cancelled. It never ships.
class DesktopChannel : public SdkChannel {
public:
    DesktopChannel();
    ~DesktopChannel() override;
    SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) override;

private:
    void Answer(int flag, int code, const std::string& message = ""); // with a later frame, as the phone does
    void Pay(const std::string& item, const std::string& payExtand);
    void Delivered(const std::string& order);
    void SaveOrders() const;
    std::string ArchiveFile(const std::string& name) const;
    void Keep(const std::string& name, const std::string& archive);
    void Fetch(const std::string& name);

    PlatformInfo m_Info;
    std::vector<TalvoraOrderInfo> m_Orders;
    std::string m_OrderFile;
    std::shared_ptr<DesktopChannel*> m_Self = std::make_shared<DesktopChannel*>(this); // none after its end
    std::unique_ptr<SaveWriter> m_Archives;                                            // written beside the game
};

}
