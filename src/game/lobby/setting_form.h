#pragma once
#include "game/ui/window_form.h"

namespace game {

// Offers the languages. A new one restarts the game.
class ChangeLanguagePanel : public View {
public:
    using View::View;
    void Open();

private:
    void Bind() override;
};

// Takes the player's progress to his other machines, and back.
class ArchivePanel : public View {
public:
    using View::View;
    void Open() { SetVisible(true); }

private:
    void Bind() override;
    void Close() { SetVisible(false); }
};

// Music, sounds, picture and tickets; below them what this platform offers.
class SettingPanel : public View {
public:
    using View::View;
    Handler SwitchLanguage, OpenArchivePanel;

private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
};

class SettingForm : public WindowForm {
    void Bind() override;
    void Opened() override;
    void Closed() override;
    ChangeLanguagePanel* m_ChangeLanguagePanel = nullptr;
    ArchivePanel* m_ArchivePanel = nullptr;
};

// ---- Pages of the family that no button opens

class SettingGiftExchangeForm : public GameForm {
    void Bind() override;
};

class SettingGswitchLanguageForm : public GameForm {
    void Bind() override;
    void Refresh() override;
};

struct SettingTipsFormData {
    std::function<void()> CallBack; // when he agrees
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
