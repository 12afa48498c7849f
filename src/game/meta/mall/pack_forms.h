#pragma once
#include "game/meta/mall/recommend_gift_module.h"
#include "game/ui/game_form.h"

namespace game {

// Shows offers with a time limit, one on each page.
class RecommendGiftForm : public GameForm {
private:
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void Show(Widget& page, const VORecommendGiftData& pack);
    int Page() const; // index of the visible page
    void ShowPage();  // shows or hides the buttons to other pages; marks the dot of the current page

    std::vector<VORecommendGiftData> m_Packs;
};

// Offers packs that raise the player to a VIP grade without adverts, and lists that grade's other privileges.
class PermanentAdFreeForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    int m_Chosen = 0;
};

}
