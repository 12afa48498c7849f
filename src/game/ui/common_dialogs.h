#pragma once
#include "game/ui/ugui_form.h"

// Two further dialogs. No feature opens them; the game uses CommonConfirmTipsForm.
namespace game {

struct CommonDialogConfirmFormData {
    std::string Title, Content, TextBtn1, TextBtn2;
    std::function<void()> OnOpenCompleteAction, OnBtn1ClickAction, OnBtn2ClickAction;
};

class CommonDialogConfirmForm : public UGuiForm { // closes only if the action of a button closes it
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
    void OnFadeComplete() override;
};

struct CommonDialogTextFormData {
    std::string Title, Content;
};

class CommonDialogTextForm : public UGuiForm {
public:
    static std::any Sample();

private:
    void Bind() override { BindCloseButton("Root.window.m_BtnClose"); }
    void Refresh() override;
};

}
