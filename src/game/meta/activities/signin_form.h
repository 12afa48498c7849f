#pragma once
#include "game/meta/activities/signin_manager.h"
#include "game/ui/window_form.h"

namespace game {

// The gift of one day in the cycle of eight days.
class SigninItem : public View {
public:
    using View::View;
    void Show(const VOSigninInfo& day);

private:
    void Bind() override;
    void Update(float elapsed, float realElapsed) override;
    VOSigninInfo m_VOSigninInfo;
    bool m_IsShowTime = false; // true for tomorrow's gift: shows the remaining time
};

class SigninForm : public WindowForm {
    void Bind() override;
    void Refresh() override;
    void CloseBtn() override;
    int m_NextRoleId = 0; // id of the next hero among the gifts
};

}
