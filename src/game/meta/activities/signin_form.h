#pragma once
#include "game/meta/activities/signin_manager.h"
#include "game/ui/window_form.h"

namespace game {

// One day of the eight.
class SigninItem : public View {
public:
    using View::View;
    void Show(const VOSigninInfo& day);

private:
    void Bind() override;
    void Update(float elapsed, float realElapsed) override;
    VOSigninInfo m_VOSigninInfo;
    bool m_IsShowTime = false; // the next day: how long it still takes
};

class SigninForm : public WindowForm {
    void Bind() override;
    void Refresh() override;
    void CloseBtn() override;
    int m_Role = 0; // the next hero among the gifts
};

}
