#pragma once
#include "game/meta/mall/mall_panels.h"
#include "game/ui/game_form.h"

namespace game {

// The shop: a bar of what the player has, five pages, and the answer to every purchase.
class MallForm : public GameForm {
private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void OnGiftRefreshEvent(GoodsKind kind);

    RoleShopPanel* m_Roles = nullptr;
    TrialLandShopPanel* m_Trial = nullptr;
    std::vector<MallPanel*> m_Panels; // by their tabs
};

}
