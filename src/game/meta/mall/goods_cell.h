#pragma once
#include "game/meta/mall/mall_views.h"
#include "game/ui/view.h"

namespace game {

// A cell that sells goods for items, adverts or playing time, using the template GoodsCell.
class GoodsCell : public View {
public:
    using View::View;
    void Show(const VOExchangeGiftData& goods);
    void Show(const VOVideoGiftInfo& goods);
    void Show(const VOOnLineGiftInfo& goods);

private:
    enum Button { ForPrice, ForAdvert, NotYet = 3, Gift };
    void Bind() override;
    void Show(const VOMallBaseInfo& goods, Button button, Handler buy);
    void ShowUse(const VOUIItemInfo& reward);
    void ShowTime();

    Handler m_Buy;
    std::function<TimeSpan()> m_RemainingTime; // time until the goods are available; null: available now
};

}
