#pragma once
#include "game/meta/mall/mall_views.h"
#include "game/ui/game_form.h"

namespace engine {
class Forms;
}

namespace game {

// Offers a pack with one hero: four packs for real money, Daric's pack for watching adverts.
class RoleGiftForm : public GameForm {
public:
    static void Register(engine::Forms& forms); // registers one form for each offer

private:
    struct Offer;
    static const Offer Offers[5];
    const Offer& CurrentOffer() const;

    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void OnClosed() override;
    void BuyGift();
    VOMallBaseInfo m_Pack;
};

}
