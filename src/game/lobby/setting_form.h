#pragma once
#include "game/ui/window_form.h"

namespace game {

// Shows the languages. Choosing another one restarts the game.
class ChangeLanguagePanel : public View {
public:
    using View::View;
    void Open();

private:
    void Bind() override;
};

// Uploads the player's progress to the cloud, or downloads it to this device.
class ArchivePanel : public View {
public:
    using View::View;
    void Open() { SetVisible(true); }

private:
    void Bind() override;
    void Close() { SetVisible(false); }
};

// Switches for music, sounds and graphics, and for using advert tickets without asking. Below them: the options of
// this platform.
class SettingPanel : public View {
public:
    using View::View;
    Handler SwitchLanguage, OpenArchivePanel;

private:
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
};

class SettingForm : public WindowForm {
    void Bind() override;
    void OnOpened() override;
    void OnClosed() override;
    ChangeLanguagePanel* m_ChangeLanguagePanel = nullptr;
    ArchivePanel* m_ArchivePanel = nullptr;
};

// ---- Pages that no button opens yet

class SettingGiftExchangeForm : public GameForm {
    void Bind() override;
};

class SettingGswitchLanguageForm : public GameForm {
    void Bind() override;
    void Refresh() override;
};

struct SettingTipsFormData {
    std::function<void()> CallBack; // called when the player agrees to change the language
    std::string LanguageName;
};
class SettingTipsForm : public GameForm {
public:
    static std::any Sample() { return SettingTipsFormData{{}, "English"}; }

private:
    void Bind() override;
    void Refresh() override;
};

}
