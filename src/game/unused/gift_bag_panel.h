#pragma once
#include "game/ui/view.h"

namespace game {

// Buttons that open the offers for lasting purchases: the pack that removes adverts, the battle passes and the fund.
class GiftBagPanel : public View {
public:
    using View::View;
    void PlayOpenAni(bool toDiamond); // plays the opening animation only if the shop opens at its diamond offers

protected:
    void Bind() override;
    void Refresh() override;
};

}
