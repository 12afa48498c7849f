#pragma once
#include "game/meta/mall/vip_view.h"
#include "game/ui/game_form.h"

namespace game {

// Shows the VIP grades with their privileges and packs.
class VipForm : public GameForm {
private:
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void ShowProgress();
    void ShowPack();

    int m_ShownId = 0;
    VOVipInfo m_VoInfo;
};

// Compares the privileges of the new VIP grade with those of the previous grade.
class VipLevelTipsForm : public GameForm {
public:
    static std::any Sample() { return 10000; } // example data for previews: id of the previous VIP grade

private:
    void Bind() override;
    void Refresh() override;
};

}
