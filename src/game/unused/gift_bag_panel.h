#pragma once
#include "game/ui/view.h"

namespace game {

// Buttons that lead to the permanent packs of the shop: no adverts, the pass, the fund.
class GiftBagPanel : public View {
public:
    using View::View;
    void PlayOpenAni(bool toDiamond); // plays the animation only if the page opens at the diamonds

protected:
    void Bind() override;
    void Refresh() override;
};

}
