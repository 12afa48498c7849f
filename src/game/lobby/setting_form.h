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

class SettingForm : public WindowForm {
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void Closed() override;
    ChangeLanguagePanel* m_Languages = nullptr;
};

}
