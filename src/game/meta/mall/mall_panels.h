#pragma once
#include "game/meta/mall/mall_views.h"
#include "game/ui/view.h"

// The five pages of the shop.
namespace game {

class MallPanel : public View {
public:
    using View::View;
    virtual void RefreshGift(GoodsKind kind) {} // such goods were bought, or are there again
};

// A shelf of goods that cost other items; those of the black market and the tower can be restocked.
class ShopPanel : public View {
public:
    using View::View;
    void Show(const VOExchangePanelInfo& panel) { Show(panel, false); }
    void Show(const VOExchangePanelInfo& panel, bool isNew); // new: its goods come one after the other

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
    VOVideoGiftInfo m_Gems;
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
