#pragma once
#include <functional>
#include <string>

namespace game {

// What the common dialog is opened with.
struct ConfirmTipsFormData {
    std::function<void()> ConfirmCallBack, CancelCallback, OpenCompleteCallback;
    int PanelStatus = 0; // 1: a single button
    std::string Title, Content;
    std::string CancelText, OkText; // empty: the usual ones
};

}
