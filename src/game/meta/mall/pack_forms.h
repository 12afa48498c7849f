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
    void Show(Widget& page, const VORecommendGiftData& pack);
    int Page() const; // that is in view
    void ShowPage();  // what tells where he is

    std::vector<VORecommendGiftData> m_Packs;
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
