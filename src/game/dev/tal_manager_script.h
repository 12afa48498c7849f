#pragma once
#include "game/dev/workshop_scripts.h"
#include "game/sdk/talvora.h"

#include <deque>

namespace game {

// A page with a button for each call to the platform, which prints each answer: ./run scene Platform.
class TalManagerScript : public Overlay {
public:
    void OnStart() override;
    void Pay();
    const TalvoraPaymentInfo* findInfo(const std::string& itemName) const; // finds a product; null: not for sale
    void ShowMessage(bool success, const TalThirdUserInfo& info);

private:
    void AddLine(const std::string& line);
    void OnMessage(int flag, int code, const std::string& message);
    Routine ShowPicture(std::string url);

    Ref<engine::Widget> messageText, iconImage, m_LogText;
    std::vector<TalvoraPaymentInfo> productList; // the last list that the platform sent
    std::deque<std::string> m_Lines;
};

}
