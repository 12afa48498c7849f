/*
 * Fills two dialogs from the data they are opened with: one offers two buttons whose actions come
 * from the data, the other shows a text and has a close button.
 */
#include "game/ui/common_dialogs.h"

#include "engine/app/texts.h"

namespace game {

using engine::Text;

static void Call(std::function<void()> action) // a copy: `action` may open the dialog again with new data
{
    if (action) action();
}

// The handlers look up the data at the click, not here, because Bind runs before the form has
// received any.
void CommonDialogConfirmForm::Bind()
{
    BindClick("Root.window.m_Btn1", [this] { Call(Need<CommonDialogConfirmFormData>().OnBtn1ClickAction); });
    BindClick("Root.window.m_Btn2", [this] { Call(Need<CommonDialogConfirmFormData>().OnBtn2ClickAction); });
}

void CommonDialogConfirmForm::Refresh()
{
    const auto& data = Need<CommonDialogConfirmFormData>();
    Widget& window = At("Root.window");
    window.At("TipsTitle.TitleText").SetText(data.Title);
    window.At("content").SetText(data.Content);
    window.At("m_Btn1.title").SetText(data.TextBtn1);
    window.At("m_Btn2.title").SetText(data.TextBtn2);
}

void CommonDialogConfirmForm::OnFadeComplete() { Call(Need<CommonDialogConfirmFormData>().OnOpenCompleteAction); }

std::any CommonDialogConfirmForm::Sample()
{
    // The values follow the field order Title, Content, TextBtn1, TextBtn2. The three actions stay
    // empty, so Call ignores the sample's buttons.
    return CommonDialogConfirmFormData{Text("text_settings_title_prompt"), Text("text_samples_question"),
                                       Text("text_recruit_2_btn_cancle"), Text("text_recruit_2_btn_ok")};
}

void CommonDialogTextForm::Refresh()
{
    const auto& data = Need<CommonDialogTextFormData>();
    At("Root.window.TipsTitle.TitleText").SetText(data.Title);
    At("Root.window.content").SetText(data.Content);
}

std::any CommonDialogTextForm::Sample()
{
    return CommonDialogTextFormData{Text("text_settings_title_prompt"), Text("text_samples_question")};
}

}
