#pragma once
#include "game/ui/view.h"

namespace game {

// The ways to the packs that last, for a page of the shop: no adverts, the pass, the fund.
class GiftBagPanel : public View {
public:
    using View::View;
    void PlayOpenAni(bool toDiamond); // only on the way to the gems

protected:
    void Bind() override;
    void Refresh() override;
};

}
