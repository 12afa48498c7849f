#pragma once
#include "game/core/asset_ids.h"

#include <functional>
#include <string>

// Shows dialogs, for code that does not include the form classes. For floating messages see CommonUtility::FlyUIText.
namespace game {

// Data of the common dialog.
struct ConfirmTipsFormData {
    std::function<void()> ConfirmCallBack, CancelCallback, OpenCompleteCallback;
    enum { TwoButtons, OneButton };
    int PanelStatus = TwoButtons;
    std::string Title, Content;
    std::string CancelText, OkText; // texts of the two buttons; empty: default texts
    // What Escape and a phone's back key do. NoAnswer: nothing. Cancel: the same as the cancel button. Later: they
    // close the dialog without calling a function.
    enum { NoAnswer, Cancel, Later };
    int BackKeyAnswer = NoAnswer;
    UISoundId CancelSound = UISounds::Cancelled;
};

void Confirm(ConfirmTipsFormData data);
void ConfirmOnTop(ConfirmTipsFormData data); // shows the dialog even above a mask that covers the screen

}
