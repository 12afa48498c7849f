/*
 * Fills a dialog from the ConfirmTipsFormData it was opened with and reports the player's answer
 * through the callbacks in that data. The click handlers fetch the data when they run, so handlers
 * bound once serve whatever the form was last opened with. Both buttons and the back key end in
 * CloseAndCall.
 */
#include "game/ui/common_confirm_tips_form.h"

#include "game/core/asset_ids.h"

#include "engine/app/texts.h"

namespace game {

using engine::Text;

void CommonConfirmTipsForm::Bind()
{
    // The data chooses this sound, so the handler plays it; the other two handlers give BindClick
    // a fixed one.
    BindClick("window.btnCancel", [this] {
        PlayUISound(Need<ConfirmTipsFormData>().CancelSound);
        CloseAndCall(Need<ConfirmTipsFormData>().CancelCallback);
    });
    BindClick("window.btnConfirm", UISounds::Confirmed,
              [this] { CloseAndCall(Need<ConfirmTipsFormData>().ConfirmCallBack); });
    BindClick("window.backKey", UISounds::Cancelled, [this] {
        const auto& data = Need<ConfirmTipsFormData>();
        // For an answer other than Cancel the dialog closes with an empty function, and
        // CloseAndCall then calls nothing.
        CloseAndCall(data.BackKeyAnswer == data.Cancel ? data.CancelCallback : nullptr);
    });
}

void CommonConfirmTipsForm::Refresh()
{
    const auto& data = Need<ConfirmTipsFormData>();
    Widget& window = At("window");
    window.SetPage(data.PanelStatus);
    window.At("backKey").SetVisible(data.BackKeyAnswer != data.NoAnswer);
    window.At("TipsTitle.TitleText").SetText(data.Title);
    window.At("content").SetText(data.Content);
    window.At("btnCancel.title")
        .SetText(data.CancelText.empty() ? Text("text_recruit_2_btn_cancle") : data.CancelText);
    window.At("btnConfirm.title").SetText(data.OkText.empty() ? Text("text_recruit_2_btn_ok") : data.OkText);
}

void CommonConfirmTipsForm::OnOpenComplete()
{
    if (const auto& call = Need<ConfirmTipsFormData>().OpenCompleteCallback) call();
}

// Takes a copy of `action`, because `action` may open this form again with new data.
void CommonConfirmTipsForm::CloseAndCall(std::function<void()> action)
{
    Close(); // close first: `action` may open this form again
    if (action) action();
}

std::any CommonConfirmTipsForm::Sample()
{
    ConfirmTipsFormData data;
    data.Title = Text("text_settings_title_prompt");
    data.Content = Text("text_samples_question");
    return data;
}

}
