#pragma once
#include "game/meta/mall/recommend_gift_module.h"
#include "game/ui/game_form.h"

namespace game {

// Packs on offer for a while, a page each.
class RecommendGiftForm : public GameForm {
private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void ShowPage();

    std::vector<VORecommendGiftData> m_Packs;
    int m_Page = 0;
};

// Packs that lead to a VIP grade without adverts, with what else it brings.
class PermanentAdFreeForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    int m_Chosen = 0;
};

}
