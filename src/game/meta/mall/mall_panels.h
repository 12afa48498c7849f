#pragma once
#include "game/meta/mall/mall_views.h"
#include "game/ui/view.h"

// The pages of the shop and their base class.
namespace game {

class MallPanel : public View {
public:
    using View::View;
    virtual void RefreshGift(GoodsKind kind) {} // called when goods of this kind were bought or are available again
};

// A panel of goods that cost items. The panels of the black market and of the tower's shop can be restocked.
class ShopPanel : public View {
public:
    using View::View;
    void Show(const VOExchangePanelInfo& panel) { Show(panel, false); }
    // `isRestocked`: shows the goods one after the other
    void Show(const VOExchangePanelInfo& panel, bool isRestocked);

private:
    void Bind() override;
    VOExchangePanelInfo m_Data;
};

class RoleShopPanel : public MallPanel {
public:
    using MallPanel::MallPanel;
    void RefreshGift(GoodsKind kind) override;
    void OnRefreshBtnEvent(GoodsKind shopType, int panelType);

private:
    void Bind() override;
    void Refresh() override;
    std::vector<VOExchangePanelInfo> m_AllData;
};

class TrialLandShopPanel : public MallPanel {
public:
    using MallPanel::MallPanel;
    void RefreshGift(GoodsKind kind) override;
    void OnRefreshBtnEvent(GoodsKind shopType);

private:
    void Refresh() override;
};

class VideoGiftPanel : public MallPanel {
public:
    using MallPanel::MallPanel;
    void RefreshGift(GoodsKind kind) override;

private:
    void Bind() override;
    void Refresh() override;
    void RefreshTime();
    VOVideoGiftInfo m_Diamonds;
};

class DiamondMallPanel : public MallPanel {
public:
    using MallPanel::MallPanel;
    void RefreshGift(GoodsKind kind) override;

private:
    void Refresh() override;
};

class BoxGiftPanel : public MallPanel {
public:
    using MallPanel::MallPanel;
    void RefreshGift(GoodsKind kind) override;

private:
    void Bind() override;
    void Refresh() override;
    void RefreshTime();
    std::vector<VOBoxGiftData> m_Chests;
};

}
