#pragma once
#include <functional>
#include <string>

// To tell and to ask, for whoever knows no form. (Floating tips: CommonUtility::FlyUIText.)
namespace game {

// What the common dialog is opened with.
struct ConfirmTipsFormData {
    std::function<void()> ConfirmCallBack, CancelCallback, OpenCompleteCallback;
    enum { TwoButtons, OneButton };
    int PanelStatus = TwoButtons;
    std::string Title, Content;
    std::string CancelText, OkText; // empty: the usual ones
};

void Confirm(ConfirmTipsFormData data);
void ConfirmOnTop(ConfirmTipsFormData data); // above the cover of something under way

}
