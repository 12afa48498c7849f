#pragma once
#include "game/meta/mall/vip_view.h"
#include "game/ui/game_form.h"

namespace game {

// A page for each VIP grade.
class VipForm : public GameForm {
private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void ShowProgress();
    void ShowPack();

    int m_ShownId = 0;
    VOVipInfo m_VoInfo;
};

// What the new grade brings, against the one before.
class VipLevelTipsForm : public GameForm {
public:
    static std::any Sample() { return 10000; } // the grade before

private:
    void Bind() override;
    void Refresh() override;
};

}
