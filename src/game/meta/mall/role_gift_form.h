#pragma once
#include "game/meta/mall/mall_views.h"
#include "game/ui/game_form.h"

namespace engine {
class Forms;
}

namespace game {

// One hero and a pack with him: four for money, Daric's for films. They differ by a row.
class RoleGiftForm : public GameForm {
public:
    static void Register(engine::Forms& forms); // under the name of each

private:
    struct Offer;
    static const Offer Offers[5];
    const Offer& Row() const;

    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void Closed() override;
    void BuyGift();
    VOMallBaseInfo m_Pack;
};

}
