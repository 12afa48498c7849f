#pragma once
#include "game/meta/mall/mall_panels.h"
#include "game/ui/game_form.h"

namespace game {

// The shop: a bar with the player's money, five pages, and messages about failed purchases.
class MallForm : public GameForm {
private:
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void OnGiftRefreshEvent(GoodsKind kind);

    RoleShopPanel* m_Roles = nullptr;
    TrialLandShopPanel* m_Trial = nullptr;
    std::vector<MallPanel*> m_Panels; // in the order of their tabs
};

}
